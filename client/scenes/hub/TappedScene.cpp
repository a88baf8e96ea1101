/*
 * Turns touches into taps on objects and drags across the screen. While the component is enabled,
 * its recognizers are registered with Fingrid; the one for drags exists only in scenes with a
 * joystick. A tap passes the checks in OnTap, is matched against bubble titles and then against
 * objects along a ray, and ends in the subclass's OnTapped. A drag is measured from its first
 * touch and reported through m_PanLeftFunc. TappedNameScene reduces the hits to one object's name
 * for scripts.
 */
#include "client/scenes/hub/TappedScene.h"

#include "client/actors/BubbleInfo.h"
#include "client/camera/CameraModule.h"
#include "client/framework/values/RayHitComparer.h"
#include "client/scenes/hub/PlayerMoveController.h"
#include "client/scripting/timers/DelayLuaFun.h"
#include "client/ui/gestures/FGTapRecognizer.h"
#include "client/ui/gestures/FGTouchPadRecognizer.h"
#include "client/ui/gestures/Fingrid.h"
#include "engine/device/Screen.h"
#include "engine/draw/Camera.h"
#include "engine/object/Class.h"

#include <algorithm>
#include <utility>

void TappedScene::OnEnabled() {
    // Stands for both recognizers, as they are created and dropped together.
    if (m_TapRecognizer)
        return;
    m_TapRecognizer = std::make_shared<FGTapRecognizer>(m_TapMaxDuration, m_TapMaxMove);
    m_TapRecognizer->gestureRecognizedEvent.Add(this, &TappedScene::OnTap);
    Fingrid::addGestureRecognizer(m_TapRecognizer);
    if (!m_HasJoystick)
        return;
    m_TouchPadRecognizer = std::make_shared<FGTouchPadRecognizer>(FGRect::Anywhere());
    m_TouchPadRecognizer->gestureRecognizedEvent.Add(this, &TappedScene::OnTouchPad);
    m_TouchPadRecognizer->gestureCompleteEvent.Add(this, &TappedScene::OnTouchPadEnd);
    Fingrid::addGestureRecognizer(m_TouchPadRecognizer);
}

void TappedScene::OnDisabled() {
    if (const auto recognizer = std::exchange(m_TapRecognizer, nullptr))
        Fingrid::removeGestureRecognizer(recognizer);
    if (const auto recognizer = std::exchange(m_TouchPadRecognizer, nullptr))
        Fingrid::removeGestureRecognizer(recognizer);
    OnTouchPadEnd(nullptr);  // the removed recognizer no longer reports the end of a drag
}

void TappedScene::AddExcludeOnVGUIModuleList(const std::string& moduleName) {
    if (m_TapRecognizer)
        m_TapRecognizer->AddExcludeUIModuleList(moduleName);
}

void TappedScene::SetJoyStickUIPenetrateArea(float width, float height) {
    m_fJoyStickAreaWidthRate = width;
    m_fJoyStickAreaHeightRate = height;
}

bool TappedScene::IsForScene(const FGTapRecognizer& tap) const {
    if (IsDrag(tap))
        return false;
    const Vector2 place = tap.touchLocation();
    // On a display of 1000 by 500 pixels with the default rates, the area ends at x = 400 and y =
    // 400: a tap at (300, 350) on an excluded screen goes through, one at (450, 350) doesn't.
    return !tap.isOnVGUI ||
           (m_HasJoystick && !tap.isOnVGUI_Obj && place.x < m_fJoyStickAreaWidthRate * static_cast<float>(Screen::Width()) &&
            place.y < m_fJoyStickAreaHeightRate * static_cast<float>(Screen::Height()));
}

bool TappedScene::IsDrag(const FGAbstractGestureRecognizer& gesture) const { return gesture.farthestMove() > m_fPanCheckMoveValue; }

void TappedScene::OnTouchPad(FGTouchPadRecognizer* pad) {
    if (DelayLuaFun::IsInCountDown() || !CanClick)
        return;
    if (!m_TouchPadStartPos)
        m_TouchPadStartPos = pad->touchLocation();
    // Compares with the start and not with the last place, so a slow drag counts too. The calls
    // pause while the finger is back near its start.
    if ((pad->touchLocation() - *m_TouchPadStartPos).Length() > m_fPanCheckMoveValue)
        m_PanLeftFunc(*m_TouchPadStartPos);
}

void TappedScene::OnTap(FGTapRecognizer* tap) {
    if (DelayLuaFun::IsInCountDown())
        return;
    // Called before the scene decides whether the tap is its own, so also for taps that it then
    // ignores.
    DelayLuaFun::SetNow();
    const Camera* const camera = CanClick && IsForScene(*tap) ? GetTapCamera() : nullptr;
    if (!camera)
        return;
    constexpr float Farthest = 1000;
    constexpr std::uint32_t AllLayers = ~0u;
    // A title under the finger wins over whatever objects lie along the ray, which isn't even cast
    // then.
    if (const auto titled = BubbleInfo::TitledPlaceAt(tap->touchLocation(), *camera))
        return OnTapped({*titled});
    std::vector<RayHit> hits = Physics::RaycastAll(camera->ScreenPointToRay(tap->touchLocation()), Farthest, AllLayers);
    // OnTapped is promised the nearest hit first. The stable sort keeps hits that compare equal in
    // the order of the ray cast.
    std::ranges::stable_sort(hits, RayHitComparer::Comparer);
    if (!hits.empty())
        OnTapped(hits);
}

Camera* TappedScene::GetTapCamera() {
    if (!m_SceneCamera) {
        const auto hub = CameraModule::Instance();
        m_SceneCamera = hub ? hub->GetCamera() : Camera::Main();
    }
    return m_SceneCamera.Get();
}

void TappedScene::RemovePlayer(PlayerMoveController& player, bool delayed) {
    const std::string name = player.Name();
    player.Release(delayed);
    // The object's name is already the full key, such as "7_doll", so no ending is appended.
    RemoveDoll(name, false, true);
}

const Class<TappedScene> TappedScene::s_Class("TappedScene", [](Builder<TappedScene>& c) {
    c.Base<SceneDollBase>();
    c.Function("AddExcludeOnVGUIModuleList", &TappedScene::AddExcludeOnVGUIModuleList);
});

// --- Names ---

void TappedNameScene::OnClickObjFunc(const std::vector<RayHit>& hits) {
    // Set before the call below, so that a script reading ClickObjParam in its callback finds the
    // new name.
    if (!hits.empty())
        ClickObjParam = Told(hits).Object->Name();
    GetClickObjFun(ClickObjParam);
}

const Class<TappedNameScene> TappedNameScene::s_Class("TappedNameScene", [](Builder<TappedNameScene>& c) {
    c.Base<TappedScene>();
    c.Variable("GetClickObjFun", &TappedNameScene::GetClickObjFun);  // called when objects are tapped, with the name of one of them
    c.Variable("ClickObjParam", &TappedNameScene::ClickObjParam);
    c.Function("OnClickObjFunc", &TappedNameScene::OnClickObjFunc);
});
