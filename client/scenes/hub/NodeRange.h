#pragma once

#include "engine/math/Color.h"
#include "engine/object/Behaviour.h"

class Collider;
template <class T> class Class;

enum class eNodeRangeType : int { Circle = 0, Box = 1 };

// Makes an area of its object: adds a trigger collider, which the player's character notices when it enters or leaves
// the area. There is no area until a script calls SetRangeLength or ReCreateCollider, or changes the type by SetRangeType.
// Sizes are in units of the world, unless the object is scaled unevenly.
class NodeRange final : public Behaviour {
public:
    void SetRangeType(eNodeRangeType type);
    // Sets the diameter of a circle, or the length of a box along the object's forward axis, its width and its height.
    // With a length of 0 or less, there is no area.
    void SetRangeLength(float length, float lengthY, float lengthZ);
    float GetRangeLength() const { return m_RangeLength; }
    void SetForwardAngle(float angle) { m_fForwardAngle = angle; }
    // Destroys the area's collider and makes a new one. If the object has another collider, that is used or replaced.
    void ReCreateCollider();
    void RemoveCollider();

private:
    static const Class<NodeRange> s_Class;

    void CreateCollider();
    template <class T> T& Volume();

    float m_RangeLength = 10, m_RangeLengthY = 10, m_RangeLengthZ = 10;
    eNodeRangeType m_RangeType = eNodeRangeType::Circle;
    Ref<Collider> m_Collider;
    Color m_Color{0, 1, 1, 1};
    float m_fForwardAngle = 0;
};
