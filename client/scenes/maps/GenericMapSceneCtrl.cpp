/*
 * Connects a map's camera to content and to scripts. Enabling and disabling this component begin
 * and end the camera's gestures, and its start hands over the corners of the map. The camera
 * object is live and shared with scripts, while m_StoredSettings only carries its settings when
 * content is read or written.
 */
#include "client/scenes/maps/GenericMapSceneCtrl.h"

#include "engine/base/Errors.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <utility>

void GenericMapSceneCtrl::OnStarted() {
    if (!m_PointLB || !m_PointRT)
        return;
    // Only x and z count. InitSceneBound sorts out the smaller and larger values, so the two
    // corners may come in either order.
    const Vector3 corner = m_PointLB->Position(), opposite = m_PointRT->Position();
    m_CameraCtrl->InitSceneBound({corner.x, corner.z, opposite.x, opposite.z});
}

void GenericMapSceneCtrl::SetRayActions(const Callback<void(SceneObject*)>& tap, const Callback<void(float, float)>& pan) {
    m_CameraCtrl->OnTapAction = tap;
    m_CameraCtrl->OnPanAction = pan;
}

void GenericMapSceneCtrl::SetCameraCtrl(std::shared_ptr<MapCameraCtrl> camera) {
    if (!camera)
        throw TypeError("A map's camera can't be nil.");
    m_CameraCtrl = std::move(camera);
}

const Class<GenericMapSceneCtrl> GenericMapSceneCtrl::s_Class("GenericMapSceneCtrl", [](Builder<GenericMapSceneCtrl>& c) {
    c.Base<Behaviour>();
    c.Function("SetRayActions", &GenericMapSceneCtrl::SetRayActions);
    // Content and scripts use the same name for different things: content stores the plain
    // settings, and scripts get the live camera.
    c.Saved("CameraCtrl", &GenericMapSceneCtrl::m_StoredSettings);
    c.Property("CameraCtrl", [](GenericMapSceneCtrl& self) { return self.m_CameraCtrl; }, &GenericMapSceneCtrl::SetCameraCtrl);
    c.Field("ModelRoot", &GenericMapSceneCtrl::ModelRoot);  // only kept for scripts
    c.Saved("_PointLB", &GenericMapSceneCtrl::m_PointLB);   // with _PointRT, two opposite corners of the map; read as the scene begins
    c.Saved("_PointRT", &GenericMapSceneCtrl::m_PointRT);
    c.AfterRead<&GenericMapSceneCtrl::TakeStoredSettings>();
    c.BeforeWrite<&GenericMapSceneCtrl::StoreSettings>();
});
