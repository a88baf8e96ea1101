/*
 * Renders the class table as JSON text, one object for each class, and stores it in a file. Write
 * goes through ClassInfo::All in its order and has each class described, which in turn describes
 * its fields. ClassInfo::DescribeAll has to run first, since the list is empty until then.
 */
#include "engine/object/ClassList.h"

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/object/Class.h"

namespace {

// The words are part of the file format, so changing one affects whatever reads the file. A kind
// outside the list gives an empty word.
const char* WordFor(FieldKind kind) {
    switch (kind) {
    case FieldKind::Bool: return "bool";
    case FieldKind::Int: return "int";
    case FieldKind::Int64: return "int64";
    case FieldKind::Float: return "float";
    case FieldKind::Double: return "double";
    case FieldKind::Text: return "text";
    case FieldKind::Enum: return "enum";
    case FieldKind::Vector2: return "vector2";
    case FieldKind::Vector3: return "vector3";
    case FieldKind::Vector4: return "vector4";
    case FieldKind::Quaternion: return "quaternion";
    case FieldKind::Color: return "color";
    case FieldKind::Rect: return "rect";
    case FieldKind::Curve: return "curve";
    case FieldKind::Reference: return "reference";
    case FieldKind::List: return "list";
    case FieldKind::Record: return "record";
    }
    return "";
}

Json Describe(const StoredField& field) {
    std::string words;
    const FieldType* type = field.Type;
    // A list of lists of references becomes "list list reference". Afterwards type is the
    // innermost element, so the class below is that of the elements.
    for (; type->Element; type = type->Element)
        words += "list ";
    Json description = Json::Object();
    description.Set("name", field.Name);
    description.Set("type", words + WordFor(type->Kind));
    if (type->GetClass)
        description.Set("class", type->GetClass().Name);
    // Written only when true, so readers have to take a missing entry as false.
    if (field.IsNeeded)
        description.Set("isNeeded", true);
    if (field.Choices) {
        Json choices = Json::Array();
        for (const std::string_view choice : field.Choices())
            choices.Add(choice);
        description.Set("choices", std::move(choices));
    }
    return description;
}

}  // namespace

Json ClassList::Describe(const ClassInfo& info) {
    Json description = Json::Object();
    description.Set("name", info.Name);
    if (info.Base)
        description.Set("base", info.Base->Name);
    // An enumeration ends here, with neither "isMade" nor "fields". One without any values goes on
    // and gets an empty field list.
    if (!info.Values.empty()) {
        Json values = Json::Array();
        for (const auto& [name, value] : info.Values)
            values.Add(Json::Array().Add(name).Add(value));
        description.Set("values", std::move(values));
        return description;
    }
    // Builder sets these only for default-constructible types, so an abstract class goes without
    // the mark.
    if (info.ConstructObject || info.Construct)
        description.Set("isMade", true);
    if (!info.FileEndings.empty())
        description.Set("files", info.FileEndings).Set("fileField", info.FileField);
    Json fields = Json::Array();
    for (const StoredField& field : info.Fields)
        fields.Add(::Describe(field));
    description.Set("fields", std::move(fields));
    return description;
}

std::string ClassList::Write() {
    // One class a line, so that people can read the file and its diffs.
    std::string text = "{\"classes\": [";
    // Changes after the first class, so that no comma comes before it or after the last one.
    const char* separator = "\n";
    for (const ClassInfo* info : ClassInfo::All()) {
        text += separator + Describe(*info).Write();
        separator = ",\n";
    }
    return text + "\n]}\n";
}

void ClassList::WriteFile(const std::string& path) {
    const std::string text = Write();
    // Checks that the file exists before reading it. The text is complete by now, so an exception
    // while describing classes leaves the old file as it was.
    if (!Files::Exists(path) || Files::ReadBytes(path) != text)
        Files::Write(path, text);
}
