#pragma once

#include "engine/math/Color.h"
#include "engine/object/Behaviour.h"

class Collider;
template <class T> class Class;

enum class eNodeRangeType : int { Circle = 0, Box = 1 };

// Makes an area of its object, which the player's character notices when he comes and goes. There is none until a script asks for
// it. Its sizes are the world's, unless the object is scaled unevenly.
class NodeRange final : public Behaviour {
public:
    void SetRangeType(eNodeRangeType type);
    // How far a circle reaches across, or a box along its object's forward axis, then how wide and how high the box is. With a
    // length of 0 or less there is no area.
    void SetRangeLength(float length, float lengthY, float lengthZ);
    float GetRangeLength() const { return m_RangeLength; }
    void SetForwardAngle(float angle) { m_fForwardAngle = angle; }
    // Destroys the collider and makes it anew, out of another collider of the object if there is one.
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
