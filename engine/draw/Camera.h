#pragma once

#include "engine/draw/RenderTexture.h"
#include "engine/draw/Shader.h"
#include "engine/math/Color.h"
#include "engine/math/Matrix.h"
#include "engine/math/Ray.h"
#include "engine/math/Rect.h"
#include "engine/object/Behaviour.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

template <class T> class Class;

enum class ClearMode : int {
    Sky = 1,        // the SkyBox on the camera's object; without one, like Color
    Color = 2,      // the colour Background
    DepthOnly = 3,  // what other cameras have drawn before, behind all that this camera draws
    Nothing = 4,    // like DepthOnly, but what is nearer in the pictures of the other cameras stays in front
};

// What a camera keeps for shaders to read, beside its picture. With any of these flags, it keeps the depth, and only that.
enum class DepthTextureMode : int { None = 0, Depth = 1, DepthNormals = 2, MotionVectors = 4 };

// Draws what is seen from its object's place, along the forward axis, to the screen or into a render texture.
//
// Conversions between points use the camera's place and settings at the time of the call. Screen points are pixels from the
// bottom left of the target, viewport points go from 0 to 1 over the part of it that the camera draws to. In both, z is the
// distance along the view.
class Camera : public Behaviour {
public:
    // The oldest camera with IsMain that is enabled and on an active object; nothing when there is none.
    static Camera* Main();
    bool IsMain() const { return m_IsMain; }
    void SetMain(bool main) noexcept { m_IsMain = main; }
    // All enabled cameras on active objects, by rising depth.
    static std::vector<Camera*> All();
    // The camera that is drawing right now; nothing between drawings.
    static Camera* Current();

    float Depth() const { return m_Depth; }  // cameras with a higher depth draw later, over the pictures of the others
    void SetDepth(float depth) noexcept { m_Depth = depth; }
    std::uint32_t CullingMask() const { return m_CullingMask; }  // the layers that the camera draws, a bit for each
    void SetCullingMask(std::uint32_t layers) { m_CullingMask = layers; }
    ClearMode Clearing() const { return m_Clear; }  // what is seen behind all that the camera draws
    void SetClearing(ClearMode mode) { m_Clear = mode; }
    const Color& Background() const { return m_Background; }  // for the Clearing Color, and for Sky where there is no SkyBox
    void SetBackground(const Color& color) noexcept { m_Background = color; }

    float FieldOfView() const { return m_FieldOfView; }  // vertical, in degrees
    void SetFieldOfView(float degrees) noexcept { m_FieldOfView = degrees; }
    bool IsOrthographic() const { return m_Orthographic; }  // true: distant things look as large as near ones
    void SetOrthographic(bool on) noexcept { m_Orthographic = on; }
    float OrthographicSize() const { return m_OrthographicSize; }  // half the height, in units
    void SetOrthographicSize(float size) noexcept { m_OrthographicSize = size; }
    float Near() const { return m_Near; }  // nothing nearer than this is drawn
    void SetNear(float distance) noexcept { m_Near = distance; }
    float Far() const { return m_Far; }  // nothing farther away than this is drawn
    void SetFar(float distance) noexcept { m_Far = distance; }

    // The part of the target it draws to, 0 to 1.
    const Rect& Viewport() const { return m_Viewport; }
    void SetViewport(const Rect& part) noexcept { m_Viewport = part; }
    RenderTexture* Target() const { return m_Target.Get(); }  // nothing: the screen
    void SetTarget(RenderTexture* target) { m_Target = target; }
    int PixelWidth() const;   // the width of PixelRect
    int PixelHeight() const;  // the height of PixelRect
    Rect PixelRect() const;   // the part of the screen or Target that the camera draws to, in pixels from the bottom left
    // Width divided by height: that of PixelRect until another value is set.
    float Aspect() const;
    void SetAspect(float aspect) noexcept { m_Aspect = aspect; }
    void ResetAspect() { m_Aspect.reset(); }  // makes Aspect that of PixelRect again

    // 1: keeps the depth of solid models for shaders that read it, such as water with soft edges. 0: doesn't.
    int DepthTextures() const { return m_DepthTextures; }
    void SetDepthTextures(int flags) noexcept { m_DepthTextures = flags; }
    void AddDepthTexture(DepthTextureMode mode) { m_DepthTextures |= static_cast<int>(mode); }
    bool AllowsHdr() const { return m_Hdr; }  // has no effect
    void SetAllowsHdr(bool on) noexcept { m_Hdr = on; }
    // Has no effect: RenderSettings.SampleCount and RenderTexture.Samples smooth edges.
    bool AllowsMultisampling() const { return m_Multisampling; }
    void SetAllowsMultisampling(bool on) noexcept { m_Multisampling = on; }
    bool UsesOcclusionCulling() const { return m_OcclusionCulling; }  // has no effect
    void SetUsesOcclusionCulling(bool on) noexcept { m_OcclusionCulling = on; }

    // View leads from world space to eye space, in which the camera looks along -z; Projection from there to clip
    // space, with a depth of -1 to 1. A view that was set holds until ResetView, a projection until another one is set.
    Matrix View() const;
    void SetView(const Matrix& matrix) { m_View = matrix; }
    void ResetView() { m_View.reset(); }
    Matrix Projection() const;
    void SetProjection(const Matrix& matrix) { m_Projection = matrix; }
    // Leads from world to clip space, and decides which objects are in view.
    Matrix Culling() const;
    bool HasOwnCulling() const { return m_Culling.has_value(); }
    void SetCulling(const Matrix& matrix) { m_Culling = matrix; }
    // The projection with its near plane replaced by a plane in eye space, which cuts off what lies on its negative side.
    Matrix ObliqueProjection(const Vector4& plane) const;

    // Draws all objects with this shader, and no canvases. With the tag "RenderType", draws each object with the pass that is
    // made for the type of its own shader, and leaves out objects without such a pass.
    void SetReplacementShader(Shader* shader, std::string tag);
    void ResetReplacementShader() { SetReplacementShader(nullptr, {}); }  // draws objects with their own shaders again
    Shader* ReplacementShader() const { return m_ReplacementShader.Get(); }
    const std::string& ReplacementTag() const { return m_ReplacementTag; }

    Vector3 WorldToScreenPoint(const Vector3& point) const;    // the result's z is below 0 for a point behind the camera
    Vector3 ScreenToWorldPoint(const Vector3& point) const;    // the point's z says how far in front of the camera the result lies
    Vector3 WorldToViewportPoint(const Vector3& point) const;  // the result's z is below 0 for a point behind the camera
    Vector3 ViewportToWorldPoint(const Vector3& point) const;  // the point's z says how far in front of the camera the result lies
    Vector3 ScreenToViewportPoint(const Vector3& point) const;
    Vector3 ViewportToScreenPoint(const Vector3& point) const;
    Ray ScreenPointToRay(const Vector3& point) const;    // starts on the near plane
    Ray ViewportPointToRay(const Vector3& point) const;  // starts on the near plane

    // Copies another camera's position and rotation in the world, its object's layer, and all its settings except IsMain.
    void CopyFrom(const Camera& other);

    // Draws at once, also when disabled, with the transforms and the target of this moment. Without a window, a camera for which
    // this is called in every frame only draws when its picture is needed. Does nothing while this camera is already drawing,
    // and logs a warning the first time.
    void Render();

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class CameraRender;

    static const Class<Camera> s_Class;

    bool m_IsMain = false;
    float m_Depth = 0;
    std::uint32_t m_CullingMask = 0xFFFFFFFF;
    ClearMode m_Clear = ClearMode::Sky;
    Color m_Background{0.192f, 0.302f, 0.475f, 0};
    float m_FieldOfView = 60;
    bool m_Orthographic = false;
    float m_OrthographicSize = 5;
    float m_Near = 0.3f, m_Far = 1000;
    Rect m_Viewport{0, 0, 1, 1};
    Use<RenderTexture> m_Target;
    std::optional<float> m_Aspect;
    int m_DepthTextures = 0;
    bool m_Hdr = true, m_Multisampling = true, m_OcclusionCulling = true;
    std::optional<Matrix> m_View, m_Projection, m_Culling;
    Use<Shader> m_ReplacementShader;
    std::string m_ReplacementTag;
    bool m_IsRendering = false, m_HasWarned = false;
};
