/*
 * Stores where a camera and its parent are, each relative to its own parent, and writes that back
 * on demand. Reset does nothing before a Save, and can be repeated, since it keeps what was
 * stored.
 */
#include "client/camera/ResetCameraTransform.h"

#include "engine/draw/Camera.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

ResetCameraTransform::Placement::Placement(Transform& transform)
    : Of(&transform), Position(transform.LocalPosition()), Rotation(transform.LocalRotation()), Scale(transform.LocalScale()) {}

void ResetCameraTransform::Placement::Restore() const {
    Of->SetLocalPosition(Position);
    Of->SetLocalRotation(Rotation);
    Of->SetLocalScale(Scale);
}

void ResetCameraTransform::Save() {
    if (!GetSceneObject().GetComponent<Camera>())
        return;
    m_Own.emplace(GetTransform());
    // If the camera has no parent now, the one from an earlier Save mustn't remain.
    m_Parent.reset();
    if (Transform* const parent = GetTransform().Parent())
        m_Parent.emplace(*parent);
}

void ResetCameraTransform::Reset() {
    // Below, Of is tested before the comparison: a null Of would equal the missing parent of a
    // top-level camera, and Restore would go through null.
    if (!m_Own || !GetSceneObject().GetComponent<Camera>())
        return;
    m_Own->Restore();
    // If the camera has another parent by now, that isn't changed: the saved placement is the former parent's.
    if (m_Parent && m_Parent->Of && m_Parent->Of == GetTransform().Parent())
        m_Parent->Restore();
}

const Class<ResetCameraTransform> ResetCameraTransform::s_Class("ResetCameraTransform", [](Builder<ResetCameraTransform>& c) {
    c.Base<Behaviour>();
});
