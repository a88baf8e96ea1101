/*
 * Turns one finger's drag into an element's movement and into script callbacks. The begin hook
 * claims the finger and records two starting points, the element's and the finger's. Each later
 * drag event places the element from these two, then looks for an object under the finger and
 * reports it only if it differs from the last one. The claim lasts until the drag ends or the
 * component is disabled.
 */
#include "client/ui/controls/UIDragCtrl.h"

#include "client/ui/panels/PanelManager.h"
#include "client/ui/panels/UIManager.h"
#include "engine/draw/Camera.h"
#include "engine/events/PointerEvent.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/physics/Collider2D.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Physics2D.h"
#include "engine/ui/RectTransform.h"

void UIDragCtrl::OnCreated() { FindViewport(); }

void UIDragCtrl::OnBeginDrag(PointerEvent& event) {
    // Comes before the finger check, so a second finger's drag doesn't count as a click either.
    event.IsEligibleForClick = false;
    if (!IsFirst(event)) {
        event.DraggedObject = nullptr;  // else this finger would drag the element once the first one has lifted
        return;
    }
    m_Finger = event.PointerId;
    FindViewport();
    PressOffset = PlaceOf(event, event.Position - event.Delta).value_or(Vector2());  // without this movement: OnDrag adds it
    if (const RectTransform* const element = RectTransform::Of(&GetTransform()))
        BeginPosition = element->AnchoredPosition();
    OnDragBegin(FstParam);
}

void UIDragCtrl::OnDrag(PointerEvent& event) {
    const auto place = IsFirst(event) ? PlaceOf(event, event.Position) : std::nullopt;
    if (!place)
        return;
    // Computed from the start, not summed up from steps, so a skipped event loses no distance.
    // Example: the element began at (50, 20), the finger at (10, 10); with the finger now at (40,
    // 10), the element goes to (80, 20).
    if (RectTransform* const element = RectTransform::Of(&GetTransform()))
        element->SetAnchoredPosition(BeginPosition + *place - PressOffset);
    const Ref<Transform> found = Sweep(event.Position);
    if (found.IsSame(SweptObject))
        return;
    // Stored before the callback: if the script disables this component, the reset in OnDisabled
    // isn't overwritten afterwards.
    SweptObject = found;
    OnSweepObject(FstParam, found.Get());
}

void UIDragCtrl::OnEndDrag(PointerEvent& event) {
    if (!IsFirst(event))
        return;
    m_Finger.reset();
    // Cleared without an OnSweepObject call. The next drag reports an object again even if it is
    // the one found last.
    SweptObject = nullptr;
    OnDragEnd(FstParam);
}

// Disabling the component during a drag doesn't call OnDragEnd.
void UIDragCtrl::OnDisabled() {
    m_Finger.reset();
    SweptObject = nullptr;
}

// While no finger is claimed, the event's id is compared with itself, so any finger passes. Once
// finger 0 is claimed, finger 1 fails.
bool UIDragCtrl::IsFirst(const PointerEvent& event) const { return m_Finger.value_or(event.PointerId) == event.PointerId; }

// Also called when a drag begins: the component may have been created before the user interface.
void UIDragCtrl::FindViewport() {
    // A Viewport that is already set is kept. While there is neither one nor a canvas, PlaceOf has
    // no value and OnDrag does nothing.
    SceneObject* const canvas = UIManager::UICanvasObj();
    if (!Viewport && canvas)
        Viewport = RectTransform::Of(&canvas->GetTransform());
}

std::optional<Vector2> UIDragCtrl::PlaceOf(const PointerEvent& event, Vector2 onScreen) const {
    return Viewport ? Viewport->ScreenToLocalPoint(onScreen, event.PressCamera.Get()) : std::nullopt;
}

Camera* UIDragCtrl::RayCamera() const { return UseUICamera ? PanelManager::UICamera() : Camera::Main(); }

Transform* UIDragCtrl::Sweep(Vector2 screenPoint) const {
    const Camera* const camera = RayCamera();
    if (!camera)
        return nullptr;
    if (UseUICamera) {
        const Collider2D* const area = Physics2D::OverlapPoint(static_cast<Vector2>(camera->ScreenToWorldPoint(screenPoint)), SweepLayer);
        return area ? &area->GetTransform() : nullptr;
    }
    // In world units along the ray: colliders farther away aren't found.
    constexpr float Farthest = 1000;
    const auto hit = Physics::Raycast(camera->ScreenPointToRay(screenPoint), Farthest, SweepLayer);
    return hit ? &hit->Object->GetTransform() : nullptr;
}

const Class<UIDragCtrl> UIDragCtrl::s_Class("UIDragCtrl", [](Builder<UIDragCtrl>& c) {
    c.Base<Behaviour>();
    c.Field("SweepLayer", &UIDragCtrl::SweepLayer);
    c.Field("Viewport", &UIDragCtrl::Viewport);
    c.Field("UseUICamera", &UIDragCtrl::UseUICamera);
    c.Variable("BeginPosition", &UIDragCtrl::BeginPosition);
    c.Variable("FstParam", &UIDragCtrl::FstParam);
    c.Variable("OnDragBegin", &UIDragCtrl::OnDragBegin);
    c.Variable("OnSweepObject", &UIDragCtrl::OnSweepObject);
    c.Variable("OnDragEnd", &UIDragCtrl::OnDragEnd);
    c.Property("RayCamera", &UIDragCtrl::RayCamera);
    c.Function("OnBeginDrag", &UIDragCtrl::OnBeginDrag);
    c.Function("OnDrag", &UIDragCtrl::OnDrag);
    c.Function("OnEndDrag", &UIDragCtrl::OnEndDrag);
});
