#pragma once

#include "client/scenes/hub/TappedScene.h"

#include <map>
#include <optional>

// The guild's hall, where its members walk about: the player by joystick, others as scripts say, or by themselves from one point
// of interest to the next. Who they are and what they say is the scripts' part. The scene needs a NavMeshSurface, on which they walk.
//
// Scripts get the farthest object under a tap. So if the floor has a collider, they get the floor, and not the member who stands on it.
class GameGuildSceneControl final : public TappedNameScene {
public:
    GameGuildSceneControl() : TappedNameScene(true) {}

    static GameGuildSceneControl* GetInst() { return s_Instance.Get(); }  // the hall that was shown last; may be nothing

    // --- Members ---

    // Adds a member, in place of one who has this number already. hpOffsetY lifts the name, in hundredths of a unit at a scale of 100.
    // With randomWalk, the member walks about between the places of SetSceneObjPos, unless it is the player's own character.
    void CreateOtherPlayer(const std::string& resName, int scale, int playerId, const std::string& nickName, const Vector3& bornPos,
                           bool randomWalk, int hpOffsetY, bool isOwnPlayer);
    void RemoveOnePlayer(int playerId);
    void RemoveAllPlayer();
    // Sends the member to the ground nearest to the target. Returns false when no walk begins, for instance because the
    // member is there already.
    bool OnePlayerGoto(int playerId, const Vector3& target);
    bool OnePlayerGotoObj(int playerId, SceneObject& target);
    void ModifyPlayerNickName(int playerId, const std::string& nickName);
    // Shows words over the member's head for so many seconds.
    void SetOnePlayerHeadWord(int playerId, const std::string& word, float showSeconds, bool faceCamera);

    // In units a second. A changed speed only counts for members who are created later.
    float PlayerMoveSpeed = 8;
    // In units per second squared. A change only counts for members who are created later.
    float PlayerMoveAcceleration = 100;
    // Whether the joystick moves the player equally fast at every frame rate. If not, each frame counts as 0.018 seconds.
    // A change only counts for a player who is created later.
    bool MoveIsUseTimeDelta = false;
    // Whether the joystick is ignored during an automatic walk. Only counts for a player who is created later.
    bool IsCanJoyStickUntilAutoGoto = true;
    float PlayerMoveAniSpeed = 1;            // only kept for scripts

    // --- Points of interest ---

    void SetSceneObjPos(int key, Transform& place);  // adds a place for members who walk about by themselves, unless this key has one
    std::optional<Vector3> GetSceneObjPos(int key) const;  // returns where the place with this key is, if there is one
    // Returns a random point on the ground, at most the range plus 1 unit away from the center, if it finds one.
    static std::optional<Vector3> RandomPoint(const Vector3& center, float range);

    void Release();  // removes all members, shadows and timers

    void OnCreated() override { s_Instance = this; }
    void OnEnabled() override;
    void OnDestroyed() override;

private:
    static const Class<GameGuildSceneControl> s_Class;

    const RayHit& Told(const std::vector<RayHit>& hits) const override { return hits.back(); }

    PlayerMoveController* Find(int playerId) const;
    void WalkAbout(PlayerMoveController& player);

    static inline Ref<GameGuildSceneControl> s_Instance;
    static inline float s_WanderRadius = 3;

    Ref<Transform> m_OtherHeroRoot;
    std::map<int, Ref<PlayerMoveController>> m_PlayerCtrls;
    std::map<int, Ref<Transform>> m_SceneObjs;
};
