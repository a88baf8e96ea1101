// Where dolls stand, and their models with them.
#include "client/actors/dolls/DollControl.h"

#include "client/scripting/Util.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/object/Layers.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/ui/RectTransform.h"

void DollControl::AddNavAgentAndCollider(bool addCollider) {
    // An agent that is there already is used again, so a second call only repeats the settings.
    m_NavAgent = GetSceneObject().GetOrAddComponent<NavMeshAgent>();
    m_NavAgent->SetRadius(0.1f);
    m_NavAgent->SetAvoidanceQuality(ObstacleAvoidance::None);
    if (!addCollider)
        return;
    constexpr float Height = 1.7f;
    auto* const collider = GetSceneObject().GetOrAddComponent<CapsuleCollider>();
    collider->SetRadius(0.5f);
    collider->SetHeight(Height);
    // The centre is at half the height, 0.85, so the capsule reaches from the doll's origin up to
    // 1.7.
    collider->SetCenter({0, Height / 2, 0});
}

NavMeshAgent* DollControl::NavAgent() const { return m_NavAgent.Get(); }

void DollControl::AlignModel() {
    LetGoOfLost();
    if (IsCustomCtrlModel || !m_ModelObj)
        return;
    const Transform& doll = GetTransform();
    Transform& model = m_ModelObj->GetTransform();
    // The position is copied in world space, but rotation and scale as local values. The model
    // hangs below its pool's root, so a turn or scale of the doll's parent isn't passed on to it.
    model.SetPosition(doll.Position());
    model.SetLocalRotation(doll.LocalRotation());
    model.SetLocalScale(doll.LocalScale());
}

void DollControl::WarpAgent(const Vector3& position) {
    if (m_NavAgent)
        m_NavAgent->Warp(position);
}

void DollControl::SetBornPos(const Vector3& kPos, float fYaw) {
    GetTransform().SetPosition(kPos);
    GetTransform().SetRotation(Quaternion::Euler(0, fYaw, 0));
    // The agent keeps a position of its own and has to be told of the jump.
    WarpAgent(kPos);
}

void DollControl::SetPosRot(const Vector3& kPos, const Quaternion& kRot, bool bStopAgent) {
    // Switched off before the move, so that the agent has no part in it. In the other case it is
    // switched on after the move and then warped to the new place.
    if (m_NavAgent && bStopAgent)
        m_NavAgent->SetEnabled(false);
    GetTransform().SetPosition(kPos);
    GetTransform().SetLocalRotation(kRot);
    AlignModel();
    if (m_NavAgent && !bStopAgent) {
        m_NavAgent->SetEnabled(true);
        WarpAgent(kPos);
    }
}

void DollControl::SetPosRotScale(const Vector3& kPos, const Quaternion& kRot, const Vector3& kScale) {
    GetTransform().SetPosition(kPos);
    GetTransform().SetLocalRotation(kRot);
    GetTransform().SetLocalScale(kScale);
    AlignModel();
    WarpAgent(kPos);
}

void DollControl::SetRot(const Vector3& kEuler) {
    GetTransform().SetLocalEulerAngles(kEuler);
    AlignModel();
}

// Adds to the present position: two calls with (1, 0, 0) move the doll by 2. The model follows in
// OnLateFrame.
void DollControl::SetPosOffset(const Vector3& kOffset) { GetTransform().SetPosition(kOffset + GetTransform().Position()); }

void DollControl::StandInScreen(const Vector3& anchoredPosition) {
    RectTransform& place = RectTransform::OfOrMake(GetSceneObject());
    // Without a RectTransform on the parent, nothing is copied, and the anchored position isn't
    // set either.
    if (const RectTransform* const parent = RectTransform::Of(place.Parent())) {
        place.SetAnchors(parent->AnchorMin(), parent->AnchorMax());
        place.SetOffsetMax(parent->OffsetMax());
        place.SetOffsetMin(parent->OffsetMin());
        place.SetPivot(parent->Pivot());
        place.SetSizeDelta(parent->SizeDelta());
        // Comes last, because setting offsets and size also shifts the anchored position.
        place.SetAnchoredPosition3D(anchoredPosition);
    }
    AlignModel();  // else a model that is there already would be drawn at its old place in this frame
}

void DollControl::SetCustomCtrlModel(bool bCustom, bool bSyncNow) {
    IsCustomCtrlModel = bCustom;
    if (!bSyncNow || !m_ModelObj)
        return;
    Transform& doll = GetTransform();
    Transform& model = m_ModelObj->GetTransform();
    // One of the two moves to where the other stands. With the doll at x = 3 and the model at x =
    // 0, bCustom puts the model at 3; without bCustom, the doll goes to 0 and its agent is warped
    // there.
    Transform& comes = bCustom ? model : doll;
    const Transform& stays = bCustom ? doll : model;
    comes.SetPosition(stays.Position());
    comes.SetRotation(stays.Rotation());
    if (!bCustom)
        WarpAgent(model.Position());
}

void DollControl::SetModelActive(bool bActive) {
    // Remembered even when there is no model yet; TakeActor applies it once one arrives.
    m_IsModelActive = bActive;
    ShowModel();
}

void DollControl::ShowModel() {
    LetGoOfLost();
    // Needed because the model isn't a child of the doll: switching off the doll or one of its
    // parents wouldn't hide it by itself.
    if (m_ModelObj)
        m_ModelObj->SetActive(m_IsModelActive && GetSceneObject().IsActiveInHierarchy());
}

void DollControl::SetLayerID(int iLayer) {
    // Stored even without a model, since the camera of the picture takes its mask from here.
    m_LayerMask = Layers::MaskOfNames({Layers::Name(iLayer)});
    Util::SetLayer(m_ModelObj.Get(), iLayer);
}

void DollControl::SetLayerID(std::string_view sLayerName) { SetLayerID(Layers::Number(sLayerName)); }
