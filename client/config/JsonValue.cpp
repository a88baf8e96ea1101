/*
 * Gives checked access to the parts of JSON values, and fills objects from JSON whose member names
 * may differ from the field names in case.
 */
#include "client/config/JsonValue.h"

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

// Builds a copy in which the names are spelled as the fields are, then lets FieldJson fill the
// instance from it. Members that match no field are dropped.
void JsonValue::ReadRecord(const Json& object, const ClassInfo& type, void* instance) {
    Json fields = Json::Object();
    for (const JsonMember& member : MembersOf(object)) {
        const auto field = std::find_if(type.Fields.begin(), type.Fields.end(), [&](const StoredField& one) {
            return EqualsIgnoringCase(one.Name, member.Name);
        });
        // The exact spelling wins wherever it stands: for a field "Level", {"level": 1, "Level":
        // 2} gives 2, in either order.
        if (type.FindField(member.Name))
            fields.Set(member.Name, member.Value);
        else if (field != type.Fields.end() && !object.Find(field->Name))
            fields.Set(field->Name, member.Value);
    }
    FieldJson::Read(fields, type, instance);
}
