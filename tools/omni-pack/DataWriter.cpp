/*
 * Turns content objects, or a single asset, into pack data, and gathers problems instead of
 * stopping at the first. Objects works in passes: it flattens the tree depth-first into m_Nodes,
 * numbers objects and components, bakes navigation meshes and only then writes, so that all
 * numbers are settled before a field is written. Structure and field values go to separate
 * writers, which are joined at the end. Report takes its place from m_Thing and m_Field, so
 * m_Thing must be set before anything can be reported.
 */
#include "tools/omni-pack/DataWriter.h"

#include "engine/base/Files.h"
#include "engine/base/Nearest.h"
#include "engine/base/Text.h"
#include "engine/object/Layers.h"

#include <algorithm>
#include <cctype>
#include <span>

namespace {

// The level up to which AddNode follows nested objects; it bounds the recursion.
constexpr int MostLevels = 200;

// The cast matters: isalnum is undefined for negative values, which bytes beyond ASCII can have as
// a plain char.
bool IsPartOfName(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

// Whether the line has "name = ...".
bool Sets(std::string_view line, std::string_view name) {
    // Goes on after a miss, since a hit may be the end of a longer name: for "Size", the line
    // "FontSize = 3, Size = 4" only passes at the second hit.
    for (std::size_t at = line.find(name); at != line.npos; at = line.find(name, at + 1)) {
        const std::string_view rest = Trim(line.substr(at + name.size()));
        if ((at == 0 || !IsPartOfName(line[at - 1])) && rest.starts_with('=') && !rest.starts_with("=="))
            return true;
    }
    return false;
}

// Gathers what DidYouMean can suggest for a mistyped layer; numbers without a name are left out.
std::vector<std::string_view> LayerNames() {
    std::vector<std::string_view> names;
    for (int number = 0; number < 32; ++number)
        if (const std::string_view name = Layers::Name(number); !name.empty())
            names.push_back(name);
    return names;
}

}  // namespace

void DataWriter::Report(const std::string& text) { Problems.push_back(PlaceOfWhatIsWrong() + ": " + text); }

std::string DataWriter::PlaceOfWhatIsWrong() const { return (m_Field.empty() ? m_Thing->Place : PlaceOfField(m_Field)).Text(); }

// Lua only tells in which line a thing begins. From there on, this looks for the line that sets the field.
ContentPlace DataWriter::PlaceOfField(std::string_view name) const {
    ContentPlace place = m_Thing->Place;
    const std::string text = Files::ReadText(Files::Join(m_Root, place.File));
    const std::vector<std::string> lines = Split(text, '\n');
    // Lines count from 1, and a place without a known line has 0, hence the max. If no line sets
    // the field, the place of the thing itself is returned.
    for (int line = std::max(place.Line, 1); line <= static_cast<int>(lines.size()); ++line)
        if (Sets(lines[static_cast<std::size_t>(line - 1)], name)) {
            place.Line = line;
            break;
        }
    return place;
}

std::string DataWriter::Asset(const ContentThing& asset) {
    m_Thing = &asset;
    m_Nodes.clear();
    if (!asset.Body.Items.empty())
        Report(asset.Class + " has no parts, only fields with names");
    std::vector<Given> fields;
    for (const ContentMember& field : asset.Body.Fields)
        fields.push_back({&field, &asset});
    // The shape's number stands before the values, but is known only after WriteFields has written
    // them, so each gets its own writer.
    PackWriter shape, values;
    shape.Count(WriteFields(*m_Classes.Find(asset.Class), std::move(fields), values));
    return shape.Data + values.Data;
}

std::string DataWriter::Objects(const std::vector<const ContentThing*>& top) {
    m_Nodes.clear();
    m_NodeOf.clear();
    m_ComponentOf.clear();
    for (const ContentThing* object : top)
        AddNode(*object, 0, 0);
    // An object takes one number and each of its components another: with a transform and two more
    // components, the first object is 0, its components are 1 to 3, and the next object is 4. This
    // needs the complete component lists.
    std::uint32_t number = 0;
    for (Node& node : m_Nodes) {
        node.Number = number;
        number += 1 + static_cast<std::uint32_t>(node.Components.size());
    }
    BakeNavMeshes();

    PackWriter tree, values;
    tree.Count(m_Nodes.size());
    for (m_Node = 0; m_Node < m_Nodes.size(); ++m_Node) {
        CheckControls(m_Nodes[m_Node]);
        WriteNode(m_Nodes[m_Node], tree, values);
    }
    return tree.Data + values.Data;
}

void DataWriter::AddNode(const ContentThing& object, std::size_t parent, int level) {
    m_Thing = &object;
    if (!m_NodeOf.try_emplace(&object, m_Nodes.size()).second)
        return Report("the object \"" + object.Name + "\" stands in two places; let a function or Copy make each one");
    if (level > MostLevels)
        return Report("objects stand too deep in one another");
    // An index, not a reference: AddParts adds descendants to m_Nodes, which may move the nodes in
    // memory.
    const std::size_t place = m_Nodes.size();
    m_Nodes.push_back({&object, parent});
    // Place 0 is filled from the start, with no Thing; a transform from the content later
    // overwrites it.
    m_Nodes[place].Components.push_back({m_Classes.Find("Transform"), {}});
    AddParts(place, object.Body.Items, level);
    // By now all descendants have been added, so the node's subtree is the unbroken range from
    // place up to End.
    m_Nodes[place].End = m_Nodes.size();
}

void DataWriter::AddParts(std::size_t node, const std::vector<ContentValue>& parts, int level) {
    for (const ContentValue& part : parts) {
        // Set anew for each part, because AddNode and AddComponent leave m_Thing at the part they
        // handled last.
        m_Thing = m_Nodes[node].Thing;
        // The entries join the same object at the same level, so an empty table adds nothing. A
        // table with named fields ends in the report below.
        if (part.What == ContentValue::Kind::Table && part.Fields.empty())
            AddParts(node, part.Items, level);  // a list that a function made
        else if (part.What == ContentValue::Kind::Thing && part.Thing->IsObject)
            AddNode(*part.Thing, node + 1, level + 1);
        else if (part.What == ContentValue::Kind::Thing)
            AddComponent(m_Nodes[node], *part.Thing);
        else if (part.What != ContentValue::Kind::Bool || part.Bool)  // `condition and Light {...}` may give false
            Report("in \"" + m_Thing->Name + "\" stands something that is no object and no component");
    }
}

// The node must be an element of m_Nodes, since its index is worked out from its address. The
// reference stays valid, as nothing here adds nodes.
void DataWriter::AddComponent(Node& node, const ContentThing& thing) {
    m_Thing = &thing;
    const ListedClass& type = *m_Classes.Find(thing.Class);
    if (!type.IsA("Component") || !type.CanBeMade)
        return Report(thing.Class + " is no component that an object can have");
    if (!thing.Name.empty())
        return Report("components have no name of their own");
    if (!thing.Body.Items.empty())
        return Report(thing.Class + " has no parts, only fields with names");

    // There is one transform, and it comes first: a RectTransform takes the plain one's place.
    const bool isTransform = type.IsA("Transform");
    if (isTransform && node.HasTransform)
        return Report("\"" + node.Thing->Name + "\" has a " + node.Components[0].Class->Name + " already");
    node.HasTransform |= isTransform;
    const std::size_t place = isTransform ? 0 : node.Components.size();
    if (!isTransform)
        node.Components.emplace_back();
    node.Components[place].Class = &type;
    node.Components[place].Thing = &thing;
    // These are pointers into the content, which must therefore stay in place until the fields are
    // written.
    for (const ContentMember& field : thing.Body.Fields)
        node.Components[place].Fields.push_back({&field, &thing});
    if (!m_ComponentOf.try_emplace(&thing, static_cast<std::size_t>(&node - m_Nodes.data()), place).second)
        Report("this " + thing.Class + " stands in two places; let a function make each one");
}

// Reports controls that can't be touched, since no Graphic with RaycastTarget is on or below their object: a player would be stuck.
void DataWriter::CheckControls(const Node& node) {
    // Only a written false counts as off; a field that the content leaves out counts as on.
    const auto isSwitchedOff = [](const Component& component, std::string_view field) {
        return std::ranges::any_of(component.Fields, [field](const Given& given) {
            return given.Field->Name == field && given.Field->Value.What == ContentValue::Kind::Bool && !given.Field->Value.Bool;
        });
    };
    const auto stopsFingers = [&](const Component& component) {
        return component.Class->IsA("Graphic") && !isSwitchedOff(component, "RaycastTarget");
    };
    // With a node at index 3 and an End of 6, this covers nodes 3, 4 and 5.
    const std::span inside(&node, m_Nodes.data() + node.End);  // with the object itself
    if (std::ranges::any_of(inside, [&](const Node& part) { return std::ranges::any_of(part.Components, stopsFingers); }))
        return;
    for (const Component& component : node.Components) {
        const bool isToPress = component.Class->IsA("Selectable") && !component.Class->IsA("TrackControl");  // bars may only show something
        m_Thing = component.Thing;
        if (isToPress && !isSwitchedOff(component, "Interactable"))
            Report("no finger can hit this " + component.Class->Name + ": \"" + node.Thing->Name +
                   "\" needs an Image or a BlockingGraphic");
    }
}

void DataWriter::WriteNode(const Node& node, PackWriter& tree, PackWriter& values) {
    const ContentThing& object = *node.Thing;
    std::uint8_t flags = 0, layer = 0;
    std::string tag;
    // Starts with the transform's own fields. Named fields of the object other than Active, Layer
    // and Tag are added below, so a position can stand directly in the object's braces.
    std::vector<Given> placement = node.Components[0].Fields;
    for (const ContentMember& field : object.Body.Fields) {
        m_Thing = &object;
        m_Field = field.Name;
        const ContentValue& value = field.Value;
        if (field.Name == "Active") {
            if (value.What != ContentValue::Kind::Bool)
                Report("Active is true or false");
            flags |= value.Bool ? 0 : PackFormat::SwitchedOff;
        } else if (field.Name == "Layer") {
            const double number = value.What == ContentValue::Kind::Number ? value.Number : Layers::Number(value.Text);
            // The negated range check also catches NaN, and it comes first because converting a
            // double that doesn't fit into an int is undefined. The second check refuses
            // fractions: 3.5 becomes 3, which differs.
            if (!(number >= 0 && number < 32) || number != static_cast<int>(number))
                Report("the game has no layer " + (value.Text.empty() ? ToText(value.Number) : "\"" + value.Text + "\"") +
                       DidYouMean(value.Text, LayerNames()));
            else
                layer = static_cast<std::uint8_t>(number);
            flags |= PackFormat::HasLayer;
        } else if (field.Name == "Tag") {
            if (value.What != ContentValue::Kind::Text)
                Report("Tag is a text");
            tag = value.Text;
            flags |= PackFormat::HasTag;
        } else {
            placement.push_back({&field, &object});
        }
    }
    // Without this, a later problem in a component would be placed at the object's last field.
    m_Field = {};

    tree.Text(object.Name);
    tree.Byte(flags);
    tree.Count(node.Parent);
    // Layer and tag are written only when their flag is set, so the flags have to come before
    // them.
    if (flags & PackFormat::HasLayer)
        tree.Byte(layer);
    if (flags & PackFormat::HasTag)
        tree.Text(tag);
    tree.Count(node.Components.size());
    for (const Component& component : node.Components) {
        // A transform that the content doesn't mention has no Thing, so its problems are placed at
        // the object.
        m_Thing = component.Thing ? component.Thing : &object;
        Advise(node, component);
        // The first component gets the merged placement instead of its own list. The shape's
        // number goes into the tree, the values into the other writer, in the same order.
        tree.Count(WriteFields(*component.Class, &component == node.Components.data() ? placement : component.Fields, values));
    }
}
