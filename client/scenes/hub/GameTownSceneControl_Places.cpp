// The places of the town, and the people who live there.
#include "client/scenes/hub/GameTownSceneControl.h"

#include "client/actors/BubbleInfo.h"
#include "client/actors/VantorActorCtrl.h"
#include "client/camera/paths/HeadLookCameraConfigObj.h"
#include "client/scenes/hub/PlayerMoveController.h"
#include "engine/base/Text.h"
#include "engine/model/Animator.h"
#include "engine/object/Class.h"

#include <cstdint>

namespace {

// Builds the path of a place below m_SceneObjsRoot. The comparisons rely on the order of the
// enumerators: the PF places, then the AF places from AF_Arena, then Npc_1 to Npc_5, then the
// rest. A new enumerator must be inserted within its own group, or it is searched for under the
// wrong root. Npc_3, for example, gives Npc_root/Npc_3.
std::string PathOf(SceneObjEnum place) {
    using enum SceneObjEnum;
    const char* const group = place < AF_Arena ? "PF_root/" : place < Npc_1 ? "AF_root/" : place <= Npc_5 ? "Npc_root/" : "Other_root/";
    return group + ToText(place);
}

// Passed to PlayAnim both for the requested clip and for the return to IDLE.
constexpr float FadeSeconds = 0.12f;

}  // namespace

// --- Places ---

void GameTownSceneControl::CollectSceneObjs() {
    // Set again at each enabling, because OnEnabled calls this method, so it refers to the town
    // that was enabled last.
    s_Inst = this;
    // Both lists are rebuilt from nothing. Without clearing, a second enabling would append each
    // sounding place to m_SoundConfigObjs again.
    m_SceneObjDict.clear();
    m_SoundConfigObjs.clear();
    BubbleInfo::PreLoadPrefab();
    // Remembered only once, so that a controller put into the animator later doesn't replace the
    // first one here.
    if (m_CameraMoveAnimator && !m_FirstFlight)
        m_FirstFlight = m_CameraMoveAnimator->Controller();
    if (!m_SceneObjsRoot)
        return;
    for (int i = 0; i < static_cast<int>(SceneObjEnum::SceneFuncObj_Num); ++i) {
        const auto place = static_cast<SceneObjEnum>(i);
        const SceneObject* const object = m_SceneObjsRoot->GetSceneObject().FindChild(PathOf(place));
        // A place that the scene lacks gets no entry, and PlaceAt then returns null for it.
        if (!object)
            continue;
        m_SceneObjDict.emplace(place, &object->GetTransform());
        auto* const view = object->GetComponent<HeadLookCameraConfigObj>();
        // A negative audio id means that the place has no sound.
        if (view && view->m_Config->m_AudioID >= 0)
            m_SoundConfigObjs.emplace_back(view);
    }
    // PlaceAt reads m_SceneObjDict, so the door can be looked up only after the loop has filled
    // it.
    const Transform* const door = PlaceAt(SceneObjEnum::Other_Door);
    m_HomeDoorObstacle = door ? door->GetSceneObject().FindChild("Town_Door/Door_Obstacle") : nullptr;
}

void GameTownSceneControl::SetHomeDoorObstacleState(bool isClosed) {
    if (m_HomeDoorObstacle)
        m_HomeDoorObstacle->SetActive(isClosed);
}

// The other place queries go through here. Null stands for a place that wasn't collected, and
// callers have to expect it.
Transform* GameTownSceneControl::PlaceAt(SceneObjEnum place) const {
    const auto found = m_SceneObjDict.find(place);
    return found == m_SceneObjDict.end() ? nullptr : found->second.Get();
}

std::pair<bool, SceneObject*> GameTownSceneControl::GetSceneObj(SceneObjEnum place) const {
    const Transform* const found = PlaceAt(place);
    return {found, found ? &found->GetSceneObject() : nullptr};
}

std::pair<bool, Vector3> GameTownSceneControl::GetSceneObjPos(SceneObjEnum place) const {
    const Transform* const found = PlaceAt(place);
    // For a missing place the position is only a default, so the flag has to be tested first.
    return {found, found ? found->Position() : Vector3()};
}

std::pair<bool, BubbleInfo*> GameTownSceneControl::GetSceneBubbleInfo(SceneObjEnum place) const {
    const Transform* const found = PlaceAt(place);
    auto* const bubble = found ? found->GetSceneObject().GetComponent<BubbleInfo>() : nullptr;
    // The pointer also serves as the flag, which is therefore false both for a missing place and
    // for one without a BubbleInfo.
    return {bubble, bubble};
}

// Tries the names one by one and needs an exact match, including case. The search starts at 1, so
// the enumerator with value 0 is never matched by name.
std::pair<bool, SceneObjEnum> GameTownSceneControl::ChangeGameObjectNameToSceneObjEnum(const std::string& name) const {
    for (int i = 1; i < static_cast<int>(SceneObjEnum::SceneFuncObj_Num); ++i)
        if (const auto place = static_cast<SceneObjEnum>(i); ToText(place) == name)
            return {true, place};
    return {false, SceneObjEnum::None};
}

// OnOwnPlayerStopMove reads this flag to decide whether the camera turns to the place when the
// player arrives. Without the place or its view, the call has no effect.
void GameTownSceneControl::SetSceneObjHeadLookCameraTarget(SceneObjEnum place, bool isTarget) {
    const Transform* const found = PlaceAt(place);
    if (auto* const view = found ? found->GetSceneObject().GetComponent<HeadLookCameraConfigObj>() : nullptr)
        view->m_IsSetConfigToTarget = isTarget;
}

// CreateOwnPlayer calls this for a new player but not for a re-created one, so a change of model
// doesn't start the sounds again.
void GameTownSceneControl::PlaySceneObjSounds() {
    // Loops over a copy: PlaySound may run scripts that enable the town again, and then CollectSceneObjs changes the list.
    for (const Ref<HeadLookCameraConfigObj>& place : std::vector(m_SoundConfigObjs))
        if (place)
            place->PlaySound();
}

void GameTownSceneControl::StopSceneObjSounds() {
    for (const Ref<HeadLookCameraConfigObj>& place : m_SoundConfigObjs)
        if (place)
            place->StopSound();
}

// --- People who live there ---

void GameTownSceneControl::CreateNPC(const std::string& modelName, int scalePercent, int npcId, const std::string& nickName,
                                     int headOffset) {
    RemoveOneNpc(npcId);
    // The anchor is searched for in the scene by number, not through m_SceneObjDict. If it isn't
    // there, the former NPC with this id is already gone and no new one is made.
    const SceneObject* const found =
        m_SceneObjsRoot ? m_SceneObjsRoot->GetSceneObject().FindChild("Npc_root/Npc_" + ToText(npcId)) : nullptr;
    if (!found)
        return;
    Transform& anchor = found->GetTransform();
    // Id 1 maps to Npc_1, id 2 to the enumerator after it, hence the - 1. The sum is formed in 64
    // bits, so a very large id can't overflow it.
    const std::string name = ToText(static_cast<SceneObjEnum>(std::int64_t{npcId} + static_cast<int>(SceneObjEnum::Npc_1) - 1));
    DollControl& doll = AddCharacter(LoadModelType::Npc, npcId, modelName, scalePercent, name, &anchor, {});
    doll.GetTransform().SetLocalScale(anchor.LocalScale());
    doll.HPOffsetY = headOffset;
    PlayerMoveController& who = AddMoveCtrl(doll, npcId);
    if (!nickName.empty())
        ShowName(who, nickName);
    m_NpcDict.insert_or_assign(npcId, &who);
}

void GameTownSceneControl::RemoveOneNpc(int npcId) { RemoveFrom(m_NpcDict, npcId, true); }

void GameTownSceneControl::RemoveAllNpc() { RemoveAllFrom(m_NpcDict); }

// Plays a clip and, unless it is SPE_IDLE, sets a timer that brings the NPC back to IDLE after the
// length of the clip. An NPC without a doll or an actor is left as it is.
void GameTownSceneControl::LetNPCPlayAni(int npcId, AnimType kind) {
    PlayerMoveController* const who = Find(m_NpcDict, npcId);
    DollControl* const doll = who ? who->PlayerDoll() : nullptr;
    VantorActorCtrl* const actor = doll ? doll->ActorCtrl() : nullptr;
    if (!actor)
        return;
    actor->PlayAnim(kind, FadeSeconds);
    // The reference points into the map, so the assignment below stores the new handle there. On
    // the first call for an NPC this creates an empty entry.
    TimerMgr::Handle& timer = m_NpcAniTimers[npcId];
    m_TimerManager.Clear(timer);  // else the timer of the former clip would end this one
    // SPE_IDLE gets no timer and so isn't ended from here. The next call for this NPC replaces it.
    if (kind == AnimType::SPE_IDLE)
        return;
    timer = m_TimerManager.Wait(actor->AnimLength(kind), {doll, [doll] {
                                                              // The actor is asked for again when the time is up,
                                                              // since the doll may have a different one by then,
                                                              // or none.
                                                              if (VantorActorCtrl* const present = doll->ActorCtrl()) {
                                                                  present->StopAnim();
                                                                  present->PlayAnim(AnimType::IDLE, FadeSeconds);
                                                              }
                                                          }});
}

void GameTownSceneControl::SetOneNPCHeadWord(int npcId, const std::string& word, float showSeconds, bool faceCamera) {
    // NPCs are kept apart from players in their own dictionary, so an npcId may equal a userId
    // without a clash.
    if (PlayerMoveController* const who = Find(m_NpcDict, npcId))
        who->SetPlayerHeadWord(word, showSeconds, faceCamera, true, CheckCameraCanViewLength, CheckCameraCanViewBound);
}

void GameTownSceneControl::SetNpcShowState(int npcId, bool show) {
    if (PlayerMoveController* const who = Find(m_NpcDict, npcId))
        who->SetShowState(show);
}

static const Class<SceneObjEnum> s_SceneObjEnum("SceneObjEnum");
