#pragma once

#include "engine/draw/Camera.h"
#include "engine/object/Behaviour.h"

#include <memory>
#include <string>
#include <utility>
#include <vector>

class CameraModule;

// A second camera where the main camera is, for some layers. While it is shown, these are drawn over all that the main camera
// still draws.
class SubCamera : public Behaviour {
public:
    // On the active object of that path, or on a new one of that name. Without layers it has those of characters and what
    // belongs to them. Not shown yet.
    static SubCamera* CreateSubCamera(const std::string& path, std::vector<std::string> layers = {});

    // The camera that was the main one gets all these layers back when it is hidden, also those that it didn't draw before.
    void ShowSubCamera(bool show);
    void SetLayers(std::vector<std::string> layers) { m_Layers = std::move(layers); }  // from the next ShowSubCamera on
    void SetSubCameraClearFlags(ClearMode clearing);

    // Move the main camera at once, and for good once LastMainCamera has been asked for.
    void SetMainCameraPos(const Vector3& position);
    void SetMainCameraRot(const Vector3& degrees);

    // Zooms with the camera that it covers.
    void OnLateFrame() override;

    // The main camera that it stands on, for as long as that exists. May be none.
    Camera* LastMainCamera();
    Camera* Sub_Camera() const { return m_SubCamera.Get(); }

private:
    static const Class<SubCamera> s_Class;

    void InitSubCamera(std::vector<std::string> layers);

    std::shared_ptr<CameraModule> m_CameraModule;
    Ref<Camera> m_LastMainCamera, m_SubCamera;
    Ref<Camera> m_CoveredCamera;  // that draws without these layers now
    std::vector<std::string> m_Layers{"Character", "EffectSkill", "Bubble3DUI", "ShadowCaster"};
};
