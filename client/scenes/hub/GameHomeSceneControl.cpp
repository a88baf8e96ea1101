/*
 * Manages the single character in the player's home and the switch that hides the home's things
 * from taps. CreateHomePlayer removes a former player and starts a new doll; the rest of the setup
 * waits for OnHomePlayerLoaded, as collider and shadow need the model. SetCanHideObjShowState
 * notes the colliders it disables, and OnDisabled uses that list to enable them again.
 */
#include "client/scenes/hub/GameHomeSceneControl.h"

#include "client/actors/BubbleInfo.h"
#include "client/scenes/ShadowProjector.h"
#include "client/scenes/hub/PlayerMoveController.h"
#include "engine/object/Class.h"
#include "engine/physics/BoxCollider.h"

#include <utility>

void GameHomeSceneControl::CreateHomePlayer(const std::string& resName, int scale, int playerId, const std::string&, const Vector3&) {
    // Must run before m_HomePlayerCtrl is overwritten below, as ReleaseObj finds the former player
    // through it. On the first call it does nothing.
    ReleaseObj();
    DollControl* const doll = AddDoll(resName, scale, "OwnPlayer", m_OwnHeroRoot.Get(), DollTypeEnum::Player, false, false, false, {},
                                      {this, &GameHomeSceneControl::OnHomePlayerLoaded});
    m_HomePlayerCtrl = doll->GetSceneObject().GetOrAddComponent<PlayerMoveController>();
    m_HomePlayerCtrl->PlayerID = playerId;
    m_HomePlayerCtrl->SetIsOwePlayer(true);
}

// Null without a controller, so callers needn't check for one themselves.
DollControl* GameHomeSceneControl::HomePlayer() const { return m_HomePlayerCtrl ? m_HomePlayerCtrl->PlayerDoll() : nullptr; }

void GameHomeSceneControl::OnHomePlayerLoaded(DollControl* doll) {
    if (!doll->ModelObj() || doll != HomePlayer())  // no such model, or another player has been created meanwhile
        return;
    m_HomePlayerCtrl->UpdateCapsuleCollider();
    // The PlayerMoveController's own collider has the box's height and centre now, and replaces it.
    if (auto* const box = doll->ModelObj()->GetComponentInChildren<BoxCollider>(true))
        box->GetSceneObject().SetActive(false);
    // Can't be done in CreateHomePlayer, where the model may not be there yet.
    ShadowProjector::AddShadowCasterList(doll->ModelObj(), true, true);
}

void GameHomeSceneControl::ReleaseObj() {
    if (!m_HomePlayerCtrl)
        return;
    ShadowProjector::RemoveAllShadowCasterList();
    RemovePlayer(*m_HomePlayerCtrl, false);
}

// While the model is still loading, this leaves the list empty; OnHomePlayerLoaded adds the player
// later.
void GameHomeSceneControl::ResetModelShadowCaster() {
    ShadowProjector::RemoveAllShadowCasterList();
    if (const DollControl* const doll = HomePlayer(); doll && doll->ModelObj())
        ShadowProjector::AddShadowCasterList(doll->ModelObj(), true, true);
}

void GameHomeSceneControl::SetCanHideObjShowState(bool show, bool includePlayer) {
    // Without includePlayer the model stays as it is, whether shown or hidden.
    if (DollControl* const doll = includePlayer ? HomePlayer() : nullptr)
        doll->SetModelActive(show);
    // Starts the list anew at each call, so hiding twice in a row gives no duplicates, and after
    // showing it stays empty.
    m_HiddenThings.clear();
    if (const Transform* const things = m_SceneObjsRoot ? m_SceneObjsRoot->Child(0) : nullptr)
        for (Component* const found : things->GetSceneObject().GetComponentsInChildren(Class<Collider>::Info())) {
            auto* const collider = static_cast<Collider*>(found);
            collider->SetEnabled(show);
            if (!show)
                m_HiddenThings.emplace_back(collider);
        }
    BubbleInfo::SetUICanvas3DObjShow(show);
}

// Undoes SetCanHideObjShowState for things and names: the player may leave their home while a screen covers it.
void GameHomeSceneControl::OnDisabled() {
    TappedScene::OnDisabled();
    // The exchange empties the list, so disabling the scene again doesn't enable colliders from an
    // earlier hiding. Things may have been destroyed since then, hence the check of each Ref.
    for (const Ref<Collider>& thing : std::exchange(m_HiddenThings, {}))
        if (thing)
            thing->SetEnabled(true);
    BubbleInfo::SetUICanvas3DObjShow(true);
}

const Class<GameHomeSceneControl> GameHomeSceneControl::s_Class("GameHomeSceneControl", [](Builder<GameHomeSceneControl>& c) {
    using Self = GameHomeSceneControl;
    c.Base<TappedNameScene>();
    c.Needed("m_OwnHeroRoot", &Self::m_OwnHeroRoot);     // the object at whose origin the player stands
    c.Saved("m_SceneObjsRoot", &Self::m_SceneObjsRoot);  // SetCanHideObjShowState enables or disables the colliders below its first child
    c.Function("GetInst", &Self::GetInst);
    c.Variable("isFirstEnterHome", &Self::isFirstEnterHome);
    c.Function("CreateHomePlayer", &Self::CreateHomePlayer);
    c.Function("ReleaseObj", &Self::ReleaseObj);
    c.Function("ResetModelShadowCaster", &Self::ResetModelShadowCaster);
    c.Function("SetCanHideObjShowState", &Self::SetCanHideObjShowState);
});
