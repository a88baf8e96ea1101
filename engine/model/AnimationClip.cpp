/*
 * Turns the key curves of a clip into a table that is quick to play. Prepare, run by the
 * constructor or after reading, groups the curves into tracks, chooses the times, and evaluates
 * each track at each of them; the node curves are then dropped. The table has one row for each
 * time and one value for each track in a row. During playback, MomentAt maps a running time into
 * the clip, and Find returns the two rows around that moment with the blend between them. Curves
 * for fields aren't put in the table and stay as they are.
 */
#include "engine/model/AnimationClip.h"

#include "engine/base/Errors.h"
#include "engine/math/Math.h"
#include "engine/model/ModelPose.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/script/CallableNames.h"

#include <algorithm>
#include <cmath>

namespace {

// The widest gap between two times of the table, in seconds, unless the clip is so long that
// FindTimes has to widen it.
constexpr float LongestStep = 1.0f / 30;
constexpr std::size_t MostValues = 4'000'000;
// Also keeps a node's place within the 16 bits that AddTracks stores it in.
constexpr std::size_t MostNodes = 10'000;

// Two keys at one time, or an infinite tangent between them, make the curve jump instead of run.
bool IsStep(const CurveKey& from, const CurveKey& to) {
    return from.Time == to.Time || std::isinf(from.OutTangent) || std::isinf(to.InTangent);
}

}  // namespace

// A curve without keys, which AddTracks takes to mean that the axis isn't moved.
const Curve NodeMotion::None{std::vector<CurveKey>()};

AnimationClip::AnimationClip(std::vector<NodeMotion> nodes, WrapMode wrap) : m_StoredNodes(std::move(nodes)), m_Wrap(wrap) { Prepare(); }

// With a length of 2, Loop maps 5 to 1 and -0.5 to 1.5. PingPong has a round of 4 and maps 3 to 2
// - |3 - 2| = 1, on the way back. Other modes hold the first or last moment. A length of 0 or NaN
// gives 0.
float AnimationClip::MomentAt(double time, float length, WrapMode wrap) {
    if (!(length > 0))
        return 0;
    if (wrap != WrapMode::Loop && wrap != WrapMode::PingPong)
        return static_cast<float>(std::clamp<double>(time, 0, length));
    const double round = wrap == WrapMode::Loop ? length : 2.0 * length;
    const auto rest = static_cast<float>(time - std::floor(time / round) * round);
    // Rounding to float can lift a rest just below the length up to the length itself, which would
    // show the end instead of the start.
    return wrap == WrapMode::Loop ? (rest < length ? rest : 0) : length - std::fabs(rest - length);
}

void AnimationClip::Sample(SceneObject& model, float time) {
    ModelPose pose;
    ModelPose::Part part;
    part.Clip = this;
    // Once holds the ends, whatever the clip's own wrap mode: a time past the end shows the last
    // moment.
    part.Moment = MomentAt(time, m_Length, WrapMode::Once);
    pose.Bind(model, part);
    std::vector<FieldChange> changes;
    ModelPose::Part* const parts[] = {&part};
    pose.Show(parts, changes);
    for (const FieldChange& change : changes)
        change.Make();
}

// The curves are pointers into the motion, which therefore has to stay unchanged until the table
// is filled.
void AnimationClip::AddTracks(const NodeMotion& motion, std::vector<const Curve*>& curves) {
    const auto place = static_cast<std::uint16_t>(m_Nodes.size());
    m_Nodes.push_back(motion.Node);
    const Curve* const all[] = {&motion.PositionX, &motion.PositionY, &motion.PositionZ, &motion.RotationX, &motion.RotationY,
                                &motion.RotationZ, &motion.ScaleX,    &motion.ScaleY,    &motion.ScaleZ};
    for (int channel = 0; channel < 3; ++channel) {
        std::uint8_t axes = 0;
        // One bit for each axis that has keys: X is 1, Y is 2 and Z is 4, so keys for X and Z
        // alone give 5.
        for (int axis = 0; axis < 3; ++axis)
            axes |= static_cast<std::uint8_t>(all[channel * 3 + axis]->Keys().empty() ? 0 : 1 << axis);
        if (!axes)
            continue;
        m_Tracks.push_back({place, static_cast<Channel>(channel), axes});
        // Adds empty curves as well, so that the curves of track n always begin at n * 3.
        curves.insert(curves.end(), all + channel * 3, all + channel * 3 + 3);
    }
}

// Chooses the times of the table: every key, the moment before each jump, and enough between them.
void AnimationClip::FindTimes(const std::vector<const Curve*>& curves) {
    std::vector<float> marks{0, m_Length};
    for (const Curve* curve : curves)
        for (std::size_t i = 0; i < curve->Keys().size(); ++i) {
            const CurveKey& key = curve->Keys()[i];
            marks.push_back(key.Time);
            // The last float before the jump. With a row there and one at the key, the blend
            // across the jump takes no visible time.
            if (i > 0 && IsStep(curve->Keys()[i - 1], key))
                marks.push_back(std::nextafter(key.Time, -1.0f));
        }
    // Drops keys outside the clip, and NaN.
    std::erase_if(marks, [this](float time) { return !(time >= 0 && time <= m_Length); });
    std::sort(marks.begin(), marks.end());
    marks.erase(std::unique(marks.begin(), marks.end()), marks.end());

    // Clips of absurd length or with absurdly many keys get fewer times instead of a table that fills the memory.
    const std::size_t mostSteps = std::max<std::size_t>(MostValues / std::max<std::size_t>(m_Tracks.size(), 1), 1);
    // Even steps alone are used then, and the keys' own times are given up.
    if (marks.size() > mostSteps)
        marks = {0, m_Length};
    const float step = std::max(LongestStep, m_Length / static_cast<float>(mostSteps));
    for (std::size_t i = 0; i + 1 < marks.size(); ++i) {
        const float gap = marks[i + 1] - marks[i];
        // A gap of 0.05 is 1.5 steps and gets 2 pieces. The small deduction keeps a gap of 3
        // steps, which may come out a trifle above 3, from getting 4. Tiny gaps still get one
        // piece.
        const int pieces = std::max(1, Math::CeilToInt(gap / step - 0.001f));
        for (int piece = 0; piece < pieces; ++piece)
            m_Times.push_back(marks[i] + gap * static_cast<float>(piece) / static_cast<float>(pieces));
    }
    // The loop adds only the start of each piece, so the end is missing until here. This also
    // gives a clip of length 0 its single row, which Find relies on.
    m_Times.push_back(m_Length);
}

// Appends to the tables without emptying them, so it has to find them empty. The tracks come
// before the times, because FindTimes reads their number.
void AnimationClip::Prepare() {
    float lastKey = 0;
    const auto measure = [&lastKey](const Curve& curve) {
        if (!curve.Keys().empty())
            lastKey = std::max(lastKey, curve.Keys().back().Time);
    };
    std::vector<const Curve*> curves;  // three for each track
    if (const std::size_t moved = std::max(m_StoredNodes.size(), m_Fields.size()); moved > MostNodes)
        throw RangeError("A clip can't move " + std::to_string(moved) + " nodes or fields.");
    for (const NodeMotion& motion : m_StoredNodes)
        AddTracks(motion, curves);
    for (const Curve* curve : curves)
        measure(*curve);
    for (const FieldMotion& motion : m_Fields)
        measure(motion.Values);
    // A length that is 0, negative, infinite or NaN is replaced by the time of the last key, or 0
    // without keys.
    if (!(m_Length > 0 && std::isfinite(m_Length)))
        m_Length = lastKey;

    FindTimes(curves);
    m_Values.reserve(m_Times.size() * m_Tracks.size());
    for (const float time : m_Times)
        for (std::size_t track = 0; track < m_Tracks.size(); ++track) {
            const Vector3 value{
                curves[track * 3]->Evaluate(time), curves[track * 3 + 1]->Evaluate(time), curves[track * 3 + 2]->Evaluate(time)};
            if (m_Tracks[track].What != Channel::Rotation) {
                m_Values.push_back(Value{value.x, value.y, value.z, 0});
                continue;
            }
            const Quaternion turn = Quaternion::Euler(value).Normalized();
            Value rotation{turn.x, turn.y, turn.z, turn.w};
            // A quaternion and its negative are the same rotation. This takes the one that is closer to the value
            // before, so that interpolation goes the shorter way.
            if (m_Values.size() >= m_Tracks.size()) {
                const Value before = m_Values[m_Values.size() - m_Tracks.size()];
                const Value product = before * rotation;
                if (product[0] + product[1] + product[2] + product[3] < 0)
                    rotation = -rotation;
            }
            m_Values.push_back(rotation);
        }
    // Calls at the same time keep the order in which they are listed.
    std::stable_sort(m_Calls.begin(), m_Calls.end(), [](const ClipCall& a, const ClipCall& b) { return a.Time < b.Time; });
    // The pointers in curves lead into these nodes, so they can only go once the table is filled.
    m_StoredNodes = {};
}

// With rows at 0, 0.5 and 1, a time of 0.6 gives rows 1 and 2 and a blend of 0.2. From the last
// time on, both pointers are to the last row and the blend is 0; before the first, the clamp holds
// row 0.
AnimationClip::Moment AnimationClip::Find(float time) const {
    const auto next = std::upper_bound(m_Times.begin(), m_Times.end(), time);
    const std::size_t last = m_Times.size() - 1;
    const std::size_t from = next == m_Times.begin() ? 0 : static_cast<std::size_t>(next - m_Times.begin()) - 1;
    const std::size_t to = std::min(from + 1, last);
    const float gap = m_Times[to] - m_Times[from];
    return {m_Values.data() + from * m_Tracks.size(), m_Values.data() + to * m_Tracks.size(),
            gap > 0 ? Math::Clamp01((time - m_Times[from]) / gap) : 0};
}

namespace {

const Class<WrapMode> s_WrapMode("WrapMode");

}  // namespace

const Class<NodeMotion> NodeMotion::s_Class("NodeMotion", [](Builder<NodeMotion>& c) {
    c.Saved("Node", &NodeMotion::Node);
    c.Saved("PositionX", &NodeMotion::PositionX);
    c.Saved("PositionY", &NodeMotion::PositionY);
    c.Saved("PositionZ", &NodeMotion::PositionZ);
    c.Saved("RotationX", &NodeMotion::RotationX);
    c.Saved("RotationY", &NodeMotion::RotationY);
    c.Saved("RotationZ", &NodeMotion::RotationZ);
    c.Saved("ScaleX", &NodeMotion::ScaleX);
    c.Saved("ScaleY", &NodeMotion::ScaleY);
    c.Saved("ScaleZ", &NodeMotion::ScaleZ);
});

const Class<FieldMotion> FieldMotion::s_Class("FieldMotion", [](Builder<FieldMotion>& c) {
    c.Saved("Node", &FieldMotion::Node);  // by name, at any depth, or a path "Arm/Hand"; none: the playing object itself
    c.Saved("Component", &FieldMotion::Component);
    c.Saved("Field", &FieldMotion::Field);
    c.Saved("Values", &FieldMotion::Values);
});

const Class<ClipCall> ClipCall::s_Class("ClipCall", [](Builder<ClipCall>& c) {
    c.Saved("Time", &ClipCall::Time);
    c.OneOf("Method", &ClipCall::Method, &CallableNames);  // a function that scripts can call, too, with one argument at most
    c.Saved("Text", &ClipCall::Text);
});

// Prepare lays out the table for m_Length, so a different length would need the table built anew.
// The wrap mode isn't part of the table and can change at any time.
const Class<AnimationClip> AnimationClip::s_Class("AnimationClip", [](Builder<AnimationClip>& c) {
    c.Base<Asset>();
    c.Field("Length", &AnimationClip::m_Length, nullptr);  // seconds; without it, up to the last key
    c.Field("Wrap", &AnimationClip::m_Wrap, &AnimationClip::SetWrap);
    c.Saved("Nodes", &AnimationClip::m_StoredNodes);
    c.Saved("Fields", &AnimationClip::m_Fields);
    c.Saved("Calls", &AnimationClip::m_Calls);
    c.AfterRead<&AnimationClip::Prepare>();
    c.Function("Sample", &AnimationClip::Sample);
});
