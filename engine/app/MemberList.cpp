/*
 * Writes one JSON object with the arrays "classes" and "shaders", built as text in memory before
 * anything goes to the file. Lines picks the Describe overload that fits the elements of a list;
 * the one for classes extends the description from ClassList with default values and members.
 * ClassInfo must have been filled before, which MainLoop::Start does.
 */
#include "engine/app/MemberList.h"

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/draw/ShaderTable.h"
#include "engine/object/Class.h"
#include "engine/object/ClassList.h"
#include "engine/object/FieldJson.h"

#include <memory>

namespace {

Json Describe(const ScriptMember& member) {
    Json description = Json::Object();
    description.Set("name", member.Name);
    if (member.IsVariable) {
        // A variable's type comes from its field, if it has one, else from its getter, and from
        // the setter only if there is neither.
        description.Set("type", member.Field ? member.Written : member.Call ? member.Call.Written : member.Set.Written);
        // Scripts can write through a setter, or straight to a field that isn't read-only and has
        // an Assign function.
        if (member.Set || (member.Field && !member.ReadOnly && member.Field->Assign))
            description.Set("isWritten", true);
    } else {
        description.Set("takes", member.Call.Written);
        // The key is left out when no argument has a default.
        if (!member.Call.Defaults.empty())
            description.Set("optional", static_cast<int>(member.Call.Defaults.size()));
    }
    if (!member.OfObject)
        description.Set("isOfClass", true);
    return description;
}

// The values of the fields in a new instance.
Json DefaultsOf(const ClassInfo& info) {
    if (info.ConstructObject)
        return FieldJson::Write(info, info.ConstructObject());  // never deleted: the program ends as soon as the list is written
    // The type is known only to the class's own functions, so the pointer is untyped and carries
    // info.Delete to free the record after writing.
    const std::unique_ptr<void, void (*)(void*)> record(info.Construct(), info.Delete);
    return FieldJson::Write(info, record.get());
}

Json Describe(const ClassInfo& info) {
    Json description = ClassList::Describe(info);
    // DefaultsOf calls Construct unchecked when there is no ConstructObject, so this condition has
    // to ensure that one of them exists.
    if (!info.Fields.empty() && (info.ConstructObject || info.Construct))
        description.Set("defaults", DefaultsOf(info));
    Json members = Json::Array();
    for (const ScriptMember& member : info.Members)
        members.Add(Describe(member));
    description.Set("members", std::move(members));
    return description;
}

Json Describe(const ShaderSource& shader) {
    Json properties = Json::Array(), keywords = Json::Array();
    for (const ShaderProperty& property : shader.Properties) {
        Json description = Json::Object();
        description.Set("name", property.Name);
        description.Set("type", property.What == ShaderProperty::Number   ? "Number"
                                : property.What == ShaderProperty::Vector ? "Vector"
                                : property.What == ShaderProperty::Matrix ? "Matrix"
                                                                          : "Picture");
        const Vector4& value = property.Default;
        // Matrices and pictures get no "default"; a number is written plainly and a vector as four
        // numbers.
        if (property.What == ShaderProperty::Number)
            description.Set("default", value.x);
        if (property.What == ShaderProperty::Vector)
            description.Set("default", Json::Array().Add(value.x).Add(value.y).Add(value.z).Add(value.w));
        properties.Add(std::move(description));
    }
    for (const std::string_view keyword : shader.Keywords)
        keywords.Add(keyword);
    return Json::Object().Set("name", shader.Name).Set("properties", properties).Set("keywords", keywords);
}

// For lists that hold pointers, so that Lines can treat their elements like those of other lists.
Json Describe(const ClassInfo* info) { return Describe(*info); }

// A JSON array with one description a line.
std::string Lines(const auto& list) {
    // The separator goes before each entry, and is a bare line break for the first, so no comma is
    // left at the end. An empty list gives a bracket on each of two lines.
    std::string text;
    for (const auto& one : list)
        text += (text.empty() ? "\n" : ",\n") + Describe(one).Write();
    return "[" + text + "\n]";
}

}  // namespace

void MemberList::WriteFile(const std::string& path) {
    Files::Write(path, "{\"classes\": " + Lines(ClassInfo::All()) + ",\n\"shaders\": " + Lines(AllShaders()) + "}\n");
}
