/*
 * Keeps the list of enabled cameras and computes what a camera sees: its pixels, its matrices and
 * the conversions between world, viewport and screen points. Screen conversions go through
 * viewport points, which in turn rest on View and Projection, and these on Aspect and PixelRect.
 * Matrices are computed at each call unless one was set, so a change to the object, target or
 * viewport counts at once. The drawing itself is left to Drawing, and the table at the end
 * registers the members by name.
 */
#include "engine/draw/Camera.h"

#include "engine/device/Screen.h"
#include "engine/draw/CameraRender.h"
#include "engine/draw/Drawing.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>
#include <cmath>

namespace {

// Enabled cameras on active objects, in the order in which they were created.
std::vector<Camera*>& Enabled() {
    static std::vector<Camera*> cameras;
    return cameras;
}

// Compared with squared lengths, so it stands for a length of 0.000001.
constexpr float NoLength = 1e-12f;

float Sign(float v) { return v > 0 ? 1.0f : v < 0 ? -1.0f : 0.0f; }

}  // namespace

Camera* Camera::Main() {
    // The list is in the order of Ids, so the first match is the oldest main camera, whatever its
    // depth.
    for (Camera* camera : Enabled())
        if (camera->m_IsMain)
            return camera;
    return nullptr;
}

std::vector<Camera*> Camera::All() {
    // A copy, because Main needs the list itself to stay in the order of Ids.
    std::vector<Camera*> all = Enabled();
    // NaN can't be sorted: std::sort could read beyond the list.
    const auto placeOf = [](const Camera* camera) { return std::pair(std::isnan(camera->m_Depth) ? 0 : camera->m_Depth, camera->Id()); };
    // The Id decides between equal depths. Without it their order would be open, since this sort
    // isn't stable.
    std::ranges::sort(all, {}, placeOf);
    return all;
}

Camera* Camera::Current() { return CameraRender::CurrentCamera(); }

void Camera::OnEnabled() {
    auto& enabled = Enabled();
    // Keeps the order of Ids also when an older camera is enabled again: with 3 and 8 in the list,
    // 5 goes between them.
    enabled.insert(std::ranges::upper_bound(enabled, Id(), {}, &Camera::Id), this);
}

void Camera::OnDisabled() { std::erase(Enabled(), this); }

Rect Camera::PixelRect() const {
    const RenderTexture* target = Target();
    const float width = static_cast<float>(target ? target->Width() : Screen::Width());
    const float height = static_cast<float>(target ? target->Height() : Screen::Height());
    // What lies outside the target isn't drawn to.
    const float left = Math::Clamp01(m_Viewport.x), bottom = Math::Clamp01(m_Viewport.y);
    // The corners are clamped, not the size: a viewport from -0.5 to 0.5 shrinks to 0 to 0.5
    // instead of moving.
    const float right = Math::Clamp01(m_Viewport.Right()), top = Math::Clamp01(m_Viewport.Top());
    // Rounds the edges rather than the size, so that neighbours meet without a gap or an overlap.
    // On a target 101 pixels wide, halves split at 50.5, which rounds to 51 for both: one is 51
    // pixels wide, the other 50.
    return Rect::FromCorners(
        {std::round(left * width), std::round(bottom * height)}, {std::round(right * width), std::round(top * height)});
}

// The edges are whole numbers already, so truncating loses nothing.
int Camera::PixelWidth() const { return Math::TruncateToInt(PixelRect().width); }
int Camera::PixelHeight() const { return Math::TruncateToInt(PixelRect().height); }

float Camera::Aspect() const {
    if (m_Aspect)
        return *m_Aspect;
    const Rect pixels = PixelRect();
    // An empty rectangle counts as square, which keeps a division by zero out of the projection.
    return pixels.width > 0 && pixels.height > 0 ? pixels.width / pixels.height : 1;
}

// Uses only the position and the forward and up axes of the object. Below a parent with a negative scale, its right
// axis could turn the picture over, so a new one is computed from the other two.
Matrix Camera::View() const {
    if (m_View)
        return *m_View;
    const Matrix& placement = GetTransform().LocalToWorld();
    const Vector3 eye = placement.Point({0, 0, 0});
    Vector3 forward = placement.Vector({0, 0, 1}), up = placement.Vector({0, 1, 0});
    const Quaternion rotation = GetTransform().Rotation();
    // An object scaled to 0 has axes without length, but its rotation still tells where it looks.
    // Written as a negation, the test also catches NaN.
    if (!(forward.SquaredLength() > NoLength))
        forward = rotation * Vector3{0, 0, 1};
    forward = forward / forward.Length();
    Vector3 right = Cross(up, forward);
    // Cross gives nothing usable when up has no length or lies along forward.
    if (!(right.SquaredLength() > NoLength))
        right = rotation * Vector3{1, 0, 0};
    right = right / right.Length();
    // Replaces the object's up axis, which may be scaled or slanted, by one at right angles to the
    // other two.
    up = Cross(forward, right);

    Matrix view;
    // The rows are the camera's axes, with forward negated because eye space looks along -z. The
    // last column moves the eye to the origin: for an eye at (0, 0, -10) that looks along +z, the
    // third row is (0, 0, -1, -10), and the world's origin gets z = -10, ten units ahead.
    const Vector3 rows[] = {right, up, -forward};
    for (int row = 0; row < 3; ++row) {
        view(row, 0) = rows[row].x;
        view(row, 1) = rows[row].y;
        view(row, 2) = rows[row].z;
        view(row, 3) = -Dot(rows[row], eye);
    }
    return view;
}

Matrix Camera::Projection() const {
    if (m_Projection)
        return *m_Projection;
    const float aspect = Aspect();
    if (m_Orthographic) {
        // The size is half the height: 5 with an aspect of 2 shows 20 x 10 units.
        const float halfWidth = m_OrthographicSize * aspect;
        return Matrix::Orthographic(-halfWidth, halfWidth, -m_OrthographicSize, m_OrthographicSize, m_Near, m_Far);
    }
    return Matrix::Perspective(m_FieldOfView, aspect, m_Near, m_Far);
}

// The view is applied first, then the projection.
Matrix Camera::Culling() const { return m_Culling ? *m_Culling : Projection() * View(); }

Matrix Camera::ObliqueProjection(const Vector4& plane) const {
    Matrix projection = Projection();
    // The corner of the view that lies farthest on the plane's positive side keeps its depth.
    const Vector4 corner = projection.Inverse() * Vector4{Sign(plane.x), Sign(plane.y), 1, 1};
    // Scales the plane so that its product with the corner is 2. The corner has a clip w of 1, so
    // its depth becomes 2 - 1 = 1, the far end of the range.
    const float scale = 2 / (plane.x * corner.x + plane.y * corner.y + plane.z * corner.z + plane.w * corner.w);
    const float row[] = {plane.x * scale, plane.y * scale, plane.z * scale, plane.w * scale};
    // The new depth row is the scaled plane minus row w. For a point on the plane, the plane's
    // part is 0, which leaves z = -w, a depth of -1: exactly the near plane. What lies on the
    // negative side falls below that and is cut off.
    for (int column = 0; column < 4; ++column)
        projection(2, column) = row[column] - projection(3, column);
    return projection;
}

void Camera::SetReplacementShader(Shader* shader, std::string tag) {
    m_ReplacementShader = shader;
    m_ReplacementTag = std::move(tag);
}

// z is the distance along the view. For a point behind the camera, x and y are mirrored, as through a pinhole.
Vector3 Camera::WorldToViewportPoint(const Vector3& point) const {
    const Vector3 seen = View().Point(point);
    const Vector4 clip = Projection() * Vector4{seen.x, seen.y, seen.z, 1};
    // In a perspective view, this is a point level with the camera, which has no place in the
    // picture. The division would give infinity or NaN.
    if (clip.w == 0)
        return {0, 0, -seen.z};
    return {(clip.x / clip.w + 1) * 0.5f, (clip.y / clip.w + 1) * 0.5f, -seen.z};
}

// Inverts only the rows of the projection that give x, y and w. With a near plane at 0, the row that gives the depth
// has no inverse.
Vector3 Camera::ViewportToWorldPoint(const Vector3& point) const {
    const Matrix p = Projection();
    // From 0 to 1 back to clip space's -1 to 1, and from a distance ahead to eye space, where
    // ahead is negative.
    const float x = point.x * 2 - 1, y = point.y * 2 - 1, z = -point.z;
    // Row x minus x times row w, and the same for y, are zero for the point: two equations for its x and y.
    const float a = p(0, 0) - x * p(3, 0), b = p(0, 1) - x * p(3, 1);
    const float c = p(1, 0) - y * p(3, 0), d = p(1, 1) - y * p(3, 1);
    const float e = -(p(0, 2) - x * p(3, 2)) * z - (p(0, 3) - x * p(3, 3));
    const float f = -(p(1, 2) - y * p(3, 2)) * z - (p(1, 3) - y * p(3, 3));
    // Solves the two equations by Cramer's rule. With a field of view of 90 degrees and an aspect
    // of 1, the point (0.75, 0.5, 10) has x = 0.5, y = 0, z = -10, so a = d = 1, b = c = 0, e = 5
    // and f = 0: the result in eye space is (5, 0, -10).
    const float determinant = a * d - b * c;
    // No single point fits, so the camera's own position is returned.
    if (determinant == 0)
        return GetTransform().Position();
    return View().Inverse().Point({(e * d - b * f) / determinant, (a * f - e * c) / determinant, z});
}

Vector3 Camera::ScreenToViewportPoint(const Vector3& point) const {
    const Rect pixels = PixelRect();
    if (!(pixels.width > 0 && pixels.height > 0))
        return {0, 0, point.z};
    return {(point.x - pixels.x) / pixels.width, (point.y - pixels.y) / pixels.height, point.z};
}

Vector3 Camera::ViewportToScreenPoint(const Vector3& point) const {
    const Rect pixels = PixelRect();
    // Adds the rectangle's corner, as screen points count from the corner of the whole target, not
    // of the viewport.
    return {pixels.x + point.x * pixels.width, pixels.y + point.y * pixels.height, point.z};
}

Vector3 Camera::WorldToScreenPoint(const Vector3& point) const { return ViewportToScreenPoint(WorldToViewportPoint(point)); }

Vector3 Camera::ScreenToWorldPoint(const Vector3& point) const { return ViewportToWorldPoint(ScreenToViewportPoint(point)); }

Ray Camera::ScreenPointToRay(const Vector3& point) const { return ViewportPointToRay(ScreenToViewportPoint(point)); }

Ray Camera::ViewportPointToRay(const Vector3& point) const {
    float near = m_Near;
    if (m_Projection) {
        const Matrix& p = *m_Projection;
        // A projection that was set may not match m_Near, so the distance is read from the matrix:
        // it is where z = -w along the view's axis. For a perspective from 1 to 3, the entries are
        // -3, 0, -2 and -1, which gives -3 / -3 = 1.
        near = (p(2, 3) + p(3, 3)) / (p(2, 2) + p(3, 2));
    }
    const Vector3 start = ViewportToWorldPoint({point.x, point.y, near});
    // Far enough ahead that the direction doesn't drown in rounding, however far out the camera stands.
    const float ahead = near + std::max(1.0f, std::fabs(m_Far - near));
    return {start, ViewportToWorldPoint({point.x, point.y, ahead}) - start};
}

void Camera::CopyFrom(const Camera& other) {
    m_Depth = other.m_Depth;
    m_CullingMask = other.m_CullingMask;
    m_Clear = other.m_Clear;
    m_Background = other.m_Background;
    m_FieldOfView = other.m_FieldOfView;
    m_Orthographic = other.m_Orthographic;
    m_OrthographicSize = other.m_OrthographicSize;
    m_Near = other.m_Near;
    m_Far = other.m_Far;
    m_Viewport = other.m_Viewport;
    m_Target = other.m_Target;
    // An aspect that isn't set is copied as such, so this camera then follows its own PixelRect
    // again. The same goes for the three matrices below.
    m_Aspect = other.m_Aspect;
    m_DepthTextures = other.m_DepthTextures;
    m_Hdr = other.m_Hdr;
    m_Multisampling = other.m_Multisampling;
    m_OcclusionCulling = other.m_OcclusionCulling;
    m_View = other.m_View;
    m_Projection = other.m_Projection;
    m_Culling = other.m_Culling;
    m_ReplacementShader = other.m_ReplacementShader;
    m_ReplacementTag = other.m_ReplacementTag;

    const Transform& from = other.GetTransform();
    // Position and rotation are set in world space, so the two objects may have different parents.
    // The scale stays as it is.
    GetTransform().SetPosition(from.Position());
    GetTransform().SetRotation(from.Rotation());
    GetSceneObject().SetLayer(other.GetSceneObject().Layer());
}

void Camera::Render() { Drawing::Render(*this); }

static const Class<ClearMode> s_ClearMode("ClearMode");

const Class<Camera> Camera::s_Class("Camera", [](Builder<Camera>& c) {
    c.Base<Behaviour>();
    c.Saved("IsMain", &Camera::m_IsMain);  // makes the camera Camera.Main
    c.Field("Depth", &Camera::m_Depth, &Camera::SetDepth);
    c.Field("CullingMask", &Camera::m_CullingMask, &Camera::SetCullingMask);
    c.Field("Clearing", &Camera::m_Clear, &Camera::SetClearing);
    c.Field("Background", &Camera::m_Background, &Camera::SetBackground);
    c.Field("FieldOfView", &Camera::m_FieldOfView, &Camera::SetFieldOfView);
    c.Field("Orthographic", &Camera::m_Orthographic, &Camera::SetOrthographic);
    c.Field("OrthographicSize", &Camera::m_OrthographicSize, &Camera::SetOrthographicSize);
    c.Field("Near", &Camera::m_Near, &Camera::SetNear);
    c.Field("Far", &Camera::m_Far, &Camera::SetFar);
    c.Field("Viewport", &Camera::m_Viewport, &Camera::SetViewport);
    c.Field("Target", &Camera::m_Target, &Camera::SetTarget);
    c.Field("AllowsHdr", &Camera::m_Hdr, &Camera::SetAllowsHdr);
    c.Field("AllowsMultisampling", &Camera::m_Multisampling, &Camera::SetAllowsMultisampling);

    // Main, Current and All are static and have no setter, so they can only be read here.
    c.Property("Main", &Camera::Main);
    c.Property("Current", &Camera::Current);
    c.Property("All", &Camera::All);
    c.Property("PixelWidth", &Camera::PixelWidth);
    c.Property("PixelHeight", &Camera::PixelHeight);
    c.Property("PixelRect", &Camera::PixelRect);
    // Goes through the getter, as m_Aspect is empty until a value is set.
    c.Property("Aspect", &Camera::Aspect, &Camera::SetAspect);
    c.Property("DepthTextures", &Camera::DepthTextures, &Camera::SetDepthTextures);
    c.Property("UsesOcclusionCulling", &Camera::UsesOcclusionCulling, &Camera::SetUsesOcclusionCulling);
    c.Function("ResetAspect", &Camera::ResetAspect);
    c.Function("SetReplacementShader", &Camera::SetReplacementShader);
    c.Function("ResetReplacementShader", &Camera::ResetReplacementShader);
    c.Function("WorldToScreenPoint", &Camera::WorldToScreenPoint);
    c.Function("ScreenToWorldPoint", &Camera::ScreenToWorldPoint);
    c.Function("WorldToViewportPoint", &Camera::WorldToViewportPoint);
    c.Function("ViewportToWorldPoint", &Camera::ViewportToWorldPoint);
    c.Function("ScreenToViewportPoint", &Camera::ScreenToViewportPoint);
    c.Function("ViewportToScreenPoint", &Camera::ViewportToScreenPoint);
    c.Function("ScreenPointToRay", &Camera::ScreenPointToRay);
    c.Function("ViewportPointToRay", &Camera::ViewportPointToRay);
    c.Function("CopyFrom", &Camera::CopyFrom);
    c.Function("Render", &Camera::Render);
});
