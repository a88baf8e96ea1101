// What fingers do in the town.
#include "client/scenes/hub/GameTownSceneControl.h"

#include "client/camera/paths/HeadLookCameraConfigObj.h"
#include "client/scripting/timers/DelayLuaFun.h"
#include "client/ui/gestures/FGPanRecognizer.h"
#include "client/ui/gestures/Fingrid.h"
#include "engine/base/Text.h"
#include "engine/device/Screen.h"
#include "engine/object/Class.h"
#include "engine/object/Layers.h"

#include <algorithm>

using enum SceneClickObjTypeEnum;

// The places are collected at each enabling, whereas the recognizer is created only if there is
// none yet, so that a drag isn't handled twice.
void GameTownSceneControl::OnEnabled() {
    CollectSceneObjs();
    TappedScene::OnEnabled();
    if (m_PanRecognizer)
        return;
    m_PanRecognizer = std::make_shared<FGPanRecognizer>();
    m_PanRecognizer->gestureRecognizedEvent.Add(this, &GameTownSceneControl::OnPan);
    // Needs the recognizer to exist, and sets its frame before Fingrid starts to feed it touches.
    KeepPanOffJoystick();
    Fingrid::addGestureRecognizer(m_PanRecognizer);
}

void GameTownSceneControl::OnDisabled() {
    TappedScene::OnDisabled();
    // Emptying the member lets the next OnEnabled create and register a new recognizer.
    if (const auto recognizer = std::exchange(m_PanRecognizer, nullptr))
        Fingrid::removeGestureRecognizer(recognizer);
}

void GameTownSceneControl::SetPanCheckMoveValue(float pixels, float minDistanceCm) {
    m_fPanCheckMoveValue = pixels;
    if (m_PanRecognizer)
        m_PanRecognizer->minDistanceToPanCm = minDistanceCm;
}

// --- Taps ---

std::pair<SceneClickObjTypeEnum, int> GameTownSceneControl::KindAndId(const SceneObject& target) const {
    // An object with a camera view is judged by that view first, even if it is also a doll. Its id
    // is the value of the place that it is named after, or -1 if the name belongs to no place.
    if (const auto* const view = target.GetComponent<HeadLookCameraConfigObj>()) {
        const HeadLookCameraType type = view->m_Config->m_HeadLookCameraType;
        const auto [isPlace, place] = ChangeGameObjectNameToSceneObjEnum(target.Name());
        return {type == HeadLookCameraType::Point  ? PointFunc
                : type == HeadLookCameraType::Area ? AreaFunc
                                                   : None,
                isPlace ? static_cast<int>(place) : -1};
    }
    // What has neither a view nor a doll counts as ground to walk on, with -3 in place of an id.
    if (!target.GetComponent<DollControl>())
        return {Walk, -3};
    const std::vector<std::string> name = Split(target.Name(), '_');
    // An id is read only from a name of exactly three parts with a number in the middle. Pet_42_a
    // gives 42, and OwnPet if that is the own user's id. Any other doll name counts as the own
    // player, with -2.
    const auto id = name.size() == 3 ? ParseInt32(name[1]) : std::nullopt;
    if (!id)
        return {OwnPlayer, -2};
    if (name[0] == "Pet")
        return {*id == m_iOwnUserID ? OwnPet : OtherPet, *id};
    return {name[0] == "OtherPlayer" ? OtherPlayer : None, *id};
}

void GameTownSceneControl::OnTapped(const std::vector<RayHit>& hits) {
    if (m_bCameraAniPlaying)
        return;
    DeleteGroundEffect();
    for (const RayHit& hit : hits) {
        // The scripts' function may have destroyed this object when it was called for a nearer one.
        if (!hit.Target || !hit.Object || ToLower(hit.Object->Tag()).find("block") != std::string::npos)
            continue;
        const auto [kind, id] = KindAndId(*hit.Object);
        const auto* const view = hit.Object->GetComponent<HeadLookCameraConfigObj>();
        // This call comes in addition to the immediate one below. A delay of 0 is raised to 0.001,
        // and a negative one means no delayed call. The target is checked again when the time is
        // up, as it may be gone by then.
        if (view && view->m_Config->m_ActionTimeDelay >= 0)
            SetDelayTimeCallback(std::max(view->m_Config->m_ActionTimeDelay, 0.001f),
                                 {this, [this, kind, target = hit.Object, id] {
                                      if (target)
                                          m_DelayClickLuaFunc(m_LuaSelf, kind, target.Get(), id);
                                  }});
        // An object on the Character layer that has neither a doll nor a view isn't reported, so
        // touching it doesn't count as a tap on the ground.
        if (kind != Walk || hit.Object->Layer() != Layers::Number("Character"))
            m_ClickObjLuaFunc(m_LuaSelf, kind, hit.Point, hit.Object.Get(), id);
    }
    // Called once after all the hits, even if none was reported, so the scripts can tell that the
    // tap is complete.
    m_ClickEndLuaFunc(m_LuaSelf);
}

// --- Drags ---

// The left of the screen is the joystick's. A finger there doesn't count, so that another one can move the camera meanwhile.
void GameTownSceneControl::KeepPanOffJoystick() const {
    // On a screen 1000 pixels wide the frame starts at 400 and is 600 wide. The size is read at
    // the time of the call, so the frame doesn't adapt by itself when the screen changes.
    const auto width = static_cast<float>(Screen::Width()), left = 0.4f * width;
    m_PanRecognizer->boundaryFrame = FGRect::InPixels(left, 0, width - left, static_cast<float>(Screen::Height()));
}

// Dragging up moves the camera nearer, dragging down moves it away.
void GameTownSceneControl::OnPan(FGPanRecognizer* pan) {
    // The sign is turned round because a smaller distance means nearer: an upward drag of 30
    // passes -30.
    if (!DelayLuaFun::IsInCountDown() && CanClick && !pan->isOnVGUI && IsDrag(*pan))
        ChangeCameraDistanceByOffset(-pan->deltaTranslation.y);
}

static const Class<SceneClickObjTypeEnum> s_SceneClickObjTypeEnum("SceneClickObjTypeEnum");
