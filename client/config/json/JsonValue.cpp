#include "client/config/json/JsonValue.h"

#include "engine/base/Errors.h"
#include "engine/base/Text.h"

#include <algorithm>

std::span<const Json> JsonValue::ElementsOf(const Json& array) {
    if (!array.IsArray())
        throw TypeError("The JSON value is no array: " + array.Write().substr(0, 80));
    return array.Elements();
}

std::span<const JsonMember> JsonValue::MembersOf(const Json& object) {
    if (!object.IsObject())
        throw TypeError("The JSON value is no object: " + object.Write().substr(0, 80));
    return object.Members();
}

namespace {

// Returns the field that a member of the object is for: the one with exactly its name, else one whose name differs only
// in letter case and has no member of its own.
const StoredField* FieldFor(const JsonMember& member, const Json& object, const ClassInfo& type) {
    if (const StoredField* const field = type.FindField(member.Name))
        return field;
    const auto field = std::ranges::find_if(
        type.Fields, [&](const StoredField& one) { return EqualsIgnoringCase(one.Name, member.Name) && !object.Find(one.Name); });
    return field == type.Fields.end() ? nullptr : &*field;
}

// Renames the members of all records to the exact names of their fields; leaves out those that have no field.
Json WithFieldNames(const Json& object, const ClassInfo& type);
Json WithFieldNames(const Json& value, const FieldType& type) {
    if (type.Kind == FieldKind::Record && value.IsObject())
        return WithFieldNames(value, type.GetClass());
    if (type.Kind != FieldKind::List || !value.IsArray())
        return value;
    Json list = Json::Array();
    for (const Json& element : value.Elements())
        list.Add(WithFieldNames(element, *type.Element));
    return list;
}
Json WithFieldNames(const Json& object, const ClassInfo& type) {
    Json fields = Json::Object();
    for (const JsonMember& member : JsonValue::MembersOf(object))
        if (const StoredField* const field = FieldFor(member, object, type))
            fields.Set(field->Name, WithFieldNames(member.Value, *field->Type));
    return fields;
}

}  // namespace

void JsonValue::ReadRecord(const Json& object, const ClassInfo& type, void* instance) {
    FieldJson::Read(WithFieldNames(object, type), type, instance);
}
