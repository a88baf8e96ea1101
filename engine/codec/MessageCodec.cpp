#include "engine/codec/MessageCodec.h"

#include "engine/base/Errors.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/message.h>
#include <google/protobuf/unknown_field_set.h>

#include <limits>
#include <memory>
#include <vector>

namespace pb = google::protobuf;

namespace {

using Field = pb::FieldDescriptor;

std::vector<const Field*> FieldsIn(const pb::Message& message) {
    std::vector<const Field*> fields;
    message.GetReflection()->ListFields(message, &fields);
    return fields;
}

// The library takes a value that an enumeration lacks, or one of another kind than its field's, for an unknown field. A
// message made here may also hold the former in its place.
void Check(const pb::Message& message) {
    const pb::Reflection& access = *message.GetReflection();
    const auto fail = [](const Field& field) { throw FormatError(field.full_name() + " has a value that it can't have."); };
    const pb::UnknownFieldSet& unknown = access.GetUnknownFields(message);
    for (int i = 0; i < unknown.field_count(); ++i)
        if (const Field* field = message.GetDescriptor()->FindFieldByNumber(unknown.field(i).number()))
            fail(*field);
    for (const Field* field : FieldsIn(message)) {
        const int count = field->is_repeated() ? access.FieldSize(message, field) : 1;
        if (field->cpp_type() == Field::CPPTYPE_MESSAGE)
            for (int i = 0; i < count; ++i)
                Check(field->is_repeated() ? access.GetRepeatedMessage(message, field, i) : access.GetMessage(message, field));
        if (field->cpp_type() == Field::CPPTYPE_ENUM)
            for (int i = 0; i < count; ++i)
                if (!field->enum_type()->FindValueByNumber(field->is_repeated() ? access.GetRepeatedEnumValue(message, field, i)
                                                                                : access.GetEnumValue(message, field)))
                    fail(*field);
    }
}

bool IsDefault(const pb::Message& message, const Field& field) {
    const pb::Reflection& access = *message.GetReflection();
    switch (field.cpp_type()) {
    case Field::CPPTYPE_INT32: return access.GetInt32(message, &field) == field.default_value_int32();
    case Field::CPPTYPE_UINT32: return access.GetUInt32(message, &field) == field.default_value_uint32();
    case Field::CPPTYPE_INT64: return access.GetInt64(message, &field) == field.default_value_int64();
    case Field::CPPTYPE_UINT64: return access.GetUInt64(message, &field) == field.default_value_uint64();
    case Field::CPPTYPE_FLOAT: return access.GetFloat(message, &field) == field.default_value_float();
    case Field::CPPTYPE_DOUBLE: return access.GetDouble(message, &field) == field.default_value_double();
    case Field::CPPTYPE_BOOL: return access.GetBool(message, &field) == field.default_value_bool();
    case Field::CPPTYPE_ENUM: return access.GetEnumValue(message, &field) == field.default_value_enum()->number();
    case Field::CPPTYPE_STRING:
        return field.type() != Field::TYPE_BYTES && access.GetString(message, &field) == field.default_value_string();
    case Field::CPPTYPE_MESSAGE: break;
    }
    return false;
}

}  // namespace

void MessageCodec::LeaveOutDefaults(pb::Message& message) {
    const pb::Reflection& access = *message.GetReflection();
    const bool isMapEntry = message.GetDescriptor()->options().map_entry();
    for (const Field* field : FieldsIn(message)) {
        if (field->cpp_type() == Field::CPPTYPE_MESSAGE) {
            if (!field->is_repeated())
                LeaveOutDefaults(*access.MutableMessage(&message, field));
            for (int i = 0; field->is_repeated() && i < access.FieldSize(message, field); ++i)
                LeaveOutDefaults(*access.MutableRepeatedMessage(&message, field, i));
        } else if (!field->is_repeated() && !field->is_required() && !isMapEntry && IsDefault(message, *field)) {
            access.ClearField(&message, field);
        }
    }
}

std::string MessageCodec::Encode(const pb::Message& message) {
    Check(message);
    const std::unique_ptr<pb::Message> sent(message.New());
    sent->CopyFrom(message);
    LeaveOutDefaults(*sent);
    std::string bytes;
    if (!sent->SerializeToString(&bytes))
        throw FormatError(message.GetTypeName() + " can't be sent as it is.");
    return bytes;
}

void MessageCodec::Decode(pb::Message& message, std::string_view bytes) {
    if (bytes.size() > std::numeric_limits<int>::max() ||
        !message.ParsePartialFromArray(bytes.data(), static_cast<int>(bytes.size())) || !message.IsInitialized())
        throw FormatError("These bytes are no " + message.GetTypeName() + ".");
    Check(message);
}
