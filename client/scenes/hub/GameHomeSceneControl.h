#pragma once

#include "client/scenes/hub/TappedScene.h"

class Collider;

// The player's home: the player, who stands there, and things that can be tapped. What they do is the scripts' part.
class GameHomeSceneControl final : public TappedNameScene {
public:
    GameHomeSceneControl() : TappedNameScene(false) {}

    static GameHomeSceneControl* GetInst() { return s_Instance.Get(); }  // the home that was created last; may be nothing
    static inline bool isFirstEnterHome = true;                          // for scripts; set to true at each return to the launcher

    // Creates the player at the origin of m_OwnHeroRoot, in place of a former one. The scale is in percent. nickName
    // and bornPos are ignored.
    void CreateHomePlayer(const std::string& resName, int scale, int playerId, const std::string& nickName, const Vector3& bornPos);
    void ReleaseObj();  // removes the player, and takes all characters out of the ShadowProjector
    // Lets the player cast a shadow, and nobody else: call this when others have been added to the ShadowProjector.
    void ResetModelShadowCaster();
    // Sets whether things can be tapped and whether names are shown; with includePlayer, also whether the player is shown.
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
    std::vector<Ref<Collider>> m_HiddenThings;  // disabled by SetCanHideObjShowState
};
