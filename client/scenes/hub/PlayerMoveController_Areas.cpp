// The player's trigger collider, and the areas that the player enters.
#include "client/scenes/hub/PlayerMoveController.h"

#include "client/actors/dolls/DollControl.h"
#include "engine/object/Class.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/Rigidbody.h"

namespace {

constexpr const char* EventArea = "EventRootNode";

const SceneObject* ParentOf(const Collider& collider) {
    const Transform* const parent = collider.GetTransform().Parent();
    return parent ? &parent->GetSceneObject() : nullptr;
}

bool IsEventArea(const Collider& area) {
    const SceneObject* const parent = ParentOf(area);
    return parent && parent->Name() == EventArea;
}

}  // namespace

void PlayerMoveController::SetIsOwePlayer(bool isOwn) {
    m_IsOwnPlayer = isOwn;
    if (!isOwn)
        return;
    GetSceneObject().GetOrAddComponent<Rigidbody>()->SetFrozen(true);
    constexpr float Height = 1.7f;
    auto* const body = GetSceneObject().GetOrAddComponent<CapsuleCollider>();
    body->SetRadius(0.5f);
    body->SetHeight(Height);
    // Half the height, 0.85, puts the capsule's lower end at the object's origin.
    body->SetCenter({0, Height / 2, 0});
    body->SetIsTrigger(true);
}

void PlayerMoveController::UpdateCapsuleCollider() {
    // Without a model or its box, the capsule keeps its present size, so this has to be called
    // again once a model is there. The radius never changes here.
    const SceneObject* const model = m_IsOwnPlayer && m_PlayerDoll ? m_PlayerDoll->ModelObj() : nullptr;
    const auto* const box = model ? model->GetComponentInChildren<BoxCollider>(true) : nullptr;
    auto* const body = GetSceneObject().GetComponent<CapsuleCollider>();
    if (!box || !body)
        return;
    body->SetHeight(box->Size().y);
    body->SetCenter(box->Center());
}

bool PlayerMoveController::IsOwnModel(const Collider& collider) {
    // Only the direct parent is compared, so a collider deeper inside the model counts as an area.
    const SceneObject* const parent = ParentOf(collider);
    const auto isOf = [parent](DollControl* doll) { return doll && parent == doll->ModelObj(); };
    return parent && (isOf(PlayerDoll()) || (PetMoveCtrl && isOf(PetMoveCtrl->PlayerDoll())));
}

void PlayerMoveController::OnTriggerEnter(Collider& other) {
    if (m_IsOwnPlayer && !IsOwnModel(other))
        EnterAreaFunc(&other);
}

void PlayerMoveController::OnTriggerStay(Collider& other) {
    if (!m_IsOwnPlayer || !IsEventArea(other) || IsOwnModel(other))
        return;
    const Transform& area = other.GetTransform();
    // With 60 degrees, the front is a cone 120 degrees wide, its edge included. Heights count in
    // the angle, too.
    const bool isInFront = Angle(area.Forward(), GetTransform().Position() - area.Position()) <= ForwardHalfAngle;
    (isInFront ? m_BackReported : m_FrontReported) = false;
    // The line above has cleared the flag of the other side, so crossing over and back is reported
    // each time, but staying on one side only once.
    bool& isReported = isInFront ? m_FrontReported : m_BackReported;
    // StayAreaFunc is tested first: without a listener the side isn't marked as reported, and one
    // that is set later still hears of it.
    if (StayAreaFunc && !std::exchange(isReported, true))
        StayAreaFunc(&other, isInFront);
}

void PlayerMoveController::OnTriggerExit(Collider& other) {
    if (!m_IsOwnPlayer || IsOwnModel(other))
        return;
    // Lets the next entry report its side again, even if it is the same one.
    if (IsEventArea(other))
        m_FrontReported = m_BackReported = false;
    ExitAreaFunc(&other);
}
