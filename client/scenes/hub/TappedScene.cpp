#include "client/scenes/hub/TappedScene.h"

#include "client/camera/CameraModule.h"
#include "client/framework/GameManager.h"
#include "client/framework/values/RayHitComparer.h"
#include "client/scenes/hub/PlayerMoveController.h"
#include "client/scripting/timers/DelayLuaFun.h"
#include "client/ui/gestures/FGTapRecognizer.h"
#include "client/ui/gestures/Fingrid.h"
#include "engine/draw/Camera.h"

#include <algorithm>
#include <utility>

void TappedScene::OnEnabled() {
    if (m_TapRecognizer)
        return;
    m_TapRecognizer = std::make_shared<FGTapRecognizer>(m_TapMaxDuration, m_TapMaxMove);
    m_TapRecognizer->gestureRecognizedEvent.Add(this, &TappedScene::OnTap);
    Fingrid::addGestureRecognizer(m_TapRecognizer);
}

void TappedScene::OnDisabled() {
    if (const auto recognizer = std::exchange(m_TapRecognizer, nullptr))
        Fingrid::removeGestureRecognizer(recognizer);
}

void TappedScene::AddExcludeOnVGUIModuleList(const std::string& moduleName) {
    if (m_TapRecognizer)
        m_TapRecognizer->AddExcludeUIModuleList(moduleName);
}

bool TappedScene::IsForScene(const FGTapRecognizer& tap) const { return !tap.isOnVGUI; }

void TappedScene::OnTap(FGTapRecognizer* tap) {
    if (DelayLuaFun::IsInCountDown())
        return;
    DelayLuaFun::SetNow();
    const Camera* const camera = IsForScene(*tap) ? GetTapCamera() : nullptr;
    if (!camera)
        return;
    constexpr float Farthest = 1000;
    constexpr std::uint32_t AllLayers = ~0u;
    std::vector<RayHit> hits = Physics::RaycastAll(camera->ScreenPointToRay(tap->touchLocation()), Farthest, AllLayers);
    std::ranges::stable_sort(hits, RayHitComparer::Comparer);
    if (!hits.empty())
        OnClickObjFunc(hits);
}

Camera* TappedScene::GetTapCamera() {
    if (!m_SceneCamera)
        m_SceneCamera = GameManager::Instance()->GetGameModule<CameraModule>("CameraModule")->GetCamera();
    if (!m_SceneCamera)
        m_SceneCamera = Camera::Main();
    return m_SceneCamera.Get();
}

void TappedScene::OnClickObjFunc(const std::vector<RayHit>& hits) {
    if (!hits.empty())
        ClickObjParam = Told(hits).Object->Name();
    GetClickObjFun(ClickObjParam);
}

void TappedScene::RemovePlayer(PlayerMoveController& player, bool delayed) {
    player.Release(delayed);
    RemoveDoll(player.Name(), false, true);
}

const Class<TappedScene> TappedScene::s_Class("TappedScene", [](Builder<TappedScene>& c) {
    c.Base<SceneDollBase>();
    c.Variable("GetClickObjFun", &TappedScene::GetClickObjFun);
    c.Variable("ClickObjParam", &TappedScene::ClickObjParam);
    c.Function("OnClickObjFunc", &TappedScene::OnClickObjFunc);
    c.Function("AddExcludeOnVGUIModuleList", &TappedScene::AddExcludeOnVGUIModuleList);
});
