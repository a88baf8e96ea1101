// What there is to see of the isle, and who isn't in view.
#include "client/scenes/isle/IsleOfConquestSceneControl.h"

#include "client/camera/paths/HeadLookCameraConfigObj.h"
#include "client/ui/gestures/FGPanRecognizer.h"
#include "client/ui/panels/UIManager.h"
#include "engine/draw/Camera.h"
#include "engine/draw/EditorOverlay.h"
#include "engine/math/Math.h"
#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"
#include "engine/physics/Physics2D.h"

#include <algorithm>

HeadLookCameraConfig& IsleOfConquestSceneControl::HeadLook() const { return *GetSceneObject().Need<HeadLookCameraConfigObj>().m_Config; }

// Gives nothing while there is no UIManager. SetPointerRot uses the result directly, so it may be
// called only while the UI exists.
Camera* IsleOfConquestSceneControl::UiCamera() const {
    const UIManager* const screens = UIManager::GetInst();
    return screens ? screens->UICamera() : nullptr;
}

// OnPan adds up its movements in m_CameraLookOffset, so writing the default offset there drops all
// of them at once. Needs an Instance, a HeadLookCamera and its config object.
void IsleOfConquestSceneControl::Lua_CameraFollowTarget(Transform* target) {
    Instance->GetSceneObject().Need<HeadLookCamera>().GlideTo(target);
    Instance->HeadLook().m_CameraLookOffset = Instance->m_DefaultLookOffset;
}

// --- Drags ---

void IsleOfConquestSceneControl::Lua_InitSceneBound(const std::vector<float>& points) {
    // Keeps the bound in the camera's axes as they are at this call. When the camera turns later,
    // m_Bound doesn't turn with it until scripts call this again; the raw points are kept so that
    // OnLateFrame can work the bound out anew.
    Instance->m_Bound = BoundOf(points);
    Instance->m_BoundPoints = points;
}

// Turns each point into the camera's axes and keeps the extremes. For a camera that isn't turned,
// the points {2, 5, 8, 1} give TopLeft (2, 0, 5) and BottomRight (8, 0, 1): the top has the
// greater z, because z is the way the camera looks. A last number without a partner is left out.
// OnPan puts its look point through the same InverseTransformVector, which is why the two can be
// compared.
IsleOfConquestSceneControl::SceneBound IsleOfConquestSceneControl::BoundOf(const std::vector<float>& points) {
    const Ref<Camera> camera = Camera::Main();
    SceneBound bound;
    for (std::size_t i = 0; i + 1 < points.size(); i += 2) {
        const Vector3 point = camera->GetTransform().InverseTransformVector({points[i], 0, points[i + 1]});
        // The first point gives both corners, so that min and max compare only points that were
        // passed in.
        if (i == 0)
            bound = {{point.x, 0, point.z}, {point.x, 0, point.z}};
        bound.TopLeft = {std::min(bound.TopLeft.x, point.x), 0, std::max(bound.TopLeft.z, point.z)};
        bound.BottomRight = {std::max(bound.BottomRight.x, point.x), 0, std::min(bound.BottomRight.z, point.z)};
    }
    return bound;
}

// Takes a fixed distance along the line of sight and casts no ray, so the result doesn't depend on
// what stands there.
Vector3 IsleOfConquestSceneControl::LookPoint(const Camera& camera) {
    constexpr float Away = 18;
    return camera.GetTransform().Position() + camera.GetTransform().Forward() * Away;
}

// Moves the view, and keeps it inside the bound. Each movement of the finger moves the view by a tenth of the bound at most: so a view
// that is outside comes back step by step.
void IsleOfConquestSceneControl::OnPan(FGPanRecognizer* pan) {
    const Camera* const camera = Camera::Main();
    if (pan->isOnVGUI || !camera)
        return;
    const Transform& eye = camera->GetTransform();
    const Vector3 lookPoint = eye.InverseTransformVector(LookPoint(*camera));
    // The inner Clamp finds the place inside the bound, the outer one limits the way to it. With a
    // bound from 0 to 20, most is 2: from 19, a wanted 5 gives 1, and from 30, a wanted 0 gives
    // -2, which starts the way back. low must not exceed high; when they are equal, nothing moves.
    const auto step = [](float wanted, float from, float low, float high) {
        const float most = 0.1f * (high - low);
        return Math::Clamp(Math::Clamp(from + wanted, low, high) - from, -most, most);
    };
    // The minus signs let the view go against the finger, so that the ground seems to stick to it:
    // 100 to the right at a DragSpeed of 0.008 asks for -0.8. For z the low end is BottomRight, as
    // TopLeft holds the greater z.
    m_PanOffset = eye.TransformVector({step(-pan->deltaTranslation.x * DragSpeed, lookPoint.x, m_Bound.TopLeft.x, m_Bound.BottomRight.x), 0,
                                       step(-pan->deltaTranslation.y * DragSpeed, lookPoint.z, m_Bound.BottomRight.z, m_Bound.TopLeft.z)});
    // For a tilted camera, a step along its z is partly a change of height. Dropping y keeps the
    // look offset level.
    m_PanOffset.y = 0;
    HeadLook().m_CameraLookOffset += m_PanOffset;
    // Gets the step after clamping, not what the finger asked for, and is called even when the
    // bound allowed no movement.
    OnGesturePanCallback(m_PanOffset.x, m_PanOffset.z);
}

// --- Pointers ---

bool IsleOfConquestSceneControl::IsInFrustum(const Transform& target) const {
    const Ref<Camera> camera = Camera::Main();
    const Vector3 place = camera->WorldToViewportPoint(target.Position());
    // The picture runs from 0 to 1 on both axes, and its borders count as in view: x = 1 is
    // inside, x = 1.02 isn't.
    return place.x >= 0 && place.x <= 1 && place.y >= 0 && place.y <= 1;
}

void IsleOfConquestSceneControl::SetPointerRot(const Transform& target, Transform& pointer) {
    constexpr Vector2 Middle{0.5f, 0.5f};
    const Ref<Camera> camera = Camera::Main(), screen = UiCamera();
    m_nearPlane.SetCamera(*camera);
    const Vector3 place = target.Position();
    // The scene camera and the UI camera share only viewport coordinates, so the target goes from
    // the world to the viewport and from there to the UI's world. When ProjectPoint gives nothing,
    // the target's own place is used.
    const Vector2 inView(camera->WorldToViewportPoint(m_nearPlane.ProjectPoint(place).value_or(place)));
    const Vector2 onScreen(screen->ViewportToWorldPoint(inView)), middle(screen->ViewportToWorldPoint(Middle));
    const LineHit2D edge = Physics2D::Linecast(onScreen, middle, Layers::BitOf(Layers::UI));
    pointer.SetPosition({edge.Point.x, edge.Point.y, 0});

    const Vector2 way = inView - Middle;
    // Angle has no sign, so the side of the middle decides it. A target straight to the right
    // gives 90 and turns the arrow from down to right; one straight to the left gives -90.
    const float turn = Angle(Vector2(0, -1), way);
    Ref(pointer.Child(0))->SetRotation(Quaternion::Euler(0, 0, way.x < 0 ? -turn : turn));
}

// --- For scene editors ---

// Draws the bound as the camera is turned now, and the middle of the view without and with the latest m_PanOffset, all
// in the camera's axes.
void IsleOfConquestSceneControl::OnLateFrame() {
    const Camera* const camera = Camera::Main();
    if (m_BoundPoints.empty() || !camera)
        return;
    // Works from m_BoundPoints and not from m_Bound, so after a turn of the camera the drawing can
    // differ from the bound that OnPan keeps to.
    const auto [topLeft, bottomRight] = BoundOf(m_BoundPoints);
    const auto draw = [camera](const Vector3& point, const Color& color) {
        const Vector3 seen = camera->GetTransform().InverseTransformVector(point);
        EditorOverlay::DrawSphere({seen.x, 0, seen.z}, 1, color);
    };
    // The two diagonals, blue and green, stand for the whole rectangle.
    EditorOverlay::DrawLine(topLeft, bottomRight, {0, 0, 1, 1});
    EditorOverlay::DrawLine({topLeft.x, 0, bottomRight.z}, {bottomRight.x, 0, topLeft.z}, {0, 1, 0, 1});
    draw(LookPoint(*camera) + m_PanOffset, {1, 0, 1, 1});
    draw(LookPoint(*camera), {0.5f, 0.5f, 0.5f, 1});
}
