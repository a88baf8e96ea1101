#pragma once

#include "client/battle/commands/VantorCmtBase.h"
#include "engine/draw/PropertyBlock.h"
#include "engine/draw/Renderer.h"

class CameraModule;

// The scene turns black, and only characters and their effects are still seen. Everything at the top of the active scene is off
// meanwhile: a battle's light and camera stand in another one.
//
// The main camera brings along what turns black: "BlackCamera/Screen_Black/Plane001", a square right before it with a
// "_TintColor". Scripts call CreateBlackCamera of the CameraModule before.
class VantorCmtHideScene final : public VantorCmtBase {
public:
    void Init(VantorCmtTimeLineCtrl& ctrl) override;
    void Stop(bool immediately) override;
    void Play() override;
    void OnPause(bool pause) override;

    void OnFrame() override;

private:
    static const Class<VantorCmtHideScene> s_Class;

    void SetHidden(bool hidden);
    void Darken();
    static float Darkness();  // from 0 to 1
    void SwitchSceneOff();
    void SetBlackAlpha(float alpha);

    // Of skills that play at once. The scene is as dark as the darkest wants it, and comes back with the end of the last.
    static inline std::vector<Ref<VantorCmtHideScene>> s_AtOnce;

    float FadeTime = 0;  // seconds until it is black

    std::shared_ptr<CameraModule> m_kCameraModule;
    float ElapsedTime = 0;  // since the timeline began, while this plays
    Ref<Renderer> m_kBlackPlane;
    PropertyBlock m_kPropertyBlock;
    std::vector<Ref<SceneObject>> m_kHiddenRoots;
    bool m_bSceneHidden = false;
};
