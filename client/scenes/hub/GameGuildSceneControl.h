#pragma once

#include "client/scenes/hub/TappedScene.h"

#include <map>
#include <optional>

// The guild's hall, where its members walk about: the player himself by joystick, others as scripts say, or by themselves from one
// point of interest to the next. Who they are and what they say is the scripts' part.
//
// Scripts get the farthest object under a tap. So a floor that can be tapped hides all who stand on it.
class GameGuildSceneControl final : public TappedNameScene {
public:
    GameGuildSceneControl() : TappedNameScene(true) {}

    static GameGuildSceneControl* GetInst() { return s_Instance.Get(); }  // the last one that was shown; may be none

    // --- Members ---

    // Removes the member who had this number before. The height of the name over the head is in hundredths.
    void CreateOtherPlayer(const std::string& resName, int scale, int playerId, const std::string& nickName, const Vector3& bornPos,
                           bool randomWalk, int hpOffsetY, bool isOwnPlayer);
    void RemoveOnePlayer(int playerId);
    void RemoveAllPlayer();
    // Whether he sets out, to the ground nearest to there.
    bool OnePlayerGoto(int playerId, const Vector3& target);
    bool OnePlayerGotoObj(int playerId, SceneObject& target);
    void ModifyPlayerNickName(int playerId, const std::string& nickName);
    void SetOnePlayerHeadWord(int playerId, const std::string& word, float showSeconds, bool faceCamera);

    // Units a second. Speeds count for members who come later.
    float PlayerMoveSpeed = 8;
    float PlayerMoveAcceleration = 100;
    bool MoveIsUseTimeDelta = false;  // a step by joystick lasts as long as a frame, or always 0.018 seconds
    bool IsCanJoyStickUntilAutoGoto = true;  // the joystick is ignored during an automatic walk
    float PlayerMoveAniSpeed = 1;            // for scripts to remember

    // --- Points of interest ---

    void SetSceneObjPos(int key, Transform& place);  // the first one with a number stays
    std::optional<Vector3> GetSceneObjPos(int key) const;
    // Some ground near there.
    static std::optional<Vector3> RandomPoint(const Vector3& center, float range);

    void Release();  // all members, shadows and timers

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
