/*
 * Poses a model from one or more clips. Bind turns the names in a clip into places in m_Nodes and
 * m_Fields, which the clips of a model share. Show then writes a lone clip of full weight
 * directly, or else adds up the clips layer by layer in s_Mixtures and writes the result.
 * Transforms are set at once, while number fields are handed back as FieldChange, to be set after
 * all players have advanced. Where a layer's weights don't reach 1, a remembered pose shows
 * through, and a destroyed node makes the next Bind search again.
 */
#include "engine/model/ModelPose.h"

#include "engine/log/ScriptError.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>
#include <cmath>
#include <exception>

namespace {

using Value = float __attribute__((vector_size(16)));

Value Load(const Vector3& v) { return {v.x, v.y, v.z, 0}; }
Value Load(const Quaternion& q) { return {q.x, q.y, q.z, q.w}; }

float Product(Value a, Value b) {
    const Value product = a * b;
    return (product[0] + product[1]) + (product[2] + product[3]);
}

// Looks below the top first, then within its children one after another. With \"Hand\" below
// \"Arm\", the search at the model finds nothing, and the one at \"Arm\" finds it.
SceneObject* FindBelow(SceneObject& top, std::string_view path) {
    if (path.empty())
        return &top;
    SceneObject* found = top.FindChild(path);
    for (int i = 0; !found && i < top.ChildCount(); ++i)
        found = FindBelow(*top.Child(i), path);
    return found;
}

// The bits are 1 for x, 2 for y and 4 for z. With axes 5, x and z come from the value and y from
// the others.
Vector3 WithAxes(Value value, std::uint8_t axes, const Vector3& others) {
    if (axes == 7)
        return {value[0], value[1], value[2]};
    return {axes & 1 ? value[0] : others.x, axes & 2 ? value[1] : others.y, axes & 4 ? value[2] : others.z};
}

// Interpolated or added quaternions don't keep length 1, so they are brought back to it here. A
// length of 0 is taken as 1, to avoid dividing by zero.
Quaternion ToRotation(Value value) {
    const float length = std::sqrt(Product(value, value));
    value /= length > 0 ? length : 1;
    return {value[0], value[1], value[2], value[3]};
}

}  // namespace

// The mix of all playing clips for one node, separately for its position, rotation and scale. Sum and Weight add up the
// clips of one layer; Now is the result of all layers so far.
struct ModelPose::Mixture {
    // Index 0 is position, 1 rotation and 2 scale, as in Node::Held and in the order of
    // AnimationClip::Channel.
    Value Now[3], Sum[3];
    float Weight[3] = {};
    bool IsDriven[3] = {};
};

// Working memory that all models share, with one entry for each of m_Nodes. Show fills it anew, so
// nothing in it lasts from one model to the next.
std::vector<ModelPose::Mixture> ModelPose::s_Mixtures;

// An earlier change may have destroyed the target, which then is skipped. An exception is logged
// here so that the changes after it are still made.
void FieldChange::Make() const {
    Component* target = Target.Get();
    if (!target)
        return;
    try {
        Field.Set(*target, Value);
    } catch (const std::exception& error) {
        LogException(error);
    }
}

// Clips that move the same node get the same place, which is what lets their values add up. Places
// stay below NotThere, which marks a missing node; nodes beyond that are left out.
std::uint16_t ModelPose::PlaceOf(Transform* node) {
    const auto found = std::find_if(m_Nodes.begin(), m_Nodes.end(), [node](const Node& known) { return known.At.Get() == node; });
    // Worked out before push_back, which can make the iterator invalid.
    const auto place = static_cast<std::size_t>(found - m_Nodes.begin());
    if (place >= NotThere)
        return NotThere;
    if (found == m_Nodes.end())
        m_Nodes.push_back({node, {}});
    return static_cast<std::uint16_t>(place);
}

std::uint16_t ModelPose::PlaceOf(Component* component, const NumberField& field) {
    const auto found = std::find_if(
        m_Fields.begin(), m_Fields.end(), [&](const Field& known) { return known.Target.Get() == component && known.Number == field; });
    const auto place = static_cast<std::size_t>(found - m_Fields.begin());
    if (place >= NotThere)
        return NotThere;
    if (found == m_Fields.end())
        m_Fields.push_back({component, field});
    return static_cast<std::uint16_t>(place);
}

void ModelPose::Bind(SceneObject& model, Part& part) {
    // Clearing the lists makes the places in all parts worthless. The new search number shows this
    // to each part at its own Bind, so all parts have to go through Bind before the next Show. The
    // remembered pose is dropped along with the lists.
    if (m_MissesSomething) {
        m_Nodes.clear();
        m_Fields.clear();
        ++m_Search;
        m_MissesSomething = false;
    }
    const AnimationClip* clip = part.Clip.Get();
    if (part.m_Search == m_Search || !clip)
        return;
    part.m_Search = m_Search;
    part.m_IsComplete = true;
    part.m_Nodes.clear();
    part.m_Fields.clear();
    for (const std::string& name : clip->m_Nodes) {
        SceneObject* node = FindBelow(model, name);
        // A missing node still takes up an entry, as the tracks of the clip refer to nodes by
        // their position in this list.
        part.m_Nodes.push_back(node ? PlaceOf(&node->GetTransform()) : NotThere);
        part.m_IsComplete &= node != nullptr;
    }
    for (const FieldMotion& motion : clip->m_Fields) {
        SceneObject* node = FindBelow(model, motion.Node);
        const ClassInfo* type = ClassInfo::Find(motion.Component);
        // If the node, the component type, the component or the field isn't found, the motion is
        // marked NotThere and the others still play.
        Component* component = node && type ? node->GetComponent(*type) : nullptr;
        const auto field = component ? NumberField::Find(component->GetClass(), motion.Field) : std::nullopt;
        part.m_Fields.push_back(field ? PlaceOf(component, *field) : NotThere);
        part.m_IsComplete &= field.has_value();
    }
}

// Bind alone doesn't look again for names that it once failed to find. This does, for when nodes
// or components may have been added since.
void ModelPose::BindAgain(SceneObject& model, Part& part) {
    if (!part.m_IsComplete)
        part.m_Search = 0;
    Bind(model, part);
}

void ModelPose::Node::Hold() {
    const Transform* node = At.Get();
    if (!node)
        return;
    Held[0] = Load(node->LocalPosition());
    Held[1] = Load(node->LocalRotation());
    Held[2] = Load(node->LocalScale());
    IsHeld = true;
}

void ModelPose::Field::Hold() {
    Component* target = Target.Get();
    // A destroyed target counts as 0 and as held, unlike a node, which stays unheld.
    Held = target ? Number.Get(*target) : 0;
    IsHeld = true;
}

void ModelPose::Hold() {
    for (Node& node : m_Nodes)
        node.Hold();
    for (Field& field : m_Fields)
        field.Hold();
}

// Only the marks are cleared. The next mix that needs a pose below it remembers the one that the
// model has then.
void ModelPose::LetGo() {
    for (Node& node : m_Nodes)
        node.IsHeld = false;
    for (Field& field : m_Fields)
        field.IsHeld = false;
}

// Null when the node was missing, or has been destroyed since. In the second case, the next Bind searches again.
Transform* ModelPose::FindNode(std::uint16_t place) {
    // Doesn't count as something missed: else a model that lacks one of the nodes would be
    // searched again in each step.
    if (place == NotThere)
        return nullptr;
    Transform* node = m_Nodes[place].At.Get();
    m_MissesSomething |= !node;
    return node;
}

ModelPose::Field* ModelPose::FindField(std::uint16_t place) {
    if (place == NotThere)
        return nullptr;
    Field& field = m_Fields[place];
    m_MissesSomething |= !field.Target;
    // Returned even when its target is gone, since FieldChange::Make checks for that.
    return &field;
}

void ModelPose::Show(std::span<Part* const> parts, std::vector<FieldChange>& changes) {
    // Nothing can show through a single clip of full weight, so it needs neither mixing nor a
    // remembered pose.
    if (parts.size() == 1 && parts[0]->Weight >= 1)
        return ShowOne(*parts[0], changes);
    s_Mixtures.assign(m_Nodes.size(), {});
    for (Field& field : m_Fields)
        field.IsDriven = false;
    // Expects the parts sorted by layer, lower ones first. With layers 0, 0 and 1, a layer is
    // closed after the second part and after the third.
    for (std::size_t i = 0; i < parts.size(); ++i) {
        Add(*parts[i]);
        if (i + 1 == parts.size() || parts[i + 1]->Layer != parts[i]->Layer)
            CloseLayer();
    }
    // Transforms are only written after the last Add, because Add reads the axes without a curve
    // from them.
    for (std::uint16_t place = 0; place < m_Nodes.size(); ++place) {
        const Mixture& mixture = s_Mixtures[place];
        Transform* node = FindNode(place);
        if (!node)
            continue;
        if (mixture.IsDriven[0])
            node->SetLocalPosition(WithAxes(mixture.Now[0], 7, {}));
        if (mixture.IsDriven[1])
            node->SetLocalRotation(ToRotation(mixture.Now[1]));
        if (mixture.IsDriven[2])
            node->SetLocalScale(WithAxes(mixture.Now[2], 7, {}));
    }
    for (const Field& field : m_Fields)
        if (field.IsDriven)
            changes.push_back({field.Target, field.Number, field.Now});
}

void ModelPose::ShowOne(const Part& part, std::vector<FieldChange>& changes) {
    const AnimationClip* clip = part.Clip.Get();
    if (!clip)
        return;
    const AnimationClip::Moment moment = clip->Find(part.Moment);
    for (std::size_t i = 0; i < clip->m_Tracks.size(); ++i) {
        const AnimationClip::Track& track = clip->m_Tracks[i];
        Transform* node = FindNode(part.m_Nodes[track.Node]);
        if (!node)
            continue;
        // A quarter of the way from 2 to 4 gives 2 + (4 - 2) * 0.25 = 2.5.
        const Value value = moment.From[i] + (moment.To[i] - moment.From[i]) * moment.Part;
        // Axes isn't looked at here: a rotation with any curve is complete, with 0 for its other
        // axes.
        if (track.What == AnimationClip::Channel::Rotation)
            node->SetLocalRotation(ToRotation(value));
        else if (track.What == AnimationClip::Channel::Position)
            node->SetLocalPosition(WithAxes(value, track.Axes, node->LocalPosition()));
        else
            node->SetLocalScale(WithAxes(value, track.Axes, node->LocalScale()));
    }
    for (std::size_t i = 0; i < clip->m_Fields.size(); ++i)
        if (const Field* field = FindField(part.m_Fields[i]))
            changes.push_back({field->Target, field->Number, clip->m_Fields[i].Values.Evaluate(part.Moment)});
}

void ModelPose::Add(const Part& part) {
    const AnimationClip* clip = part.Clip.Get();
    if (!clip)
        return;
    const AnimationClip::Moment moment = clip->Find(part.Moment);
    for (std::size_t i = 0; i < clip->m_Tracks.size(); ++i) {
        const AnimationClip::Track& track = clip->m_Tracks[i];
        const std::uint16_t place = part.m_Nodes[track.Node];
        const Transform* node = FindNode(place);
        if (!node)
            continue;
        const int channel = static_cast<int>(track.What);
        Value value = moment.From[i] + (moment.To[i] - moment.From[i]) * moment.Part;
        Mixture& mixture = s_Mixtures[place];
        if (track.What == AnimationClip::Channel::Rotation) {
            // A quaternion and its negative are the same rotation. This takes the one that is closer to the sum so far: else
            // adding it could cancel the sum out.
            const Value side = mixture.Weight[channel] > 0 ? mixture.Sum[channel] : value;
            value = Load(ToRotation(Product(value, side) < 0 ? -value : value));
        } else if (track.Axes != 7) {
            // Axes without a curve are filled in from the node, since the whole vector is
            // weighted. Left at 0, they would pull the node towards 0.
            const bool isPosition = track.What == AnimationClip::Channel::Position;
            value = Load(WithAxes(value, track.Axes, isPosition ? node->LocalPosition() : node->LocalScale()));
        }
        mixture.Sum[channel] += value * part.Weight;
        mixture.Weight[channel] += part.Weight;
    }
    for (std::size_t i = 0; i < clip->m_Fields.size(); ++i)
        if (Field* field = FindField(part.m_Fields[i])) {
            field->Sum += clip->m_Fields[i].Values.Evaluate(part.Moment) * part.Weight;
            field->Weight += part.Weight;
        }
}

// Mixes what the clips of one layer give with what is below: lower layers, or else the remembered pose.
void ModelPose::CloseLayer() {
    for (std::size_t i = 0; i < m_Nodes.size(); ++i) {
        Mixture& mixture = s_Mixtures[i];
        for (int channel = 0; channel < 3; ++channel) {
            const float weight = mixture.Weight[channel];
            // No clip of this layer moves this channel, so what lower layers gave stays.
            if (!(weight > 0))
                continue;
            Value sum = mixture.Sum[channel];
            // With weight 0.25, a clip value of 10 over 2 gives 10 * 0.25 + 2 * 0.75 = 4. If the
            // weights add up to more than 1, they are scaled down: 2 and 4 at 0.75 each give 4.5 /
            // 1.5 = 3.
            if (weight < 1) {
                // Mixes with the remembered pose, not the current one, which already contains the
                // last mix. At weight 0.5 between 0 and 10 the result stays 5; from the current
                // pose it would creep on to 7.5 and further.
                if (!m_Nodes[i].IsHeld)
                    m_Nodes[i].Hold();
                const Value below = mixture.IsDriven[channel] ? mixture.Now[channel] : m_Nodes[i].Held[channel];
                const bool isOpposite = channel == 1 && Product(below, sum) < 0;
                // For a rotation on the opposite side, weight - 1 both weights the value below and
                // turns its sign, so that the two don't cancel out.
                sum += below * (isOpposite ? weight - 1 : 1 - weight);
            } else {
                sum /= weight;
            }
            mixture.Now[channel] = channel == 1 ? Load(ToRotation(sum)) : sum;
            mixture.IsDriven[channel] = true;
            // Emptied for the next layer, which finds this one's result in Now.
            mixture.Sum[channel] = Value{};
            mixture.Weight[channel] = 0;
        }
    }
    for (Field& field : m_Fields) {
        if (!(field.Weight > 0))
            continue;
        // The value is remembered before the first mixed change to it is made, as changes only run
        // after all players.
        if (!field.IsHeld)
            field.Hold();
        const float below = field.IsDriven ? field.Now : field.Held;
        field.Now = field.Weight < 1 ? field.Sum + below * (1 - field.Weight) : field.Sum / field.Weight;
        field.IsDriven = true;
        field.Sum = field.Weight = 0;
    }
}
