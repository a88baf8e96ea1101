/*
 * Moves the camera between the map's curve and single bosses, and hands taps on map objects to a
 * script. Focus disables the AdventureMapCtrl and sends the camera off; Back sends it to the
 * curve, and OnCamMoveFinished gives control to the AdventureMapCtrl again on arrival.
 * m_bReturnPending tells an arrival at the curve from one at a boss, and m_bFocused tells Back
 * whether there is a way to travel at all. EnableCtrl swaps the map's entrances for the bosses,
 * and when switched off it enables the map without waiting for the camera.
 */
#include "client/scenes/maps/AdvChallengeCtrl.h"

#include "client/camera/CameraModule.h"
#include "client/camera/LerpMoveCamera.h"
#include "client/scenes/SceneTouch.h"
#include "client/scenes/maps/AdventureMapCtrl.h"
#include "client/ui/gestures/FGTapRecognizer.h"
#include "client/ui/gestures/Fingrid.h"
#include "engine/base/Text.h"
#include "engine/draw/Camera.h"
#include "engine/object/Class.h"
#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"
#include "engine/physics/Physics.h"

void AdvChallengeCtrl::OnCreated() {
    m_kTapRecognizer = std::make_shared<FGTapRecognizer>();
    m_kTapRecognizer->gestureRecognizedEvent.Add(this, &AdvChallengeCtrl::OnChallengeTap);
    m_kCamLerp->OnMoveFinished = {this, &AdvChallengeCtrl::OnCamMoveFinished};
}

void AdvChallengeCtrl::OnEnabled() {
    Fingrid::addGestureRecognizer(m_kTapRecognizer);
    // Back asks this map for a place on the curve. If it was never found, Back uses the place that
    // Focus saved.
    if (const SceneObject* const map = SceneObject::Find("Ombrevale"))
        m_kMapByName = map->GetComponent<AdventureMapCtrl>();
}

void AdvChallengeCtrl::OnDisabled() {
    Fingrid::removeGestureRecognizer(m_kTapRecognizer);
    if (m_kCamLerp)
        m_kCamLerp->StopMove();
}

static std::string NameOfBoss(int index) { return "boss_" + ToText(index); }

// --- The camera ---

void AdvChallengeCtrl::Focus(int index, bool instant) {
    const SceneObject* const anchor = GetSceneObject().FindChild("CameraAnchors/" + NameOfBoss(index));
    const auto hub = CameraModule::Instance();
    // Checked before anything changes, so a Focus that fails leaves the map in control of the
    // camera.
    if (!anchor || !hub)
        return;
    // While enabled, the AdventureMapCtrl can put the camera back on the curve in each frame,
    // against the move that starts below.
    m_kMapCtrl->SetEnabled(false);
    // Calls off a return that is still under way; otherwise the arrival at the boss would enable
    // the map.
    m_bReturnPending = false;
    m_vSavedCamPos = hub->Pos();
    m_qSavedCamRot = hub->Rot();
    m_bFocused = true;
    if (instant)
        m_kCamLerp->SetTarget(&anchor->GetTransform());
    else
        m_kCamLerp->MoveTo(&anchor->GetTransform());
}

void AdvChallengeCtrl::Back() {
    m_bReturnPending = true;
    if (m_bFocused) {
        Vector3 position = m_vSavedCamPos;
        Quaternion rotation = m_qSavedCamRot;
        // Overwrites the saved place with the map's present one. The call also moves the map's own
        // smoothing on by one step.
        if (m_kMapByName)
            m_kMapByName->GetCurrentCamPosAndRot(position, rotation);
        m_kCamLerp->MoveTo(position, rotation);
    } else {
        OnCamMoveFinished();
    }
    // Comes after OnCamMoveFinished, because enabling the map turns its taps on. They come back
    // with the map's next OnEnabled or with EnableCtrl(false).
    m_kMapCtrl->EnableTap(false);
}

// Runs after trips to a boss too, where m_bReturnPending is false and the map stays disabled.
void AdvChallengeCtrl::OnCamMoveFinished() {
    if (m_bReturnPending && m_kMapCtrl)
        m_kMapCtrl->SetEnabled(true);
}

void AdvChallengeCtrl::Reset() {
    LuaSelf = {};
    TapAction = {};
    // Needs m_bFocused as Focus left it, so the flag is cleared last. EnableCtrl(false) may then
    // stop this move, and the map itself brings the camera to the curve.
    Back();
    EnableCtrl(false);
    m_bFocused = false;
}

// --- What is there ---

void AdvChallengeCtrl::EnableCtrl(bool on) {
    if (!m_kMapFuncEnter)
        return;
    m_kMapFuncEnter->SetActive(!on);
    // A disabled map ignores EnableTap(true). In that case SetEnabled(true) below turns the taps
    // on, through OnEnabled.
    m_kMapCtrl->EnableTap(!on);
    m_kBossAnchors->GetSceneObject().SetActive(on);
    if (on)
        return;
    m_kMapCtrl->SetEnabled(true);
    if (m_kMapCtrl->IsCanMoveCamera)
        m_kCamLerp->StopMove();  // else LerpMoveCamera and the map would both move the camera
}

Transform* AdvChallengeCtrl::GetBossAnchor(int index) const {
    const SceneObject* const anchor = m_kBossAnchors->GetSceneObject().FindChild(NameOfBoss(index));
    return anchor ? &anchor->GetTransform() : nullptr;
}

void AdvChallengeCtrl::OnChallengeTap(FGTapRecognizer* tap) {
    // A tap on the GUI and a missing TapAction also give no camera, so one check covers all three
    // cases.
    const Camera* const camera = tap->isOnVGUI || !TapAction ? nullptr : Camera::Main();
    if (!camera)
        return;
    if (const auto hit = SceneTouch::At(tap->touchLocation(), *camera, Physics::Endless, Layers::BitOf(Layers::MapObjects)))
        TapAction(LuaSelf, hit->Object->Name());
}

const Class<AdvChallengeCtrl> AdvChallengeCtrl::s_Class("AdvChallengeCtrl", [](Builder<AdvChallengeCtrl>& c) {
    c.Base<Behaviour>();
    c.Needed("m_kMapCtrl", &AdvChallengeCtrl::m_kMapCtrl);
    c.Saved("m_kMapFuncEnter", &AdvChallengeCtrl::m_kMapFuncEnter);  // the entrances of the map, hidden while the bosses are shown
    c.Needed("m_kBossAnchors", &AdvChallengeCtrl::m_kBossAnchors);  // its children are the places of the bosses
    c.Needed("m_kCamLerp", &AdvChallengeCtrl::m_kCamLerp);          // moves the camera to a boss, and back
    c.Function("Focus", &AdvChallengeCtrl::Focus);
    c.Function("Back", &AdvChallengeCtrl::Back);
    c.Function("Reset", &AdvChallengeCtrl::Reset);
    c.Function("GetBossAnchor", &AdvChallengeCtrl::GetBossAnchor);
    c.Variable("LuaSelf", &AdvChallengeCtrl::LuaSelf);
    c.Variable("TapAction", &AdvChallengeCtrl::TapAction);
    // Has no getter: scripts can set it, but not read it.
    c.Property("EnableCtrl", nullptr, &AdvChallengeCtrl::EnableCtrl);
});
