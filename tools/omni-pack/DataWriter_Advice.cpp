// Warnings about content that can be packed, but hardly does what its maker wants.
#include "engine/base/Nearest.h"
#include "engine/base/Text.h"
#include "tools/omni-pack/DataWriter.h"

#include <algorithm>
#include <cmath>
#include <span>

using Kind = ContentValue::Kind;

namespace {

// The pointer leads into the table itself, so it holds only as long as Fields isn't changed. Null
// means that the field is missing; of two with the same name, the first counts.
const ContentValue* ValueOf(const ContentValue& table, std::string_view name) {
    const auto found = std::ranges::find_if(table.Fields, [&](const ContentMember& field) { return field.Name == name; });
    return found == table.Fields.end() ? nullptr : &found->Value;
}

// The kind isn't looked at: `otherwise` stands in only for a missing field.
double NumberOf(const ContentValue& table, std::string_view name, double otherwise) {
    const ContentValue* const value = ValueOf(table, name);
    return value ? value->Number : otherwise;
}

// When a command ends, in seconds. A sound that isn't a loop only has to begin: the end of the timeline doesn't cut it off.
double EndOf(const ListedClass& type, const ContentValue& command) {
    // Without IsLoop, a sound counts as played once. With Start = 2 and End = 5 it gives 2, and as
    // a loop 5.
    const ContentValue* const isLoop = ValueOf(command, "IsLoop");
    return type.IsA("VantorCmtAudio") && !(isLoop && isLoop->Bool) ? NumberOf(command, "Start", 0) : NumberOf(command, "End", 1);
}

// An empty list counts as missing, just like a field that isn't given.
bool IsThere(const ContentValue* value) { return value && (value->What != Kind::Table || !value->Items.empty()); }

}  // namespace

bool DataWriter::Has(const Node& node, std::string_view type) {
    return std::ranges::any_of(node.Components, [type](const Component& one) { return one.Class->IsA(type); });
}

// The place comes from the writer's current state, so this fits only what is wrong with the thing
// being written.
void DataWriter::Warn(const std::string& text) { Warnings.push_back(PlaceOfWhatIsWrong() + ": " + text); }

void DataWriter::Advise(const Node& node, const Component& component) {
    // With no content behind the component, there are no fields to judge.
    if (!component.Thing)
        return;
    const ListedClass& type = *component.Class;
    const ContentValue& fields = component.Thing->Body;
    if (type.IsA("MeshRenderer") && !IsThere(ValueOf(fields, "SharedMaterials")))
        Warn("a " + type.Name + " without SharedMaterials isn't seen");
    // Parent is the index of the parent plus one, and 0 for a root. A root therefore has to be
    // sorted out before the subtraction.
    const bool isLaidOut = node.Parent && Has(m_Nodes[node.Parent - 1], "LayoutGroup");
    if ((type.IsA("Selectable") || type.IsA("ScrollRect")) && !isLaidOut && !node.Components[0].Class->IsA("RectTransform"))
        Warn("a " + type.Name + " without a RectTransform beside it is 100 units wide and high, in the middle");
    if (type.IsA("InputField") && !IsThere(ValueOf(fields, "TextComponent")))
        Warn("an " + type.Name + " without TextComponent shows nothing of what is typed");
    if (type.IsA("ScrollRect") && !IsThere(ValueOf(fields, "Content")))
        Warn("a " + type.Name + " without Content moves nothing");
    if (type.Name == "LanguageText") {
        const ContentValue *const id = ValueOf(fields, "ID"), *const kind = ValueOf(fields, "Type");
        // A missing ID counts as 0, so such a label is still collected below, under the type
        // "INTERFACE" if it has none.
        const std::int64_t number = id ? static_cast<std::int64_t>(id->Number) : 0;
        if (number >= 0)  // below 0, the label keeps its text
            Texts.push_back({PlaceOfWhatIsWrong(), kind ? kind->Text : "INTERFACE", number});
    }
    const bool isToWalkIn = type.IsA("GameTownSceneControl") || type.IsA("GameGuildSceneControl") || type.IsA("AdventureLevelCtrl");
    // Looks through all nodes and not only those below this one, since the surface can stand
    // anywhere in the scene.
    if (isToWalkIn && std::ranges::none_of(m_Nodes, [](const Node& one) { return Has(one, "NavMeshSurface"); }))
        Warn("nobody can walk here: " + type.Name + " needs a NavMeshSurface around the ground of its scene");
    if (type.IsA("GameTownSceneControl"))
        AdviseOnPlaces();
    if (type.IsA("VantorCmtTimeLineCtrl"))
        AdviseOnTimeline(node, fields);
    // Null for other classes and for an Animation without Clips; then the loop is skipped.
    if (const ContentValue* const clips = type.IsA("Animation") ? ValueOf(fields, "Clips") : nullptr)
        for (const ContentValue& clip : clips->Items)
            AdviseOnClip(node, clip);
}

// Warns of places with unknown names: a town ignores them.
void DataWriter::AdviseOnPlaces() {
    // The views point at names owned by the class list, which has to contain SceneObjEnum.
    std::vector<std::string_view> known;
    for (const auto& [name, value] : m_Classes.Find("SceneObjEnum")->Values)
        known.push_back(name);
    for (const Node& node : m_Nodes) {
        // A root has no group above it, so it can't be a place.
        if (!node.Parent)
            continue;
        const std::string_view name = node.Thing->Name, group = m_Nodes[node.Parent - 1].Thing->Name;
        // Written with the place of the node and not through Warn, which would point at the town
        // control instead of the misspelt name.
        if ((group == "PF_root" || group == "AF_root" || group == "Other_root") && std::ranges::find(known, name) == known.end())
            Warnings.push_back(node.Thing->Place.Text() + ": a town has no place " + std::string(name) + DidYouMean(name, known));
    }
}

// Warns of commands that end after the timeline: they are cut off, or never begin.
void DataWriter::AdviseOnTimeline(const Node& timeline, const ContentValue& fields) {
    constexpr double FrameRate = 30;
    const double length = NumberOf(fields, "Length", 30);
    double end = 0;
    // A node and all that is below it lie side by side in m_Nodes, up to but without End. That is
    // why `timeline` must be an element of m_Nodes and not a copy.
    for (const Node& node : std::span(&timeline, m_Nodes.data() + timeline.End))
        for (const Component& one : node.Components)
            if (one.Class->IsA("VantorCmtBase"))
                end = std::max(end, EndOf(*one.Class, one.Thing->Body));
    // Rounding to whole frames forgives small excesses. With a Length of 30, an end at 1.01
    // seconds is frame 30 and passes, while 1.02 seconds is frame 31 and brings the warning.
    if (std::round(end * FrameRate) > length)
        Warn("this timeline ends after " + ToText(std::round(length / FrameRate * 100) / 100) +
             " seconds, before its commands, which need " + ToText(end) + ": Length is in frames, " + ToText(FrameRate) + " a second");
}

void DataWriter::AdviseOnClip(const Node& model, const ContentValue& clip) {
    // A clip that isn't given by name leaves the asset null, and nothing is advised. The same goes
    // for a clip that can't be found or described.
    const ContentAsset* const asset =
        clip.What == Kind::Text ? m_Assets.Find(clip.Text, *m_Classes.Find("AnimationClip"), m_Thing->Place.File) : nullptr;
    ContentFile run;
    const ContentThing* const described = asset ? m_Assets.Describe(*asset, run) : nullptr;
    const ContentValue* const nodes = described ? ValueOf(described->Body, "Nodes") : nullptr;
    if (!nodes)
        return;
    // Motions without a Node are passed over. Several motions of the same missing node give a
    // warning each.
    for (const ContentValue& motion : nodes->Items)
        if (const ContentValue* const node = ValueOf(motion, "Node"); node && !HasBelow(model, node->Text))
            Warn("the clip " + clip.Text + " moves \"" + node->Text + "\", which isn't there");
}

// Whether the model has a node with this name, at any depth. Of a path, only the last name counts. An empty name means the model.
bool DataWriter::HasBelow(const Node& model, std::string_view path) const {
    // The index comes from the address, so `model` must be an element of m_Nodes.
    const std::size_t top = static_cast<std::size_t>(&model - m_Nodes.data());
    // Without a slash, rfind gives npos, and adding 1 wraps to 0: the whole path is the name.
    // "Body/Arm" gives "Arm".
    const std::string_view name = path.substr(path.rfind('/') + 1);
    if (name.empty())
        return true;
    // The range begins with the model itself, so its own name is found too.
    return std::any_of(m_Nodes.begin() + static_cast<std::ptrdiff_t>(top), m_Nodes.begin() + static_cast<std::ptrdiff_t>(model.End),
                       [&](const Node& node) { return node.Thing->Name == name; });
}
