#include "client/scenes/hub/NodeRange.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/SphereCollider.h"

void NodeRange::SetRangeType(eNodeRangeType type) {
    if (type == m_RangeType)
        return;
    m_RangeType = type;
    CreateCollider();
}

void NodeRange::SetRangeLength(float length, float lengthY, float lengthZ) {
    m_RangeLength = length;
    m_RangeLengthY = lengthY;
    m_RangeLengthZ = lengthZ;
    if (length > 0)
        CreateCollider();
    else
        RemoveCollider();
}

void NodeRange::ReCreateCollider() {
    RemoveCollider();
    CreateCollider();
}

void NodeRange::RemoveCollider() {
    if (m_Collider)
        DestroyNow(m_Collider.Get());
}

void NodeRange::CreateCollider() {
    if (!m_Collider)
        m_Collider = GetSceneObject().GetComponent<Collider>();
    const float scale = GetTransform().WorldScale().x;
    if (m_RangeType == eNodeRangeType::Circle && m_RangeLength > 0)
        Volume<SphereCollider>().SetRadius(m_RangeLength / 2 / scale);
    else if (m_RangeLengthY > 0)
        Volume<BoxCollider>().SetSize(Vector3(m_RangeLengthY, m_RangeLengthZ, m_RangeLength) / scale);
    if (m_Collider)
        m_Collider->SetIsTrigger(true);
}

// Returns the collider if it is a T, else a new one in its place.
template <class T> T& NodeRange::Volume() {
    if (T* const fitting = dynamic_cast<T*>(m_Collider.Get()))
        return *fitting;
    RemoveCollider();
    T* const made = GetSceneObject().AddComponent<T>();
    m_Collider = made;
    return *made;
}

static const Class<eNodeRangeType> s_RangeTypes("eNodeRangeType");

const Class<NodeRange> NodeRange::s_Class("NodeRange", [](Builder<NodeRange>& c) {
    c.Base<Behaviour>();
    c.Saved("m_RangeLength", &NodeRange::m_RangeLength);    // a circle's diameter, or a box's length along its forward axis
    c.Saved("m_RangeLengthY", &NodeRange::m_RangeLengthY);  // how wide a box is
    c.Saved("m_RangeLengthZ", &NodeRange::m_RangeLengthZ);  // how high a box is
    c.Saved("m_RangeType", &NodeRange::m_RangeType);
    c.Field("m_Color", &NodeRange::m_Color);                  // only kept for scripts
    c.Field("m_fForwardAngle", &NodeRange::m_fForwardAngle);  // only kept for scripts
    c.Function("SetRangeType", &NodeRange::SetRangeType);
    c.Function("SetRangeLength", &NodeRange::SetRangeLength);
    c.Function("GetRangeLength", &NodeRange::GetRangeLength);
    c.Function("SetForwardAngle", &NodeRange::SetForwardAngle);  // sets m_fForwardAngle
    c.Function("ReCreateCollider", &NodeRange::ReCreateCollider);
    c.Function("RemoveCollider", &NodeRange::RemoveCollider);  // removes the area
});
