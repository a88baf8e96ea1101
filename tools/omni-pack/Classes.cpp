/*
 * Reads a class list from JSON into a map by name, and looks up classes, fields and beginnings of
 * names in it. The constructor goes through the list twice: first it makes an entry for each
 * class, then it fills the entries in, so that a class can refer to one that comes later. Base and
 * Class are plain pointers into the map, whose entries keep their addresses while others are
 * added.
 */
#include "tools/omni-pack/Classes.h"

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/codec/Digest.h"
#include "engine/pack/Format.h"

#include <algorithm>

namespace {

char LetterFor(std::string_view word) {
    constexpr std::pair<std::string_view, FieldKind> Kinds[] = {
        {"bool", FieldKind::Bool},
        {"int", FieldKind::Int},
        {"int64", FieldKind::Int64},
        {"float", FieldKind::Float},
        {"double", FieldKind::Double},
        {"text", FieldKind::Text},
        {"enum", FieldKind::Enum},
        {"vector2", FieldKind::Vector2},
        {"vector3", FieldKind::Vector3},
        {"vector4", FieldKind::Vector4},
        {"quaternion", FieldKind::Quaternion},
        {"color", FieldKind::Color},
        {"rect", FieldKind::Rect},
        {"curve", FieldKind::Curve},
        {"reference", FieldKind::Reference},
        {"list", FieldKind::List},
        {"record", FieldKind::Record}};
    for (const auto& [name, kind] : Kinds)
        if (name == word)
            return PackFormat::LetterOf(kind);
    throw std::runtime_error("unknown type of field: " + std::string(word));
}

}  // namespace

const ListedField* ListedClass::Find(std::string_view field) const {
    // Fields holds the inherited ones too, so Base needn't be followed. The pointer is valid until
    // Fields changes.
    const auto found = std::find_if(Fields.begin(), Fields.end(), [&](const ListedField& one) { return one.Name == field; });
    return found == Fields.end() ? nullptr : &*found;
}

Classes::Classes(const std::string& file) {
    const std::string text = Files::ReadBytes(file);
    // The digest covers the bytes as they are, so even a change of spaces gives another one.
    m_Digest = Digest::Of(text);
    const Json list = Json::Parse(text);
    for (const Json& described : list["classes"].Elements()) {
        ListedClass& one = m_Classes[std::string(described["name"].Text())];
        one.Name = described["name"].Text();
        one.CanBeMade = !described["isMade"].IsNull();
    }
    // A name that isn't in the list makes the lookup throw; a value that is no text gives a null
    // pointer.
    const auto find = [this](const Json& name) { return name.IsText() ? &m_Classes.at(std::string(name.Text())) : nullptr; };
    for (const Json& described : list["classes"].Elements()) {
        ListedClass& one = m_Classes.at(std::string(described["name"].Text()));
        one.Base = find(described["base"]);
        if (described["files"].IsText()) {
            one.FileEndings = Split(described["files"].Text(), ' ');
            one.FileField = described["fileField"].Text();
        }
        for (const Json& value : described["values"].Elements())
            one.Values.emplace_back(value[0].Text(), static_cast<std::int32_t>(value[1].Integer()));
        for (const Json& field : described["fields"].Elements()) {
            std::string letters;
            // The words give one letter each, in their order: "list int" becomes the letter of
            // list and then that of int.
            for (const std::string& word : Split(field["type"].Text(), ' '))
                letters += LetterFor(word);
            ListedField& listed = one.Fields.emplace_back();
            // This assignment replaces the whole field, so the choices can only be added after it.
            listed = {std::string(field["name"].Text()), {letters, find(field["class"])}, !field["isNeeded"].IsNull()};
            for (const Json& choice : field["choices"].Elements())
                listed.Choices.emplace_back(choice.Text());
        }
    }
    if (m_Classes.empty())
        throw std::runtime_error(file + " lists no classes");
}

const ListedClass* Classes::Find(std::string_view name) const {
    const auto found = m_Classes.find(name);
    return found == m_Classes.end() ? nullptr : &found->second;
}

bool Classes::IsWord(std::string_view name) const {
    // In the sorted map, names with this beginning would start at lower_bound, so one look is
    // enough. If "Ui.Button" is the only class, "Ui" is a word, but "U" is not, as no name begins
    // with "U.".
    const std::string start = std::string(name) + ".";
    const auto next = m_Classes.lower_bound(start);
    return Find(name) || (next != m_Classes.end() && next->first.starts_with(start));
}
