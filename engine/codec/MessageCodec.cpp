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

// Visits the fields that are set.
void ForEachField(const pb::Message& message, auto&& visit) {
    const pb::Reflection& access = *message.GetReflection();
    const pb::Descriptor& type = *message.GetDescriptor();
    if (type.extension_range_count() > 0) {  // other schemas may have added fields
        std::vector<const Field*> fields;
        access.ListFields(message, &fields);
        for (const Field* field : fields)
            visit(*field);
        return;
    }
    for (int i = 0; i < type.field_count(); ++i)
        if (const Field& field = *type.field(i);
            field.is_repeated() ? access.FieldSize(message, &field) > 0 : access.HasField(message, &field))
            visit(field);
}

void ForEachMessage(const pb::Message& message, const Field& field, auto&& visit) {
    const pb::Reflection& access = *message.GetReflection();
    if (!field.is_repeated())
        return visit(access.GetMessage(message, &field));
    const int count = access.FieldSize(message, &field);
    for (int i = 0; i < count; ++i)
        visit(access.GetRepeatedMessage(message, &field, i));
}

// --- Values that can't be ---

[[noreturn]] void Refuse(const Field& field) { throw FormatError(field.full_name() + " has a value that it can't have."); }

// Where the parser finds a number that the field's enumeration lacks, or a value of another type than the field's, it reports
// no error, but keeps the value as an unknown field.
void CheckUnknown(const pb::Message& message) {
    const pb::UnknownFieldSet& unknown = message.GetReflection()->GetUnknownFields(message);
    for (int i = 0; i < unknown.field_count(); ++i)
        if (const Field* field = message.GetDescriptor()->FindFieldByNumber(unknown.field(i).number()))
            Refuse(*field);
}

// In a message that this program has filled, the field itself may also hold a number that its enumeration lacks.
void CheckMembers(const pb::Message& message, const Field& field) {
    const pb::Reflection& access = *message.GetReflection();
    const int count = field.is_repeated() ? access.FieldSize(message, &field) : 1;
    for (int i = 0; i < count; ++i)
        if (!field.enum_type()->FindValueByNumber(
                field.is_repeated() ? access.GetRepeatedEnumValue(message, &field, i) : access.GetEnumValue(message, &field)))
            Refuse(field);
}

bool HasMembersOrMessages(const pb::Descriptor& type) {
    for (int i = 0; i < type.field_count(); ++i)
        if (type.field(i)->enum_type() || type.field(i)->message_type())
            return true;
    return type.extension_range_count() > 0;
}

void Check(const pb::Message& message) {
    CheckUnknown(message);
    ForEachField(message, [&message](const Field& field) {
        if (field.enum_type())
            CheckMembers(message, field);
        else if (field.message_type())  // simple messages are checked faster: there may be thousands
            ForEachMessage(message, field, HasMembersOrMessages(*field.message_type()) ? &Check : &CheckUnknown);
    });
}

// --- Values that say nothing ---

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

bool IsLeftOut(const pb::Message& message, const Field& field) {
    return !field.is_repeated() && !field.is_required() && IsDefault(message, field) && !field.containing_type()->options().map_entry();
}

bool HoldsDefaults(const pb::Message& message) {
    bool holds = false;
    ForEachField(message, [&](const Field& field) {
        if (field.message_type())
            ForEachMessage(message, field, [&holds](const pb::Message& inner) { holds = holds || HoldsDefaults(inner); });
        else
            holds = holds || IsLeftOut(message, field);
    });
    return holds;
}

}  // namespace

void MessageCodec::LeaveOutDefaults(pb::Message& message) {
    const pb::Reflection& access = *message.GetReflection();
    ForEachField(message, [&](const Field& field) {
        if (!field.message_type()) {
            if (IsLeftOut(message, field))
                access.ClearField(&message, &field);
        } else if (!field.is_repeated()) {
            LeaveOutDefaults(*access.MutableMessage(&message, &field));
        } else {
            for (int i = 0; i < access.FieldSize(message, &field); ++i)
                LeaveOutDefaults(*access.MutableRepeatedMessage(&message, &field, i));
        }
    });
}

std::string MessageCodec::Encode(const pb::Message& message) {
    Check(message);
    std::unique_ptr<pb::Message> shortened;
    if (HoldsDefaults(message)) {
        shortened.reset(message.New());
        shortened->CopyFrom(message);
        LeaveOutDefaults(*shortened);
    }
    std::string bytes;
    if (!(shortened ? *shortened : message).SerializeToString(&bytes))
        throw FormatError(message.GetTypeName() + " can't be sent as it is.");
    return bytes;
}

void MessageCodec::Decode(pb::Message& message, std::string_view bytes) {
    if (bytes.size() > std::numeric_limits<int>::max() || !message.ParsePartialFromArray(bytes.data(), static_cast<int>(bytes.size())) ||
        !message.IsInitialized())
        throw FormatError("These bytes are no " + message.GetTypeName() + ".");
    Check(message);
}
