// How dolls get their models and part with them.
#include "client/actors/dolls/DollControl.h"

#include "client/actors/ActorSpawner.h"
#include "client/actors/EffectSpawner.h"
#include "client/actors/VantorActorCtrl.h"
#include "client/actors/dolls/RTCameraCtrl.h"
#include "client/assets/ResourceManager.h"
#include "client/assets/packs/AssetBundleModule.h"
#include "client/scripting/Util.h"
#include "engine/base/Format.h"
#include "engine/log/Log.h"
#include "engine/log/ScriptError.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/Layers.h"
#include "engine/physics/BoxCollider.h"

#include <cmath>

namespace {

constexpr int FormationId = 1, ForceId = 1;
// CallLater queues a waiting callback under this name, and CloseRequest cancels it by the same
// name.
constexpr const char* ArrivalCall = "Model arrived";
constexpr float GoldSeconds = 2;

}  // namespace

// --- Making one ---

DollControl* DollControl::Make(const std::string& name, Transform* parent) {
    SceneObject* const object = SceneObject::Create(name);
    auto* const doll = object->AddComponent<DollControl>();
    doll->m_DollObj = object;
    object->GetTransform().SetParent(parent, false);
    return doll;
}

void DollControl::Describe(const std::string& modelName, int modelScale, DollTypeEnum type, bool isUIShow) {
    ModelName = modelName;
    DollType = type;
    ModelScale = modelScale;
    IsUIShow = isUIShow;
}

// Places the doll before it asks for the model, because RequestModel reads the doll's position and
// yaw to say where the model is to be made. With bUseRTCamera, the id of the new doll is the key
// by which its camera is found again later.
DollControl* DollControl::CreateDollAsync(const std::string& sModelName, int iModelScale, const std::string& sObjName, Transform* kParent,
                                          const Vector3& kLocalPos, const Vector3& kLocalEuler, DollTypeEnum eDollType, bool bAddNavAgent,
                                          bool _bIsUIShow, bool bAddCollider, const LoadOkAction& _ModelObjLoadOkAction, bool bUseRTCamera,
                                          int iRTWidth, int iRTHeight) {
    DollControl* const doll = Make(sObjName, kParent);
    Transform& place = doll->GetTransform();
    if (bUseRTCamera) {
        SceneObject* const camera = RTCameraCtrl::GetRTCamreaObj(doll->Id());
        if (camera && !kParent)
            place.SetParent(&camera->GetTransform());
        doll->SetRTWidthAndHeight(iRTWidth, iRTHeight);
    }
    place.SetLocalPosition(kLocalPos);
    place.SetLocalEulerAngles(kLocalEuler);
    // Percent to factor: an iModelScale of 150 gives 1.5 on each axis.
    const float scale = static_cast<float>(iModelScale) / 100;
    place.SetLocalScale({scale, scale, scale});

    // Has to come before RequestModel, which asks for nothing while the name is empty or the type
    // is None.
    doll->Describe(sModelName, iModelScale, eDollType, _bIsUIShow);
    doll->RequestModel(_bIsUIShow, _ModelObjLoadOkAction);
    // This is the layer of the doll's own object. The model gets its layer in OnModelArrived.
    if (eDollType == DollTypeEnum::UIShowRt)
        doll->GetSceneObject().SetLayer(Layers::Number("UIRT"));
    else if (_bIsUIShow)
        doll->GetSceneObject().SetLayer(Layers::UI);
    if (bAddNavAgent)
        doll->AddNavAgentAndCollider(bAddCollider);
    return doll;
}

DollControl* DollControl::CreateDoll(const std::string& sModelName, int iModelScale, const std::string& sObjName, Transform* kParent,
                                     DollTypeEnum eDollType, bool bAddNavAgent, bool _bIsUIShow, bool bAddCollider) {
    DollControl* const doll = Make(sObjName, kParent);
    doll->GetTransform().SetLocalPosition({});
    doll->Describe(sModelName, iModelScale, eDollType, _bIsUIShow);
    if (doll->WantsModel()) {
        // The model is made at the origin, facing along z (sine 0, cosine 1, so a yaw of 0).
        // AlignModel then moves it to the doll within the same call.
        doll->TakeActor(ActorSpawner::LoadPrefabSyncAndCreateActorCtrl(FormationId, ForceId, 0, 0, 0, 1, 0, sModelName, iModelScale));
        doll->AlignModel();
    }
    doll->GetSceneObject().SetLayer(Layers::UI);
    if (_bIsUIShow)
        Util::SetLayer(doll->ModelObj(), Layers::UI);
    if (bAddNavAgent)
        doll->AddNavAgentAndCollider(bAddCollider);
    return doll;
}

// --- Its model ---

void DollControl::RequestModel(bool forScreen, const LoadOkAction& action) {
    if (!WantsModel())
        return;
    const Vector3 position = GetTransform().Position();
    // The spawner takes the direction as sine and cosine: a yaw of 90 degrees becomes 1 and 0.
    const float yaw = GetTransform().LocalEulerAngles().y * Math::DegreesToRadians;
    // Kept apart from ModelName, which other code can change before the template is given back. It
    // is set before the call below, since the model may arrive inside that call.
    m_UsedModel = ModelName;
    m_UsedSince = ResourceManager::Generation();
    m_IsAsking = true;
    const int id = ActorSpawner::LoadPrefabAsyncAndCreateActorCtrl(
        FormationId, ForceId, position.x, position.y, position.z, std::sin(yaw), std::cos(yaw), ModelName, ModelScale,
        {this, [this, forScreen, action](VantorActorCtrl* actor) { OnModelArrived(actor, forScreen, action); }});
    // If the model arrived inside the call, OnModelArrived has cleared the flag already, and the
    // number is dropped: the request is over. Storing it would make IsLoading report a model that
    // is already there.
    if (std::exchange(m_IsAsking, false))
        m_LoadCallBackID = id;
}

void DollControl::OnModelArrived(VantorActorCtrl* actor, bool forScreen, const LoadOkAction& action) {
    const bool isAtOnce = std::exchange(m_IsAsking, false);  // true: the model was already loaded, so this runs inside RequestModel
    m_LoadCallBackID = 0;
    // The actor is null when loading failed. The doll then stays without a model, but the callback
    // still runs.
    TakeActor(actor);
    // A Release that found no model left this mark. Now that there may be one, Release runs again
    // to give it back, and the callback is skipped.
    if (std::exchange(m_ReleasePending, false))
        return Release();
    if (m_ModelObj && DollType == DollTypeEnum::UIShowRt)
        MakePicture();
    else if (m_ModelObj && forScreen)
        SetLayerID("UI");
    // The caller doesn't have the doll yet, so the callback waits until CreateDollAsync has returned.
    if (isAtOnce)
        return CallLater(ArrivalCall, 0, [this, action] { action(this); });
    // An exception from the callback is logged here and doesn't travel on into the code that
    // delivered the model.
    try {
        action(this);
    } catch (const std::exception& error) {
        LogException(error, "in what was to follow a model's arrival");
    }
}

void DollControl::Hold(VantorActorCtrl* actor) {
    m_ActorCtrl = actor;
    // The turn tells whether the pooled actor is still this doll's. An actor taken at turn 4 that
    // now reports 5 has been lost, even though the reference to it still works.
    m_Turn = actor ? actor->Turn() : 0;
}

void DollControl::LetGoOfLost() {
    if (m_ActorCtrl && m_ActorCtrl->Turn() != m_Turn)
        ForgetModel();
}

void DollControl::TakeActor(VantorActorCtrl* actor) {
    Hold(actor);
    if (!actor)
        return;
    m_ModelObj = &actor->GetSceneObject();
    m_AniCtrl = m_ModelObj->GetComponentInChildren<Animation>();
    // SetModelActive may have been called, or the doll switched off, while the model was loading.
    // This applies that state to the new model.
    ShowModel();
}

void DollControl::TryReCreateDoll(const std::string& sModelName, int iModelScale, const LoadOkAction& _ModelObjLoadOkAction) {
    // The order matters. A request under way is closed first, so that DeleteModel then gives back
    // only the use that belongs to a finished one. The new name is set last. With false below, the
    // new model is put into a screen layer only for a doll of type UIShowRt.
    CloseRequest();
    DeleteModel();
    ModelName = sModelName;
    ModelScale = iModelScale;
    RequestModel(false, _ModelObjLoadOkAction);
}

VantorActorCtrl* DollControl::ActorCtrl() {
    LetGoOfLost();
    // There can be a model object without a known actor. The component is then looked up and held
    // with its present turn.
    if (!m_ActorCtrl && m_ModelObj) {
        Hold(m_ModelObj->GetComponent<VantorActorCtrl>());
        if (m_ActorCtrl)
            Log::Info(Format("### m_ActorCtrl:{0},ModelObj:{1}", m_ActorCtrl.Id(), m_ModelObj.Id()));
        else
            Log::Error("Can't find Component 'VantorActorCtrl'");
    }
    return m_ActorCtrl.Get();
}

Animation* DollControl::AniCtrl() const { return m_AniCtrl.Get(); }

bool DollControl::IsLoading() const { return m_LoadCallBackID && Ref(AssetBundleModule::GetInst())->HasTemplate(ModelName); }

void DollControl::SetActorCtrl(VantorActorCtrl* actor) {
    if (!m_ActorCtrl)
        Hold(actor);
}

// --- Its end ---

void DollControl::CloseRequest() {
    // The model may have arrived already while its callback still waits for the next call. That
    // callback must not run for a doll that is being released.
    CancelCalls(ArrivalCall);
    // Without an open request, the use belongs to the model the doll has now, and DeleteModel
    // gives it back.
    if (m_LoadCallBackID)
        GiveBackUse();
}

// Releases the template only once, for this doll: others may use the same one.
void DollControl::GiveBackUse() {
    // Emptying the name makes a second call do nothing, so each path that ends a doll may call
    // this.
    const std::string name = std::exchange(m_UsedModel, {});
    const int request = std::exchange(m_LoadCallBackID, 0);
    if (!name.empty())
        ResourceManager::EndUse(name, m_UsedSince, request);
}

// Makes the model ready for a scene again, for whoever gets it next.
void DollControl::RestoreModel() {
    if (!m_ModelObj)
        return;
    // These are the cases in which the model was put into another layer. The caller makes sure
    // that m_ActorCtrl is set.
    if (IsUIShow || DollType == DollTypeEnum::UIShowRt || m_ModelObj->Layer() == Layers::Number("ShadowCaster"))
        m_ActorCtrl->ReturnToScene();
    if (auto* const collider = m_ModelObj ? m_ModelObj->GetComponentInChildren<BoxCollider>(true) : nullptr)
        collider->GetSceneObject().SetActive(true);
}

void DollControl::ForgetModel() {
    m_ActorCtrl = nullptr;
    m_AniCtrl = nullptr;
    m_ModelObj = nullptr;
    // A doll that hid its old model shows the next one, unless SetModelActive(false) is called
    // again. m_UsedModel isn't cleared here, because the template still has to be given back.
    m_IsModelActive = true;
}

void DollControl::DeleteModel() {
    LetGoOfLost();
    // The local reference keeps hold of the actor, since ForgetModel clears the member. Forgetting
    // comes before releasing, so that code called by the release finds a doll without a model.
    if (const Ref<VantorActorCtrl> actor = m_ActorCtrl) {
        RestoreModel();
        ForgetModel();
        Attempt([&actor] { actor->Release(); });  // a script's release function may throw, and other dolls are to be released, too
    }
    // While a request is open, m_UsedModel names the template of that request, which has to stay
    // in use.
    if (!m_LoadCallBackID)
        GiveBackUse();  // also when the model was destroyed with its pool
}

void DollControl::Release() {
    CloseRequest();
    LetGoOfLost();
    if (DollType == DollTypeEnum::UIShowRt)
        ReleasePicture();
    // Read before DeleteModel, which clears the reference.
    const bool hasModel = static_cast<bool>(m_ActorCtrl);
    DeleteModel();
    if (!hasModel) {
        m_ReleasePending = true;
        return;
    }
    // With type None, WantsModel stays false, so a later TryReCreateDoll requests nothing.
    DollType = DollTypeEnum::None;
    ModelName.clear();
    Destroy(m_DollObj.Get());
    m_DollObj = nullptr;
}

void DollControl::End() {
    Release();
    // Release has cleared m_DollObj if there was a model. This line is for the doll that had none
    // and so kept its object.
    Destroy(m_DollObj.Get());
}

void DollControl::Die(bool bTreasure) {
    LetGoOfLost();
    if (const Ref<VantorActorCtrl> actor = m_ActorCtrl) {
        const Vector3 place = actor->GetTransform().Position();
        // The dying actor finds its own way back to the pool. If the doll still held it, the
        // release in OnDestroyed would take it back in the middle of its death clip.
        ForgetModel();
        // The name and generation are copied into the callback because the doll is gone by the
        // time it runs.
        if (const std::string name = std::exchange(m_UsedModel, {}); !name.empty())  // the pool has to stay until the death clip has ended
            actor->WhenReleased({actor.Get(), [name, since = m_UsedSince] { ResourceManager::EndUse(name, since, 0); }});
        actor->Die(bTreasure ? "" : "BCommon_Die_01");
        if (bTreasure)
            EffectSpawner::PlayEffectOnPosition("BCommon_Box_Gold", place.x, place.y, place.z, GoldSeconds);
    }
    // A doll that is still loading also ends here: OnDestroyed closes its request.
    Destroy(m_DollObj.Get());
    m_DollObj = nullptr;
}

void DollControl::OnDestroyed() {
    if (IsEnabled())
        Release();
    else
        CloseRequest();
}

const Class<DollControl> DollControl::s_Class("DollControl", [](Builder<DollControl>& c) { c.Base<Behaviour>(); });
