/*
 * Keeps the hall's characters in a map from player number to PlayerMoveController and carries out
 * requests by looking the number up there. CreateOtherPlayer builds a doll, sets up the controller
 * on its object and registers it last; requests to walk, rename or speak then go through Find and
 * have no effect for an unknown number. A second map holds the places between which WalkAbout
 * sends members on a timer, so it has to be filled before they set off. Release and OnDestroyed
 * both empty the first map and switch the names on again.
 */
#include "client/scenes/hub/GameGuildSceneControl.h"

#include "client/actors/BubbleInfo.h"
#include "client/scenes/ShadowProjector.h"
#include "client/scenes/hub/PlayerMoveController.h"
#include "engine/base/Format.h"
#include "engine/base/Random.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"

#include <iterator>
#include <tuple>
#include <utility>

// --- Members ---

namespace {

void ShowName(PlayerMoveController& player, const std::string& name) { player.SetPlayerName(name, true, 0, 0.1f); }

}  // namespace

// Gives null for an unknown number and also for an entry whose Ref is empty, so callers need just
// one check.
PlayerMoveController* GameGuildSceneControl::Find(int playerId) const {
    const auto found = m_PlayerCtrls.find(playerId);
    return found == m_PlayerCtrls.end() ? nullptr : found->second.Get();
}

void GameGuildSceneControl::CreateOtherPlayer(const std::string& resName, int scale, int playerId, const std::string& nickName,
                                              const Vector3& bornPos, bool randomWalk, int hpOffsetY, bool isOwnPlayer) {
    // Has to come first: the new doll gets the same object name, and the assignment at the end
    // would overwrite the only entry through which the former member can be removed.
    RemoveOnePlayer(playerId);
    DollControl* const doll = AddDoll(resName, scale, "OtherPlayer_" + ToText(playerId), m_OtherHeroRoot.Get(), DollTypeEnum::OtherPlayer,
                                      true, false, true, bornPos, nullptr);
    // The cast comes before the division, so that 150 gives 1.5; whole numbers would give 1.
    const float size = static_cast<float>(scale) / 100;
    doll->GetTransform().SetLocalScale({size, size, size});
    doll->SetBornPos(bornPos, isOwnPlayer ? 0 : static_cast<float>(Random::Integer(0, 360)));
    doll->HPOffsetY = hpOffsetY;

    auto* const player = doll->GetSceneObject().GetOrAddComponent<PlayerMoveController>();
    if (!player->PlayerDoll())
        Log::Error(Format("PlayerDoll[{0}] is null", playerId));
    player->PlayerID = playerId;
    if (isOwnPlayer) {
        player->SetIsOwePlayer(true);
        player->IsCanJoyStickUntilAutoGoto = IsCanJoyStickUntilAutoGoto;
        player->IsJoyStickMode = true;
        player->SetPlayerMoveInfo(MoveIsUseTimeDelta);
    }
    player->SetPlayerSpeed(PlayerMoveSpeed, PlayerMoveAcceleration);
    player->SetStopDistance(1);
    // Both times are drawn once per member, so members created together don't set off in step.
    // With a delay of 4 and an interval of 7, the walks are tried after 4, 11 and 18 seconds.
    if (randomWalk && !isOwnPlayer) {
        const float delay = Random::Float(1, 10), every = Random::Float(5, 10);
        SetCDTimeCallbackWithDelay(delay, every, {player, [this, player] { WalkAbout(*player); }});
    }
    ShowName(*player, nickName);
    m_PlayerCtrls[playerId] = player;
}

// Fetches the controller before the entry goes, and erases the entry before RemovePlayer, so that
// nothing called during the removal finds this number. An entry with an empty Ref is erased too.
void GameGuildSceneControl::RemoveOnePlayer(int playerId) {
    PlayerMoveController* const player = Find(playerId);
    m_PlayerCtrls.erase(playerId);
    if (player)
        RemovePlayer(*player, true);
}

void GameGuildSceneControl::RemoveAllPlayer() {
    // The exchange leaves m_PlayerCtrls empty before the first removal, and the loop runs over the
    // old content. A member added or removed meanwhile therefore can't disturb the iteration.
    for (const auto& [id, player] : std::exchange(m_PlayerCtrls, {}))
        if (player)
            RemovePlayer(*player, false);
}

// An unknown number gives false as well, just like a walk that doesn't begin.
bool GameGuildSceneControl::OnePlayerGoto(int playerId, const Vector3& target) {
    PlayerMoveController* const player = Find(playerId);
    return player && player->GotoTarget(target, true);
}

bool GameGuildSceneControl::OnePlayerGotoObj(int playerId, SceneObject& target) {
    PlayerMoveController* const player = Find(playerId);
    return player && player->GotoTargetObj(target, true);
}

void GameGuildSceneControl::ModifyPlayerNickName(int playerId, const std::string& nickName) {
    if (PlayerMoveController* const player = Find(playerId))
        ShowName(*player, nickName);
}

void GameGuildSceneControl::SetOnePlayerHeadWord(int playerId, const std::string& word, float showSeconds, bool faceCamera) {
    if (PlayerMoveController* const player = Find(playerId))
        player->SetPlayerHeadWord(word, showSeconds, faceCamera, false, 0, 0.1f);
}

// Does nothing if there are no places, the chosen one is gone or no ground is found near it; the
// member then waits for the next turn of its timer.
void GameGuildSceneControl::WalkAbout(PlayerMoveController& player) {
    if (m_SceneObjs.empty())
        return;
    // Relies on an exclusive upper bound: with three places the steps are 0, 1 or 2, while 3 would
    // reach end(). The check for an empty map above is needed for the same reason.
    const auto& [key, place] = *std::next(m_SceneObjs.begin(), Random::Integer(0, static_cast<int>(m_SceneObjs.size())));
    const auto ground = place ? RandomPoint(place->Position(), s_WanderRadius) : std::nullopt;
    if (ground)
        player.GotoTarget(*ground, true);
}

// --- Points of interest ---

void GameGuildSceneControl::SetSceneObjPos(int key, Transform& place) {
    // The index operator adds an empty entry for a new key, which is then filled. A key whose Ref
    // is empty can thus get a new place, while one that still has its place keeps it.
    Ref<Transform>& known = m_SceneObjs[key];
    if (!known)
        known = &place;
}

std::optional<Vector3> GameGuildSceneControl::GetSceneObjPos(int key) const {
    // A key whose Ref is empty counts as unknown.
    const auto found = m_SceneObjs.find(key);
    return found == m_SceneObjs.end() || !found->second ? std::nullopt : std::optional(found->second->Position());
}

std::optional<Vector3> GameGuildSceneControl::RandomPoint(const Vector3& center, float range) {
    // Passes a function instead of a point, so that each call of it draws a new candidate in the
    // sphere around the center.
    return FindGround([&] { return center + Random::InsideUnitSphere() * range; });
}

// --- Its life ---

void GameGuildSceneControl::OnEnabled() {
    // Set here as well as in OnCreated, so that GetInst follows a hall that is shown again after
    // another one was created.
    s_Instance = this;
    // The switch for names is shared by the scenes, and another one may have left it off.
    BubbleInfo::SetUICanvas3DObjShow(true);
    TappedScene::OnEnabled();
}

void GameGuildSceneControl::Release() {
    ShadowProjector::RemoveAllShadowCasterList();
    RemoveAllPlayer();
    BubbleInfo::SetUICanvas3DObjShow(true);
    ReleaseAll();
}

// Unlike Release, leaves the ShadowProjector alone: the next scene is there already, and may use it for its own characters.
void GameGuildSceneControl::OnDestroyed() {
    // Finds an empty map if Release ran before, and then removes nothing.
    RemoveAllPlayer();
    BubbleInfo::SetUICanvas3DObjShow(true);
    TappedScene::OnDestroyed();
}

const Class<GameGuildSceneControl> GameGuildSceneControl::s_Class("GameGuildSceneControl", [](Builder<GameGuildSceneControl>& c) {
    using Self = GameGuildSceneControl;
    // What scripts get in place of an optional point: whether there is one, and the point.
    using Found = std::tuple<bool, Vector3>;
    constexpr auto randomPoint = [](const Vector3& center, float range) -> Found {
        // Without ground, scripts get false together with the center itself, so the second value
        // is a usable point in either case.
        const auto point = RandomPoint(center, range);
        return {point.has_value(), point.value_or(center)};
    };
    c.Base<TappedNameScene>();
    c.Needed("m_OtherHeroRoot", &Self::m_OtherHeroRoot);  // the object below which all members stand
    c.Function("GetInst", &Self::GetInst);
    c.Function("CreateOtherPlayer", &Self::CreateOtherPlayer);
    c.Function("RemoveOnePlayer", &Self::RemoveOnePlayer);
    c.Function("RemoveAllPlayer", &Self::RemoveAllPlayer);
    c.Function("OnePlayerGoto", &Self::OnePlayerGoto);
    c.Function("ModifyPlayerNickName", &Self::ModifyPlayerNickName);
    c.Function("SetOnePlayerHeadWord", &Self::SetOnePlayerHeadWord);
    c.Field("MoveIsUseTimeDelta", &Self::MoveIsUseTimeDelta);
    c.Variable("PlayerMoveSpeed", &Self::PlayerMoveSpeed);
    c.Variable("PlayerMoveAcceleration", &Self::PlayerMoveAcceleration);
    c.Variable("PlayerMoveAniSpeed", &Self::PlayerMoveAniSpeed);
    c.Variable("IsCanJoyStickUntilAutoGoto", &Self::IsCanJoyStickUntilAutoGoto);
    c.Function("SetSceneObjPos", &Self::SetSceneObjPos);
    c.Function("GetSceneObjPos", [](const Self& hall, int key) -> Found {
        const auto place = hall.GetSceneObjPos(key);
        return {place.has_value(), place.value_or(Vector3())};
    });
    // The plus turns the lambda, which captures nothing, into a plain function pointer.
    c.Function("RandomPoint", +randomPoint, Defaults(s_WanderRadius));
    c.OneErrorText("RandomPoint");
    // Sets a function that is called repeatedly while a finger drags, with the place where the drag began, in pixels.
    c.Function("SetPanLeftCallbackFunc", &Self::SetPanLeftCallbackFunc);
    // Sets the lower left area of the screen in which taps go through the screens of AddExcludeOnVGUIModuleList, as parts of
    // width and height.
    c.Function("SetJoyStickUIPenetrateArea", &Self::SetJoyStickUIPenetrateArea);
    c.Function("Release", &Self::Release);
});
