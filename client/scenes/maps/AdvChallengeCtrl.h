#pragma once

#include "engine/math/Quaternion.h"
#include "engine/object/Behaviour.h"
#include "engine/script/ScriptReference.h"

#include <memory>

class AdventureMapCtrl;
class FGTapRecognizer;
class LerpMoveCamera;
class Transform;

// The bosses of the world map. The camera leaves its curve for one of them, and comes back.
//
//     Object "Challenges" {
//         LerpMoveCamera {m_fSpeed = 0.08},
//         AdvChallengeCtrl {m_kMapCtrl = "Ombrevale", m_kMapFuncEnter = "Signs", m_kBossAnchors = "Bosses", m_kCamLerp = "Challenges"},
//         Object "CameraAnchors" {Object "boss_1"},  -- from where the camera looks at each
//     },
//     Object "Bosses" {Object "boss_1"},             -- where each stands
//
// The map is the object "Ombrevale". It is switched off while the camera isn't on the curve.
class AdvChallengeCtrl final : public Behaviour {
public:
    // Moves the camera to a boss, or puts it there at once. Does nothing if the map has no such boss.
    void Focus(int index, bool instant);
    // Back to the curve. Once the camera is there, the map is switched on.
    void Back();
    // Puts the map into its state at arrival, and clears TapAction and LuaSelf.
    void Reset();
    // True shows the bosses, false the entrances of the map, which is then switched on at once. Without entrances, nothing happens.
    void EnableCtrl(bool on);
    Transform* GetBossAnchor(int index) const;  // may be none

    // Called for each object in the layer "MapObjects" that is tapped, with LuaSelf and the object's name.
    ScriptFunction TapAction;
    ScriptTable LuaSelf;

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    static const Class<AdvChallengeCtrl> s_Class;

    void OnCamMoveFinished();
    void OnChallengeTap(FGTapRecognizer* tap);

    Ref<AdventureMapCtrl> m_kMapCtrl;
    Ref<SceneObject> m_kMapFuncEnter;
    Ref<Transform> m_kBossAnchors;
    Ref<LerpMoveCamera> m_kCamLerp;
    std::shared_ptr<FGTapRecognizer> m_kTapRecognizer;
    Ref<AdventureMapCtrl> m_kMapByName;
    bool m_bReturnPending = false;
    bool m_bFocused = false;
    Vector3 m_vSavedCamPos;
    Quaternion m_qSavedCamRot;
};
