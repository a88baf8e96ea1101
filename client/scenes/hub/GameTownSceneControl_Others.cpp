// Other players, and all pets.
#include "client/scenes/hub/GameTownSceneControl.h"

#include "client/scenes/hub/PlayerMoveController.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/navigation/NavMeshAgent.h"

namespace {

// Multiplied onto the local scale that AddCharacter leaves on the doll, not set in its place: a
// pet that arrives with a scale of 0.5 ends with 0.7.
constexpr float PetSize = 1.4f;

// CreatePet gives the doll this name and RemoveOnePet searches for the same text, so both must go
// on using this function. User 7 gives Pet_7. KindAndId also compares the part before the first
// underscore with "Pet".
std::string NameOfPet(int userId) { return "Pet_" + ToText(userId); }

}  // namespace

// --- Other players ---

void GameTownSceneControl::CreateOtherPlayer(const std::string& modelName, int scalePercent, int userId, const std::string& nickName,
                                             const Vector3& position, bool isRecreate, bool wanders, int headOffset) {
    // In a re-creation the pet survives this removal, and SetPetFollowOwner at the end ties it to
    // the new doll.
    RemoveOnePlayer(userId, !isRecreate);
    DollControl& doll = AddCharacter(
        LoadModelType::OtherPlayer, userId, modelName, scalePercent, "OtherPlayer_" + ToText(userId), m_OtherHeroRoot.Get(), position);
    doll.HPOffsetY = headOffset;
    doll.SetBornPos(position, static_cast<float>(Random::Integer(0, 360)));
    PlayerMoveController& who = AddMoveCtrl(doll, userId);
    who.SetStopDistance(OffsetOfDesAndMaster);
    // The time is drawn once for each creation. The handle is stored by user, so that
    // RemoveOnePlayer and RemoveAllPlayer can clear it before the controller that the callback
    // uses goes away.
    if (wanders)
        m_WanderTimers[userId] = SetCDTimeCallback(Random::Float(5, 10), {&who, [this, &who] { WanderOtherPlayer(who); }});
    ShowName(who, nickName);
    m_PlayerDict.insert_or_assign(userId, &who);
    // Must come after the entry in m_PlayerDict, because the owner is looked up there. It does
    // nothing for a user without a pet.
    SetPetFollowOwner(userId);
}

// Chooses one of the places PF_Arena to PF_Businessman at random, and sends another player to a point near it.
void GameTownSceneControl::WanderOtherPlayer(PlayerMoveController& who) {
    using enum SceneObjEnum;
    // The upper bound is exclusive, so 1 is added to let PF_Businessman be drawn too. If the scene
    // lacks the chosen place, the player just skips this walk.
    const auto place = static_cast<SceneObjEnum>(Random::Integer(static_cast<int>(PF_Arena), static_cast<int>(PF_Businessman) + 1));
    const auto [isThere, position] = GetSceneObjPos(place);
    if (!isThere)
        return;
    // The radius of 10 is tried only when the first one yields no ground. If both fail, the player
    // gets no new target.
    for (const float radius : {s_fRandomPointRadius, 10.0f})
        if (const auto [found, point] = RandomPoint(position, radius); found) {
            who.GotoTarget(point, true);
            return;
        }
}

// False means either that no such player exists or that GotoTarget itself refused.
bool GameTownSceneControl::OnePlayerGoto(int userId, const Vector3& position) {
    PlayerMoveController* const who = Find(m_PlayerDict, userId);
    return who && who->GotoTarget(position, true);
}

// For a user who isn't in m_PlayerDict nothing happens at all, and even with removePet the pet is
// left alone.
void GameTownSceneControl::RemoveOnePlayer(int userId, bool removePet) {
    if (!m_PlayerDict.contains(userId))
        return;
    // Taking the entry out of the map and clearing its timer in one step leaves no stale handle
    // behind. This comes before the removal because the wander callback works on the player's
    // controller.
    if (const auto timer = m_WanderTimers.extract(userId))
        m_TimerManager.Clear(timer.mapped());
    RemoveFrom(m_PlayerDict, userId, true);
    // The arrow on the ground marks the own player's goal, so it goes with that player.
    // ReCreateOwnPlayer takes it out of m_GroundEffect beforehand to keep it.
    if (userId == m_iOwnUserID)
        DeleteGroundEffect();
    if (removePet)
        RemoveOnePet(userId);
}

void GameTownSceneControl::RemoveAllPlayer() {
    // The member is already empty when the loop starts, and the loop runs over the former
    // contents.
    for (const auto& [userId, timer] : std::exchange(m_WanderTimers, {}))
        m_TimerManager.Clear(timer);
    RemoveAllFrom(m_PlayerDict);
    RemoveAllFrom(m_PetDict);
    // The own player's controller is listed in m_PlayerDict as well, so this second pointer to it
    // must not outlive the clearing.
    m_OwnMoveCtrl = nullptr;
}

std::pair<bool, Vector3> GameTownSceneControl::GetOnePlayerPos(int userId) const { return PlaceOf(Find(m_PlayerDict, userId)); }

void GameTownSceneControl::SetOnePlayerHeadWord(int userId, const std::string& word, float showSeconds, bool faceCamera) {
    if (PlayerMoveController* const who = Find(m_PlayerDict, userId))
        who->SetPlayerHeadWord(word, showSeconds, faceCamera, false, CheckCameraCanViewLength, CheckCameraCanViewBound);
}

void GameTownSceneControl::ModifyPlayerNickName(int userId, const std::string& nickName) {
    if (PlayerMoveController* const who = Find(m_PlayerDict, userId))
        ShowName(*who, nickName);
}

// --- Pets ---

void GameTownSceneControl::CreatePet(const std::string& modelName, int scalePercent, int userId, const Vector3& position, bool needShadow) {
    // The new doll gets the same name as the old one, so the old one has to go first for the name
    // to stay unique.
    RemoveOnePet(userId);
    const bool isOwn = userId == m_iOwnUserID;
    if (isOwn)
        m_bOwnPetNeedShadow = needShadow;
    Transform* const root = (isOwn ? m_OwnHeroRoot : m_OtherHeroRoot).Get();
    DollControl& doll = AddCharacter(LoadModelType::Pet, userId, modelName, scalePercent, NameOfPet(userId), root, position);
    Transform& place = doll.GetTransform();
    place.SetLocalScale(place.LocalScale() * PetSize);
    PlayerMoveController* const owner = Find(m_PlayerDict, userId);
    // Without an owner the doll stays at the given position, with no move controller and no entry
    // in m_PetDict. GetPetPos and GetPetObj then don't find it, but RemoveOnePet still reaches it
    // by name.
    if (!owner)
        return;
    const Vector3 forward = owner->GetTransform().Forward();
    place.SetForward(forward);
    const Vector3 behind = RandomPetPoint(position, forward);
    const Ref<NavMeshAgent> agent = doll.NavAgent();
    // Warp fails when the position can't be placed on the navigation mesh. There is then no ground
    // to move along, and the pet is put directly at the point behind its owner.
    if (agent->Warp(position))
        agent->Move(behind - position);  // along the ground, so that it doesn't end up behind a wall
    else
        agent->Warp(behind);
    PlayerMoveController& pet = AddMoveCtrl(doll, 0);
    pet.SetStopDistance(OffsetOfPetAndMaster);
    m_PetDict.insert_or_assign(userId, &pet);
    // The own pet doesn't start to follow here. ReCreatePet sees to that after this call, and a
    // caller that creates the own pet directly needs SetPetFollowOwner for it.
    if (!isOwn)
        SetPetFollowOwner(userId);
}

void GameTownSceneControl::ReCreatePet(const std::string& modelName, int scalePercent, int userId, bool needShadow) {
    // Read before CreatePet, which removes the pet that this position comes from.
    const auto [isThere, position] = GetOwnPetPos();
    if (!isThere)
        return;
    CreatePet(modelName, scalePercent, userId, position, needShadow);
    SetPetFollowOwner(userId);
}

// The pet keeps a pointer to the transform of the owner's present doll. Each time the owner is
// created anew this must be called again, as CreateOtherPlayer and ReCreateOwnPlayer do.
void GameTownSceneControl::SetPetFollowOwner(int userId, bool follows) {
    PlayerMoveController* const pet = Find(m_PetDict, userId);
    PlayerMoveController* const owner = Find(m_PlayerDict, userId);
    if (pet && owner)
        pet->PetTarget = follows ? &owner->GetTransform() : nullptr;
}

void GameTownSceneControl::RemoveOnePet(int userId) {
    RemoveFrom(m_PetDict, userId, true);
    RemoveDoll(NameOfPet(userId), true, true);  // a pet that was created without an owner isn't in m_PetDict
}

std::pair<bool, Vector3> GameTownSceneControl::GetPetPos(int userId) const { return PlaceOf(Find(m_PetDict, userId)); }

SceneObject* GameTownSceneControl::GetPetObj(int userId) const {
    const PlayerMoveController* const pet = Find(m_PetDict, userId);
    return pet ? &pet->GetSceneObject() : nullptr;
}

// --- Somewhere ---

std::pair<bool, Vector3> GameTownSceneControl::RandomPoint(const Vector3& centre, float radius) {
    const auto ground = FindGround([&] { return centre + Random::InsideUnitSphere() * radius; });
    // On failure the point is the centre itself, so callers must test the flag and not the
    // position.
    return {ground.has_value(), ground.value_or(centre)};
}

Vector3 GameTownSceneControl::RandomPetPoint(const Vector3& centre, const Vector3& forward) const {
    const auto somewhere = [&] {
        // The angle turns the backward direction about the vertical axis, which covers the half
        // circle behind the owner. At 0 with forward (0, 0, 1), the point lies
        // OffsetOfPetAndMaster straight behind, along -z.
        const auto angle = static_cast<float>(Random::Integer(-90, 90));
        return centre - Quaternion::Euler(0, angle, 0) * forward.Normalized() * OffsetOfPetAndMaster;
    };
    const auto ground = FindGround(somewhere);
    // If no ground is found, a fresh point is drawn and returned unchecked, so the caller gets a
    // position in every case.
    return ground ? *ground : somewhere();
}
