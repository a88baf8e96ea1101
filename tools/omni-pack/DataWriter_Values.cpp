/*
 * Turns content values into the bytes of a pack, led by the types that the class list gives for
 * the fields. WriteFields goes through the fields of a class, and WriteValue chooses the form by
 * the first letter of the type; lists and records lead back to these two. What doesn't fit is
 * reported and the writing goes on, so that one run can show many problems, but the bytes are of
 * use only if there were none. m_Thing and m_Field say where the writer is, both for messages and
 * for looking up names, so nested calls must put them back.
 */
#include "tools/omni-pack/DataWriter.h"

#include "engine/base/Nearest.h"
#include "engine/base/Text.h"
#include "engine/math/Curve.h"
#include "engine/math/Quaternion.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>

namespace {

using Kind = ContentValue::Kind;

// Puts a value into words for the end of a message, as in "not {1, 2}".
std::string Told(const ContentValue& value) {
    switch (value.What) {
    case Kind::None: return "nothing";
    case Kind::Bool: return value.Bool ? "true" : "false";
    case Kind::Number: return ToText(value.Number);
    case Kind::Text: return "\"" + value.Text + "\"";
    case Kind::Table: {
        // Shows the numbers, so that one sees that there are too many or too few.
        std::string numbers;
        for (const ContentValue& item : value.Items)
            if (item.What == Kind::Number)
                numbers += (numbers.empty() ? "" : ", ") + ToText(item.Number);
            else
                return "a table";
        // Long lists would drown the message, so beyond 40 characters only the kind is told.
        return numbers.empty() || numbers.size() > 40 || !value.Fields.empty() ? "a table" : "{" + numbers + "}";
    }
    case Kind::Thing: return value.Thing->IsObject ? "the object \"" + value.Thing->Name + "\"" : "a " + value.Thing->Class;
    }
    return "something else";
}

// Returns the numbers of a table: {1, 2, 3} or {x = 1, z = 3}; or nullopt when there is anything else in it.
std::optional<std::vector<float>> NumbersOf(const ContentValue& value, std::string_view names) {
    std::vector<float> numbers;
    for (const ContentValue& item : value.Items) {
        if (item.What != Kind::Number || std::isnan(item.Number))
            return {};
        numbers.push_back(static_cast<float>(item.Number));
    }
    for (const ContentMember& member : value.Fields) {
        // Only single letters can be names: find would also accept "xy" as a part of "xyz", and an
        // empty name at place 0.
        const std::size_t place = member.Name.size() == 1 ? names.find(member.Name) : names.npos;
        // Numbers with and without names can't be mixed, since their places could clash.
        if (member.Value.What != Kind::Number || std::isnan(member.Value.Number) || place == names.npos || !value.Items.empty())
            return {};
        // Places that aren't named become 0: with "xyz", {x = 1, z = 3} gives 1, 0, 3.
        numbers.resize(names.size());
        numbers[place] = static_cast<float>(member.Value.Number);
    }
    return numbers;
}

int HexDigit(char c) {
    // Setting the bit 32 makes 'A' (65) into 'a' (97). The digits '0' to '9' have this bit already
    // and stay the same.
    const std::size_t digit = std::string_view("0123456789abcdef").find(static_cast<char>(c | 32));
    return digit == std::string_view::npos ? -1 : static_cast<int>(digit);
}

}  // namespace

// Writes the values in the order of the class and not of the content, and returns the number of
// the shape, which tells which fields are there. `given` is a copy because fields are taken out of
// it as they are written. On return m_Field is as before, but m_Thing can be that of the last
// field, so a caller that goes on must restore it.
std::uint32_t DataWriter::WriteFields(const ListedClass& type, std::vector<Given> given, PackWriter& to) {
    std::vector<PackData::Field> written;
    const std::string_view outerField = m_Field;
    const ContentThing* const thing = m_Thing;
    if (type.Name == "FieldMotion")
        CheckMotion(given);
    // Collects the names for a single message, such as "X needs A, B".
    std::string missing;
    for (const ListedField& field : type.Fields) {
        const auto found = std::find_if(given.begin(), given.end(), [&](const Given& one) { return one.Field->Name == field.Name; });
        if (found == given.end()) {
            if (field.IsNeeded)
                missing += (missing.empty() ? " needs " : ", ") + field.Name;
            continue;
        }
        // Fields of one object can come from different things, so messages and the search for
        // names must follow the one that gave this field.
        m_Thing = found->From;
        m_Field = field.Name;
        const ContentValue& value = found->Field->Value;
        WriteValue(value, field.Type.Letters, field.Type.Class, to);
        const std::vector<std::string_view> choices(field.Choices.begin(), field.Choices.end());
        if (!choices.empty() && value.What == Kind::Text && std::ranges::find(choices, value.Text) == choices.end())
            Report(type.Name + " has no " + field.Name + " \"" + value.Text + "\"" + DidYouMean(value.Text, choices));
        // Must keep step with the bytes: a field that is left out gets neither a value nor an
        // entry in the shape.
        written.push_back({field.Name, field.Type.Letters});
        // What is still in `given` after the loop is either unknown to the class or given a second
        // time.
        given.erase(found);
    }
    for (const Given& unknown : given) {
        m_Thing = unknown.From;
        m_Field = unknown.Field->Name;
        std::vector<std::string_view> names;
        for (const ListedField& field : type.Fields)
            names.push_back(field.Name);
        // The first field of this name was already taken out, so a known name that is left over is
        // a repetition.
        const bool isTwice = std::find(names.begin(), names.end(), m_Field) != names.end();
        Report(isTwice ? std::string(m_Field) + " is given twice"
                       : type.Name + " has no field " + std::string(m_Field) + DidYouMean(m_Field, names));
    }
    m_Field = outerField;
    if (!missing.empty()) {
        // A missing field has no place of its own, so the message points at the thing that should
        // have it.
        m_Thing = thing;
        Report(type.Name + missing);
    }
    return m_Pack.ShapeOf(type.Name, std::move(written));
}

// A clip refers to what it moves by names. With a wrong name it would move nothing, and there would be no error.
void DataWriter::CheckMotion(const std::vector<Given>& given) {
    // A missing field gives an empty text, which is then reported like a wrong name.
    const auto text = [&given](std::string_view name) {
        const auto found = std::ranges::find_if(given, [name](const Given& one) { return one.Field->Name == name; });
        return found == given.end() ? std::string() : found->Field->Value.Text;
    };
    // Only the part before the first dot is a field of the class: "LocalPosition.x" is checked as
    // "LocalPosition". Without a dot, find gives npos and the whole text is taken.
    const std::string component = text("Component"), full = text("Field"), field = full.substr(0, full.find('.'));
    bool isComponent = false, isField = false;
    std::vector<std::string_view> names;
    for (const auto& [name, type] : m_Classes.All())
        if (type.IsA("Component")) {
            names.push_back(name);
            isComponent = isComponent || name == component;
            // A field of a derived class is good too, as the clip may name only the base class of
            // what it moves.
            isField = isField || (type.IsA(component) && type.Find(field));
        }
    // Has to come before the search for similar fields, which looks up the component and relies on
    // finding it.
    if (!isComponent)
        return Report("FieldMotion: there is no Component \"" + component + "\"" + DidYouMean(component, names));
    if (isField)
        return;
    names.clear();
    for (const ListedField& one : m_Classes.Find(component)->Fields)
        names.push_back(one.Name);
    Report("FieldMotion: " + component + " has no Field \"" + field + "\"" + DidYouMean(field, names));
}

// `letters` describes the type from the outside in: after '[' come the letters of the items, so
// "[[f" is a list of lists of numbers. `type` must be set for 'e', '@' and '{', which use it
// without a check. Some cases still write a value after a report and others write nothing, so the
// bytes can't be read back once there is a problem.
void DataWriter::WriteValue(const ContentValue& value, std::string_view letters, const ListedClass* type, PackWriter& to) {
    switch (letters[0]) {
    case 'b':
        if (value.What != Kind::Bool)
            Report(std::string(m_Field) + " is true or false, not " + Told(value));
        return to.Plain(value.Bool);
    case 'i':
    case 'l': return WriteWhole(value, letters[0] == 'l', to);
    case 'f':
    case 'd':
        // NaN has the kind of a number, but is refused here like a wrong kind.
        if (value.What != Kind::Number || std::isnan(value.Number))
            Report(std::string(m_Field) + " is a number, not " + Told(value));
        return letters[0] == 'f' ? to.Plain(static_cast<float>(value.Number)) : to.Plain(value.Number);
    case 't':
        if (value.What != Kind::Text)
            Report(std::string(m_Field) + " is a text, not " + Told(value));
        return to.Text(value.Text);
    case 'e': {
        // The text counts only if the value is a text. The pack gets the number of the name, not
        // the name.
        const auto found = std::find_if(
            type->Values.begin(), type->Values.end(), [&](const auto& one) { return value.What == Kind::Text && one.first == value.Text; });
        if (found != type->Values.end())
            return to.Plain(found->second);
        std::string names;
        for (const auto& [name, number] : type->Values)
            names += (names.empty() ? "\"" : ", \"") + name + "\"";
        return Report(std::string(m_Field) + " is one of " + names + ", not " + Told(value));
    }
    case 'c': return WriteColor(value, to);
    case '2':
    case '3':
    case '4':
    case 'q':
    case 'r': return WriteNumbers(value, letters, to);
    case 'k': return WriteCurve(value, to);
    // A reference that can't be resolved has been reported by then and is written as 0.
    case '@': return to.Count(ReferenceTo(value, *type));
    case '[':
        // An empty table is a good list, while a single named field makes it a record and is
        // refused.
        if (value.What != Kind::Table || !value.Fields.empty())
            return Report(std::string(m_Field) + " is a list {...}, not " + Told(value));
        // The count comes before the items; DataWriter::Read relies on this when it reads lists
        // back.
        to.Count(value.Items.size());
        for (const ContentValue& item : value.Items)
            WriteValue(item, letters.substr(1), type, to);
        return;
    case '{': return WriteRecord(value, *type, to);
    default: Report("this version of omni-pack can't write " + std::string(m_Field));
    }
}

void DataWriter::WriteWhole(const ContentValue& value, bool is64, PackWriter& to) {
    // Includes the range of unsigned 32-bit fields: their large numbers have the same bits as negative ones.
    const double least = is64 ? -0x1p63 : -0x1p31, most = is64 ? 0x1p63 : 0x1p32;
    // NaN fails as it isn't equal to itself, and infinity fails at the limits. This must come
    // before the cast, which is undefined for numbers out of range.
    if (value.What != Kind::Number || value.Number != std::floor(value.Number) || value.Number < least || value.Number >= most)
        return Report(std::string(m_Field) + " is a whole number, not " + Told(value));
    const auto whole = static_cast<std::int64_t>(value.Number);
    // For 32 bits, 4294967295 is written as -1, which has the same bits.
    is64 ? to.Plain(whole) : to.Plain(static_cast<std::int32_t>(whole));
}

void DataWriter::WriteNumbers(const ContentValue& value, std::string_view letters, PackWriter& to) {
    const bool isRotation = letters == "q";
    // The length is also the count of numbers that is needed. The four blanks for 'r' ask for four
    // numbers, but leave x, y and the like without a place, so they can't be given by name.
    const std::string_view names = letters == "2" ? "xy" : letters == "3" || isRotation ? "xyz" : letters == "4" ? "xyzw" : "    ";
    std::optional<std::vector<float>> numbers = NumbersOf(value, names);
    // A single 2 for a type of three numbers becomes 2, 2, 2. For rotations and 'r' one number has
    // no such meaning and is refused below.
    if (value.What == Kind::Number && !isRotation && letters != "r")
        numbers.emplace(names.size(), static_cast<float>(value.Number));  // the same for all
    else if (value.What != Kind::Table)
        numbers.reset();
    // Meant for {1, 2}. With names, {x = 1, y = 2} already has three numbers here, the last being
    // 0, so it brings no warning.
    if (numbers && letters == "3" && numbers->size() == 2) {
        numbers->push_back(0);  // what lies flat on a screen needs no third number
        // For a position 0 is a natural third number, but a size or scale of 0 makes a thing flat.
        if (m_Field.ends_with("Size") || m_Field.ends_with("Scale"))
            Warn(std::string(m_Field) + " has only two numbers: the third is 0");
    }

    // Content gives three angles in degrees, but the pack gets the quaternion made from them. Any
    // other count of numbers falls through to the report.
    if (numbers && numbers->size() == 3 && isRotation)
        return to.Plain(Quaternion::Euler((*numbers)[0], (*numbers)[1], (*numbers)[2]));
    if (!numbers || numbers->size() != names.size())
        return Report(std::string(m_Field) +
                      (isRotation       ? " is {x, y, z} in degrees"
                       : letters == "r" ? " is {x, y, width, height}"
                                        : " is " + std::to_string(names.size()) + " numbers {...}") +
                      ", not " + Told(value));
    for (const float number : *numbers)
        to.Plain(number);
}

// {red, green, blue}, with opacity if need be, or "#rrggbb" as in texts, or "#rrggbbaa".
void DataWriter::WriteColor(const ContentValue& value, PackWriter& to) {
    // Opaque black. Opacity stays 1 when only three parts are given.
    std::array<float, 4> color{0, 0, 0, 1};
    bool isGood = false;
    if (value.What == Kind::Text) {
        const std::string& text = value.Text;
        isGood = (text.size() == 7 || text.size() == 9) && text[0] == '#' &&
                 std::all_of(text.begin() + 1, text.end(), [](char c) { return HexDigit(c) >= 0; });
        // Half the length, rounded down, is the number of pairs: 3 for 7 characters, 4 for 9. In
        // "#ff8000" the second pair is "80", so green is 128 / 255, about 0.5.
        for (std::size_t i = 0; isGood && i < text.size() / 2; ++i)
            color[i] = static_cast<float>(HexDigit(text[2 * i + 1]) * 16 + HexDigit(text[2 * i + 2])) / 255;
    } else if (const auto numbers = NumbersOf(value, "rgba"); value.What == Kind::Table && numbers) {
        isGood = numbers->size() == 3 || numbers->size() == 4;
        // Runs before a wrong count is refused, so the limit of 4 keeps a longer list from writing
        // past the array.
        std::copy_n(numbers->begin(), std::min<std::size_t>(numbers->size(), 4), color.begin());
        // NumbersOf fills what isn't named with 0, so {r = 1} would be invisible. Without a name
        // "a", the color is made opaque again.
        if (!value.Fields.empty() &&
            std::none_of(value.Fields.begin(), value.Fields.end(), [](const ContentMember& one) { return one.Name == "a"; }))
            color[3] = 1;
    }
    if (!isGood)
        Report(std::string(m_Field) + " is {red, green, blue} or \"#rrggbb\", not " + Told(value));
    to.Plain(color);
}

// {{time, value}, ...}. A key can also have its slopes in and out: {time, value, in, out}. Between two keys without slopes, the line is
// straight.
void DataWriter::WriteCurve(const ContentValue& value, PackWriter& to) {
    std::vector<CurveKey> keys;
    std::vector<bool> hasSlopes;
    bool isGood = value.What == Kind::Table;
    for (const ContentValue& item : value.Items) {
        // With no names allowed, a key with any named field gives nullopt.
        const auto numbers = NumbersOf(item, "");
        // The order of the tests matters: `numbers` is used only after it is known to be there.
        // Two keys may have the same time, which makes a jump.
        isGood = isGood && item.What == Kind::Table && numbers && (numbers->size() == 2 || numbers->size() == 4) &&
                 (keys.empty() || (*numbers)[0] >= keys.back().Time);
        if (!isGood)
            break;
        keys.push_back({(*numbers)[0], (*numbers)[1]});
        hasSlopes.push_back(numbers->size() == 4);
        if (hasSlopes.back()) {
            keys.back().InTangent = (*numbers)[2];
            keys.back().OutTangent = (*numbers)[3];
        }
    }
    // Runs through the pairs of neighbors and fills only the sides that have no slopes of their
    // own. From {0, 0} to {2, 1} the slope is 1 / 2 = 0.5 at both ends. At equal times it is 0,
    // which avoids a division by zero. The first key's way in and the last key's way out have no
    // neighbor and keep their defaults.
    for (std::size_t i = 1; i < keys.size(); ++i) {
        const float time = keys[i].Time - keys[i - 1].Time;
        const float slope = time > 0 ? (keys[i].Value - keys[i - 1].Value) / time : 0;
        if (!hasSlopes[i - 1])
            keys[i - 1].OutTangent = slope;
        if (!hasSlopes[i])
            keys[i].InTangent = slope;
    }

    constexpr std::pair<std::string_view, WrapMode> Modes[] = {
        {"Once", WrapMode::Once}, {"Loop", WrapMode::Loop}, {"PingPong", WrapMode::PingPong}, {"ClampForever", WrapMode::ClampForever}};
    // A side that isn't named keeps the Default mode.
    WrapMode before = WrapMode::Default, after = WrapMode::Default;
    for (const ContentMember& member : value.Fields) {
        const auto mode = std::find_if(std::begin(Modes), std::end(Modes), [&](const auto& one) { return one.first == member.Value.Text; });
        // An unknown mode and a field other than Before or After spoil the curve alike, so a
        // typing error isn't passed over.
        if (mode == std::end(Modes) || (member.Name != "Before" && member.Name != "After"))
            isGood = false;
        else
            (member.Name == "Before" ? before : after) = mode->second;
    }
    if (!isGood)
        return Report(
            std::string(m_Field) + " is a curve {{time, value}, ...} by rising time, with After = \"Loop\" or the like if need be");
    to.Byte(static_cast<std::uint8_t>(before));
    to.Byte(static_cast<std::uint8_t>(after));
    to.Count(keys.size());
    // The key goes out as it lies in memory, so a change to the fields of CurveKey changes the
    // form of the pack.
    for (const CurveKey& key : keys)
        to.Plain(key);
}

void DataWriter::WriteRecord(const ContentValue& value, const ListedClass& type, PackWriter& to) {
    // The class must be the same by name; a thing of a derived class is refused.
    const bool isThing = value.What == Kind::Thing && value.Thing->Class == type.Name;
    const ContentValue& body = isThing ? value.Thing->Body : value;
    if (body.What != Kind::Table || !body.Items.empty())
        return Report(std::string(m_Field) + " is a " + type.Name + " {name = value, ...}, not " + Told(value));
    std::vector<Given> fields;
    // Fields of a named thing are reported at that thing, those of a plain table at the one around
    // it.
    for (const ContentMember& field : body.Fields)
        fields.push_back({&field, isThing ? value.Thing : m_Thing});
    // The number of the shape stands before the values, but is known only after they are written.
    // They are therefore collected apart and added afterwards.
    PackWriter values;
    const ContentThing* thing = m_Thing;
    to.Count(WriteFields(type, std::move(fields), values));
    to.Data += values.Data;
    // WriteFields can leave m_Thing at another thing, and the next items of a list would then be
    // reported and looked up from there.
    m_Thing = thing;
}

// Returns 0 after a report. Objects and components of this scene or template get odd numbers, from
// twice their number plus 1. An object with Number 5 is 11, and its components follow as 6, 7 and
// so on, so the one at place 1 is (5 + 1 + 1) * 2 + 1 = 15.
std::uint32_t DataWriter::ReferenceTo(const ContentValue& value, const ListedClass& type) {
    const auto fail = [this](const std::string& text) {
        Report(text);
        return 0u;
    };
    if (value.What == Kind::Thing) {
        // A thing is looked up as a component first and then as an object. A component must itself
        // be of the wanted type; its neighbors on the same object aren't tried.
        if (const auto component = m_ComponentOf.find(value.Thing); component != m_ComponentOf.end()) {
            const auto [node, place] = component->second;
            if (m_Nodes[node].Components[place].Class->IsA(type.Name))
                return (m_Nodes[node].Number + 1 + static_cast<std::uint32_t>(place)) * 2 + 1;
            return fail(std::string(m_Field) + " refers to a " + type.Name + ", not " + Told(value));
        }
        const auto node = m_NodeOf.find(value.Thing);
        if (node == m_NodeOf.end())
            return fail(std::string(m_Field) + " refers to " + Told(value) + ", which stands nowhere in this scene or template");
        // For an object, the first component of the wanted type is taken, or the object itself if
        // no component is wanted.
        const std::uint32_t reference = ReferenceTo(m_Nodes[node->second], type);
        return reference ? reference : fail(std::string(m_Field) + ": " + Told(value) + " has no " + type.Name);
    }
    if (value.What != Kind::Text)
        return fail(std::string(m_Field) + " refers to a " + type.Name + " by name, not " + Told(value));

    // An object near by, or an asset.
    if (!type.IsA("Asset")) {
        // FindObject returns null both when there is no such object and when there are several.
        // Only the second adds a problem, and then the search must end here, or an asset of the
        // same name would be taken.
        const std::size_t before = Problems.size();
        if (const Node* node = FindObject(value.Text)) {
            const std::uint32_t reference = ReferenceTo(*node, type);
            // An object near by hides assets of the same name, even if it lacks the wanted
            // component.
            return reference ? reference : fail(std::string(m_Field) + ": the object \"" + value.Text + "\" has no " + type.Name);
        }
        if (Problems.size() != before)
            return 0;
    }
    // Components aren't assets of their own, so the search is for the template that would hold
    // one. The reference is then to that asset.
    const ListedClass& wanted = type.IsA("Component") ? *m_Classes.Find("SceneObject") : type;
    // Names are tried as seen from the file being packed, then from the file that contains the
    // text. The first asset found decides: if it fails a check below, the second file isn't tried.
    for (const std::string& file : {m_File, m_Thing->Place.File})
        if (const ContentAsset* asset = m_Assets.Find(value.Text, wanted, file)) {
            if (m_File.starts_with("resources/") && !asset->Pack.empty())
                return fail(std::string(m_Field) + ": \"" + value.Text + "\" is in " + asset->Pack +
                            ", which may not be open; what is built in refers only to files in resources/");
            // An empty name means that no variant lacks the asset.
            if (const std::string other = m_Assets.VariantWithout(*asset, file); !other.empty())
                return fail(std::string(m_Field) + ": \"" + value.Text + "\" is in " + asset->File + ", but not in the variant " + other +
                            ", which the game may take in its place");
            return m_Pack.ReferenceTo(*asset);
        }
    return fail(
        std::string(m_Field) + ": there is no " + (type.IsA("Asset") ? type.Name + " \"" : "object or template \"") + value.Text + "\"");
}

// Gives 0 without a report if no component fits, so that each caller can word its own message.
// With several that fit, the first counts.
std::uint32_t DataWriter::ReferenceTo(const Node& node, const ListedClass& type) const {
    if (!type.IsA("Component"))
        return node.Number * 2 + 1;
    for (std::uint32_t place = 0; place < node.Components.size(); ++place)
        if (node.Components[place].Class->IsA(type.Name))
            return (node.Number + 1 + place) * 2 + 1;
    return 0;
}

// Finds the nearest object with this name or path: in the object that is being written, then in its parent, and so on. "Hall/Door" is a
// Door in a Hall.
const DataWriter::Node* DataWriter::FindObject(std::string_view path) {
    if (m_Nodes.empty())
        return nullptr;
    // Compares the path from its end, going up one parent for each name. "Hall/Door" needs a Door
    // directly in a Hall, but the Hall can stand at any depth.
    const auto matches = [&](std::size_t place) {
        std::string_view rest = path;
        while (true) {
            const std::size_t slash = rest.rfind('/');
            // For the last name left, `slash` is npos and adding 1 wraps to 0, so the whole rest
            // is compared.
            if (m_Nodes[place].Thing->Name != rest.substr(slash + 1))
                return false;
            if (slash == rest.npos)
                return true;
            if (m_Nodes[place].Parent == 0)
                return false;
            place = m_Nodes[place].Parent - 1;
            rest = rest.substr(0, slash);
        }
    };
    // `scope` is an index plus one, like Parent. It begins with the object being written, goes up
    // one parent at a time, and at 0 takes in all nodes, where the search ends with or without a
    // find.
    for (std::size_t scope = m_Node + 1;; scope = m_Nodes[scope - 1].Parent) {
        const std::size_t from = scope ? scope - 1 : 0, end = scope ? m_Nodes[from].End : m_Nodes.size();
        const Node* found = nullptr;
        for (std::size_t place = from; place < end; ++place) {
            if (!matches(place))
                continue;
            // Only names within the same scope compete. A Door in this object is taken even if
            // there are others farther out, but two Doors inside it are a problem.
            if (found) {
                Report(std::string(m_Field) + ": several objects near by are named \"" + std::string(path) +
                       "\"; say which, as in \"Hall/Door\"");
                return nullptr;
            }
            found = &m_Nodes[place];
        }
        // The nearest scope with a match decides. The pointer leads into m_Nodes and holds only
        // while that list isn't changed.
        if (found || scope == 0)
            return found;
    }
}
