#pragma once

#include "engine/math/Quaternion.h"
#include "engine/object/Behaviour.h"
#include "engine/script/ScriptReference.h"

#include <memory>

class AdventureMapCtrl;
class FGTapRecognizer;
class LerpMoveCamera;
class Transform;

// The bosses of the world map. The camera can leave the map's curve to look at one of them, and come back.
//
//     Object "Challenges" {
//         LerpMoveCamera {m_fSpeed = 0.08},
//         AdvChallengeCtrl {m_kMapCtrl = "Ombrevale", m_kMapFuncEnter = "Signs", m_kBossAnchors = "Bosses", m_kCamLerp = "Challenges"},
//         Object "CameraAnchors" {Object "boss_1"},  -- from where the camera looks at each boss
//     },
//     Object "Bosses" {Object "boss_1"},             -- where each boss stands
//
// The map is the object "Ombrevale". Its AdventureMapCtrl is disabled while the camera isn't on the curve.
class AdvChallengeCtrl final : public Behaviour {
public:
    // Moves the camera to a boss, or puts it there at once: for the index 1, to the place of the child
    // "CameraAnchors/boss_1". Does nothing without such a child.
    void Focus(int index, bool instant);
    // Moves the camera back to the map's curve, and then enables the AdventureMapCtrl again.
    void Back();
    // Brings the camera back to the map's curve, shows the map's entrances instead of the bosses, and clears TapAction and LuaSelf.
    void Reset();
    // With true, shows the bosses. With false, shows the entrances of the map, and enables the AdventureMapCtrl at
    // once. Does nothing without m_kMapFuncEnter.
    void EnableCtrl(bool on);
    Transform* GetBossAnchor(int index) const;  // for the index 1, the child "boss_1" of m_kBossAnchors; may be nothing

    // Called when a collider in the layer "MapObjects" is tapped, or the title over any object. Gets LuaSelf and the object's name.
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
