/*
 * Turns what fingers do on the screen into turns of rotateGameObject about its vertical axis. Two
 * recognizers live while the component is enabled: one reports that a touch enters or exits, the
 * other reports drags. They work together through canRotate, which a touch sets when its ray hits
 * the right collider, an exit clears, and a drag reads before it turns anything. The order in
 * which OnEnabled adds them to Fingrid therefore matters.
 */
#include "client/actors/dolls/PelokinRotateController.h"

#include "client/ui/gestures/FGAnyTouchRecognizer.h"
#include "client/ui/gestures/FGPanRecognizer.h"
#include "client/ui/gestures/Fingrid.h"
#include "client/ui/panels/UIManager.h"
#include "engine/draw/Camera.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/physics/Physics.h"

namespace {

// Negative, so a drag of 100 pixels to the right turns the object by -40 degrees.
constexpr float DegreesPerPixel = -0.4f;

std::optional<RayHit> HitBelow(Vector2 point, const Camera& camera) { return Physics::Raycast(camera.ScreenPointToRay(point)); }

// Compares the direct parent only: a collider on the thing itself, or two levels below it, doesn't
// count. An unset thing matches nothing.
bool IsPartOf(const RayHit& hit, const Ref<SceneObject>& thing) { return thing && hit.Object->Parent() == thing.Get(); }

}  // namespace

void PelokinRotateController::OnEnabled() {
    anyTouchRecognizer = std::make_shared<FGAnyTouchRecognizer>(FGRect::Anywhere());
    anyTouchRecognizer->onEnteredEvent.Add(this, &PelokinRotateController::OnTouchEntered);
    anyTouchRecognizer->onExitedEvent.Add(this, &PelokinRotateController::OnTouchExited);
    // Added first, so that OnTouchExited comes before OnPanRecognized. When one of two fingers lifts, FGPanRecognizer reports the
    // last movement once more: that mustn't turn the monster again.
    Fingrid::addGestureRecognizer(anyTouchRecognizer);
    panRecognizer = std::make_shared<FGPanRecognizer>(0.5f);
    panRecognizer->gestureRecognizedEvent.Add(this, &PelokinRotateController::OnPanRecognized);
    Fingrid::addGestureRecognizer(panRecognizer);
}

void PelokinRotateController::OnDisabled() {
    Fingrid::removeGestureRecognizer(panRecognizer);
    Fingrid::removeGestureRecognizer(anyTouchRecognizer);
}

void PelokinRotateController::OnTouchEntered(FGAnyTouchRecognizer* touch) {
    const Camera* const camera = Camera::Main();
    if (!camera)
        return;
    if (const auto hit = HitBelow(touch->touchLocation(), *camera)) {
        // With |=, a second finger that lands beside the monster doesn't take away what the first
        // one allowed.
        canRotate |= IsPartOf(*hit, rotateGameObject);
        // What the main camera hits decides, even if it isn't the monster: a collider in front
        // keeps the user interface's camera from being asked.
        return;
    }
    const UIManager* const ui = CanUICamera ? UIManager::GetInst() : nullptr;
    const Camera* const uiCamera = ui ? ui->UICamera() : nullptr;
    if (!uiCamera)
        return;
    if (const auto hit = HitBelow(touch->touchLocation(), *uiCamera))
        canRotate |= IsPartOf(*hit, rotateGameObject) || IsPartOf(*hit, RTTextureObj);
}

// One exit is enough to stop the turning, even with another finger still down; after that, a new
// touch has to hit the monster.
void PelokinRotateController::OnTouchExited(FGAnyTouchRecognizer*) { canRotate = false; }

void PelokinRotateController::OnPanRecognized(FGPanRecognizer* pan) {
    if (!pan->isOnVGUI && canRotate && rotateGameObject)
        rotateGameObject->GetTransform().Rotate({0, DegreesPerPixel * pan->deltaTranslation.x, 0});
}

const Class<PelokinRotateController> PelokinRotateController::s_Class("PelokinRotateController", [](Builder<PelokinRotateController>& c) {
    c.Base<Behaviour>();
    c.Field("rotateGameObject", &PelokinRotateController::rotateGameObject);
    c.Field("RTTextureObj", &PelokinRotateController::RTTextureObj);
    c.Field("CanUICamera", &PelokinRotateController::CanUICamera);
});
