#pragma once

#include "engine/draw/Camera.h"
#include "engine/object/Behaviour.h"

#include <memory>
#include <string>
#include <utility>
#include <vector>

class CameraModule;

// A second camera at the place of the main camera, which draws only some layers, after the main camera has drawn the others. Solid things
// in front of these layers still hide them, unless the second camera is set to clear the depth.
class SubCamera : public Behaviour {
public:
    // Makes a SubCamera on the active object with this path, or on a new object of that name. Without layers, it gets those of
    // characters and what belongs to them. It isn't shown yet.
    static SubCamera* CreateSubCamera(const std::string& path, std::vector<std::string> layers = {});

    // Draws its layers over the main camera's picture; the main camera no longer draws them. When this is hidden, the main camera draws
    // all of them again, also those that it didn't draw before.
    void ShowSubCamera(bool show);
    void SetLayers(std::vector<std::string> layers) { m_Layers = std::move(layers); }  // from the next ShowSubCamera on
    void SetSubCameraClearFlags(ClearMode clearing);

    // Move the main camera at once. It only stays there if LastMainCamera was called before, as CreateSubCamera does.
    void SetMainCameraPos(const Vector3& position);
    void SetMainCameraRot(const Vector3& degrees);

    // Takes over the field of view of the camera that this covers.
    void OnLateFrame() override;

    // The main camera on which this stands; once that is destroyed, the present main camera. May be null.
    Camera* LastMainCamera();
    Camera* Sub_Camera() const { return m_SubCamera.Get(); }

private:
    static const Class<SubCamera> s_Class;

    void InitSubCamera(std::vector<std::string> layers);

    std::shared_ptr<CameraModule> m_CameraModule;
    Ref<Camera> m_LastMainCamera, m_SubCamera;
    Ref<Camera> m_CoveredCamera;  // the main camera that draws without m_Layers now; null while this is hidden
    std::vector<std::string> m_Layers{"Character", "EffectSkill", "Bubble3DUI", "ShadowCaster"};
};
