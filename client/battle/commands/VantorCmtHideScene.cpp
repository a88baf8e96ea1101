/*
 * Fades a black plane in, then switches off the root objects of the active scene, and later undoes
 * both. Play, Stop and OnPause go through SetHidden, which also keeps s_AtOnce, the list that all
 * these commands share; OnFrame carries the fade on through Darken. A command that ends while
 * others still hide the scene leaves its switched-off roots to the last one in the list, which
 * then has to bring them back.
 */
#include "client/battle/commands/VantorCmtHideScene.h"

#include "client/camera/CameraModule.h"
#include "engine/draw/Camera.h"
#include "engine/frame/Clock.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/Scenes.h"

#include <algorithm>
#include <utility>

void VantorCmtHideScene::Init(VantorCmtTimeLineCtrl& ctrl) {
    VantorCmtBase::Init(ctrl);
    m_kCameraModule = CameraModule::Instance();
    ElapsedTime = 0;
    const Camera* const camera = m_kCameraModule ? m_kCameraModule->GetCamera() : nullptr;
    const SceneObject* const plane = camera ? camera->GetSceneObject().FindChild("BlackCamera/Screen_Black/Plane001") : nullptr;
    // Only the fade needs the plane: while m_kBlackPlane is null, SetBlackAlpha does nothing, but
    // the roots still go off after FadeTime.
    if (!plane) {
        Log::Error("VantorCmtHideScene can't find Plane001.");
        return;
    }
    m_kBlackPlane = &plane->Need<Renderer>();
    m_kPropertyBlock = m_kBlackPlane->Overrides();
}

void VantorCmtHideScene::Play() {
    VantorCmtBase::Play();
    SetHidden(true);
}

void VantorCmtHideScene::Stop(bool immediately) {
    VantorCmtBase::Stop(immediately);
    SetHidden(false);
}

void VantorCmtHideScene::OnPause(bool pause) {
    if (pause == IsPause())
        return;
    VantorCmtBase::OnPause(pause);
    SetHidden(!pause);
}

void VantorCmtHideScene::SetHidden(bool hidden) {
    // Removing itself first keeps a command from being listed twice, and drops destroyed ones on
    // the way.
    std::erase_if(s_AtOnce, [this](const Ref<VantorCmtHideScene>& other) { return !other || other == this; });
    if (hidden)
        s_AtOnce.emplace_back(this);
    if (m_kCameraModule)  // null without a game manager
        m_kCameraModule->ShowBlackCamera(!s_AtOnce.empty());
    if (hidden)
        return Darken();
    const bool wasHidden = std::exchange(m_bSceneHidden, false);
    const auto roots = std::exchange(m_kHiddenRoots, {});
    // If A has switched the scene off and B is 0.2 seconds into a fade of 1, the end of A gives B
    // the roots and sets its ElapsedTime to 1. B's next Darken then switches off whatever is still
    // active.
    if (!s_AtOnce.empty()) {
        VantorCmtHideScene& other = *s_AtOnce.back();
        other.m_kHiddenRoots.insert(other.m_kHiddenRoots.end(), roots.begin(), roots.end());
        if (wasHidden)
            other.ElapsedTime = std::max(other.ElapsedTime, other.FadeTime);  // skips the other command's fade: the scene is black already
        return;
    }
    for (const Ref<SceneObject>& root : roots)
        if (root)
            root->SetActive(true);
    SetBlackAlpha(0);
}

// SetHidden calls this, too: after the command's beginning, the first OnFrame may only come in the next frame.
void VantorCmtHideScene::Darken() {
    // The flag lets SwitchSceneOff run once for each hiding. A pause resets it but not
    // ElapsedTime, so a finished fade isn't repeated afterwards.
    if (ElapsedTime < FadeTime)
        SetBlackAlpha(Darkness());
    else if (!std::exchange(m_bSceneHidden, true))
        SwitchSceneOff();
}

float VantorCmtHideScene::Darkness() {
    float most = 0;
    for (const Ref<VantorCmtHideScene>& one : s_AtOnce)
        if (one)
            most = std::max(most, one->ElapsedTime < one->FadeTime ? one->ElapsedTime / one->FadeTime : 1);
    return most;
}

void VantorCmtHideScene::SetBlackAlpha(float alpha) {
    if (!m_kBlackPlane)
        return;
    Color tint = m_kPropertyBlock.GetColor("_TintColor");
    tint.a = alpha;
    m_kPropertyBlock.SetColor("_TintColor", tint);
    m_kBlackPlane->SetOverrides(m_kPropertyBlock);
}

void VantorCmtHideScene::OnFrame() {
    if (!IsPlaying() || IsPause())
        return;
    Darken();
    ElapsedTime += Clock::DeltaTime();
}

void VantorCmtHideScene::SwitchSceneOff() {
    const Scene* const scene = Scenes::Active();
    if (!scene)
        return;
    // Takes only active roots, so that those which were inactive before aren't shown later, and
    // spares the root of this command itself.
    for (SceneObject* const root : scene->Roots())
        if (root->IsActive() && root->HideFlags != HelperFlags && root != GetSceneObject().Root())
            m_kHiddenRoots.emplace_back(root);
    // Loops over a copy, because SetHidden(false), called from such a script, empties
    // m_kHiddenRoots.
    for (const Ref<SceneObject>& root : std::vector(m_kHiddenRoots))
        if (m_bSceneHidden && root)  // scripts on one of them may have ended the battle
            root->SetActive(false);
}

const Class<VantorCmtHideScene> VantorCmtHideScene::s_Class("VantorCmtHideScene", [](Builder<VantorCmtHideScene>& c) {
    c.Base<VantorCmtBase>();
    c.Saved("FadeTime", &VantorCmtHideScene::FadeTime);
});
