#pragma once

#include "client/scenes/hub/TappedScene.h"

class Collider;

// The player's home: he himself, who stands there, and things that can be tapped. What they do is the scripts' part.
class GameHomeSceneControl final : public TappedNameScene {
public:
    GameHomeSceneControl() : TappedNameScene(false) {}

    static GameHomeSceneControl* GetInst() { return s_Instance.Get(); }  // the last one that was made; may be none
    static inline bool isFirstEnterHome = true;                          // for scripts to remember, until the next login

    // In place of the one who was there, at the origin of his root. Name and place are for other scenes.
    void CreateHomePlayer(const std::string& resName, int scale, int playerId, const std::string& nickName, const Vector3& bornPos);
    void ReleaseObj();  // the player and his shadow
    // Only the player casts a shadow again, after others did.
    void ResetModelShadowCaster();
    // Whether things can be tapped and names are seen, and the player if included.
    void SetCanHideObjShowState(bool show, bool includePlayer);

    void OnCreated() override { s_Instance = this; }
    void OnDisabled() override;

private:
    static const Class<GameHomeSceneControl> s_Class;

    const RayHit& Told(const std::vector<RayHit>& hits) const override { return hits.front(); }
    DollControl* HomePlayer() const;
    void OnHomePlayerLoaded(DollControl* doll);

    static inline Ref<GameHomeSceneControl> s_Instance;

    Ref<Transform> m_OwnHeroRoot, m_SceneObjsRoot;
    Ref<PlayerMoveController> m_HomePlayerCtrl;
    std::vector<Ref<Collider>> m_HiddenThings;  // that can't be tapped now
};
