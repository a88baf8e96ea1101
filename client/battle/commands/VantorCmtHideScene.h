#pragma once

#include "client/battle/commands/VantorCmtBase.h"
#include "engine/draw/PropertyBlock.h"
#include "engine/draw/Renderer.h"

class CameraModule;

// Turns the scene black, except for what is in the layers "Character", "ShadowCaster", "EffectSkill" and "Bubble3DUI". While it is black,
// the root objects of the active scene are inactive: so a battle's light and camera have to be in another scene.
//
// The main camera needs a black square right in front of it: "BlackCamera/Screen_Black/Plane001" below it, with a "_TintColor". Scripts
// call LuaHelper.GetGameManager():GetGameModule('CameraModule'):CreateBlackCamera() before.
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

    // The commands that hide the scene now. It is as dark as the darkest of them wants it, and comes back with the end of the last.
    static inline std::vector<Ref<VantorCmtHideScene>> s_AtOnce;

    float FadeTime = 0;  // seconds until the scene is black

    std::shared_ptr<CameraModule> m_kCameraModule;
    float ElapsedTime = 0;  // seconds played since the timeline began; raised to FadeTime if another command has left the scene dark
    Ref<Renderer> m_kBlackPlane;
    PropertyBlock m_kPropertyBlock;
    std::vector<Ref<SceneObject>> m_kHiddenRoots;
    bool m_bSceneHidden = false;
};
