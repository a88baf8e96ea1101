#include "engine/base/Errors.h"
#include "engine/codec/MessageCodec.h"

#include <google/protobuf/descriptor.pb.h>
#include <gtest/gtest.h>

using namespace std::string_literals;

// Messages of the protobuf library itself have fields of every kind that matters here. Beside each: the numbers of those fields.
using Field = google::protobuf::FieldDescriptorProto;                  // text = 1, int32 = 3, enumeration = 4
using Option = google::protobuf::UninterpretedOption;                  // bytes = 7
using Method = google::protobuf::MethodDescriptorProto;                // text = 1, 2 and 3, message = 4, bool = 5 and 6
using Type = google::protobuf::DescriptorProto;                        // list of Field messages = 2

TEST(MessageCodec, SendsOnlyWhatSaysSomething) {
    Field field;
    EXPECT_EQ(MessageCodec::Encode(field), "");
    field.set_name("");
    field.set_number(0);
    field.set_label(Field::LABEL_OPTIONAL);  // the first member, so the default
    EXPECT_EQ(MessageCodec::Encode(field), "");
    EXPECT_TRUE(field.has_name());           // the message itself stays as it is
    field.set_number(-1);
    EXPECT_EQ(MessageCodec::Encode(field), "\x18\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF\x01");

    Option option;
    option.set_string_value("");
    EXPECT_EQ(MessageCodec::Encode(option), "\x3A\0"s);

    Method method;
    method.set_client_streaming(false);
    method.mutable_options()->set_deprecated(false);
    EXPECT_EQ(MessageCodec::Encode(method), "\x22\0"s);

    Type type;
    type.add_field()->set_name("");
    type.add_field()->set_name("b");
    EXPECT_EQ(MessageCodec::Encode(type), "\x12\0\x12\x03\x0A\x01\x62"s);
}

TEST(MessageCodec, PassesOnWhatItDoesNotKnow) {
    Method method;
    method.set_name("old");
    MessageCodec::Decode(method, "\xF8\x07\x05\x0A\x01\x61\x0A\x01\x62\xFA\x07\x01\x78");  // field 127 is unknown
    EXPECT_EQ(method.name(), "b");  // of two names, the last one counts
    EXPECT_EQ(MessageCodec::Encode(method), "\x0A\x01\x62\xF8\x07\x05\xFA\x07\x01\x78");
}

TEST(MessageCodec, RefusesTheWholeMessage) {
    Type type;
    for (const std::string& bytes :
         {"\x0A\x05\x61"s,                  // ends too early
          "\x08\x01"s,                      // a number in the field of the name
          "\x12\x05\x0A\x01\x61\x20\x09"s,  // a Field with a label that its enumeration lacks
          "\xFF"s}) {
        EXPECT_THROW(MessageCodec::Decode(type, bytes), FormatError) << bytes;
    }
    Field field;
    field.GetReflection()->SetEnumValue(&field, Field::descriptor()->FindFieldByName("label"), 9);
    EXPECT_THROW(MessageCodec::Encode(field), FormatError);
}
