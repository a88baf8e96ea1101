#pragma once

#include "engine/math/Curve.h"
#include "engine/object/Asset.h"

#include <cstdint>
#include <string>
#include <vector>

class SceneObject;
template <class T> class Class;

// How one node of a model moves relative to its parent, by curves over time. Axes without a curve keep their values;
// but where a rotation has any curve, its other axes are 0.
struct NodeMotion {
    std::string Node;  // by name, at any depth, or a path "Arm/Hand"; none: the model itself
    Curve PositionX = None, PositionY = None, PositionZ = None;
    Curve RotationX = None, RotationY = None, RotationZ = None;  // degrees
    Curve ScaleX = None, ScaleY = None, ScaleZ = None;

    static const Curve None;
    static const Class<NodeMotion> s_Class;
};

// How a number in a component changes: {Node = "Lamp", Component = "Light", Field = "Intensity", Values = {...}}
struct FieldMotion {
    std::string Node, Component, Field;
    Curve Values;  // over the clip's time, in seconds

    static const Class<FieldMotion> s_Class;
};

// At this time of the clip, calls a method on all components of the playing object that have it, with the text if there is one.
struct ClipCall {
    float Time = 0;  // in seconds of the clip
    std::string Method, Text;

    static const Class<ClipCall> s_Class;
};

// A piece of movement that any model with nodes of the same names can play.
class AnimationClip : public Asset {
public:
    AnimationClip() = default;
    explicit AnimationClip(std::vector<NodeMotion> nodes, WrapMode wrap = WrapMode::Once);

    float Length() const { return m_Length; }   // seconds
    WrapMode Wrap() const { return m_Wrap; }    // what happens after its end, unless an AnimationState has its own Wrap
    void SetWrap(WrapMode wrap) { m_Wrap = wrap; }

    // Poses a model as the clip has it at that time.
    void Sample(SceneObject& model, float time);

    // Returns the moment of a clip of this length that is shown when it has been played for this time, all in seconds.
    static float MomentAt(double time, float length, WrapMode wrap);

private:
    friend class ModelPose;
    friend class ClipPlayer;

    static const Class<AnimationClip> s_Class;

    // Curves are slow to evaluate. So those of nodes are sampled into a table: all tracks at the same few times, which lie
    // close enough for linear interpolation.
    using Value = float __attribute__((vector_size(16)));
    enum class Channel : std::uint8_t { Position, Rotation, Scale };
    struct Track {
        std::uint16_t Node;  // in m_Nodes
        Channel What;
        std::uint8_t Axes;   // a bit for each axis that has a curve
    };
    struct Moment {
        const Value* From;
        const Value* To;
        float Part;  // of the way from one to the other, 0 to 1
    };

    void Prepare();
    void AddTracks(const NodeMotion& motion, std::vector<const Curve*>& curves);
    void FindTimes(const std::vector<const Curve*>& curves);
    Moment Find(float time) const;

    std::vector<NodeMotion> m_StoredNodes;
    std::vector<FieldMotion> m_Fields;
    std::vector<ClipCall> m_Calls;
    float m_Length = 0;
    WrapMode m_Wrap = WrapMode::Once;

    std::vector<std::string> m_Nodes;
    std::vector<Track> m_Tracks;
    std::vector<float> m_Times;
    std::vector<Value> m_Values;  // of all tracks at the first time, at the second, ...
};
