#pragma once

#include "engine/object/Behaviour.h"
#include "engine/object/SceneObject.h"

#include <optional>

class Camera;
class Canvas;
class CanvasScaler;
class EventSystem;
template <class T> class Class;

// The root of the whole user interface: one canvas with a reference resolution of 1334 x 750, the camera that draws it, and the
// object that every panel stands below. A scene may have these objects itself: the canvas has the name "UICanvas", the camera the tag
// "GuiCamera", and the object for the panels the tag "GUIRoot". Without a "UICanvas", the game creates all of them.
class UIManager final : public Behaviour {
public:
    static constexpr int ManualWidth = 1334, ManualHeight = 750;

    // Finds or builds the root if it isn't known yet. Null when a scene's own canvas has no object with the tag "GUIRoot".
    static UIManager* GetInst();

    Camera* UICamera() const;
    static SceneObject* UICanvasObj() { return m_UICanvasObj.Get(); }
    static EventSystem* UIEventSystem();  // null while a scene's own EventSystem is used
    // Screen pixels in a unit of the reference resolution, for each axis; 0 until the first frame. The canvas is scaled so that
    // the whole reference area is in view, but scripts may choose another scale.
    static float ScreenWidthScale() { return m_ScreenWidthScale; }
    static float ScreenHeightScale() { return m_ScreenHeightScale; }

    // Looks for the root again, and resets the camera's size.
    void Reset();
    // Makes sure that panels can be seen and touched, whatever scripts have done to the root.
    static void Restore();
    static void ResetUICameraOrthographicSize();
    static void SetUICameraOrthographicSize(float size);
    static void CheckEventSystem() {}

    void OnStarted() override;
    void OnFrame() override;

private:
    static const Class<UIManager> s_Class;

    static void FindRoot();
    static void BuildRoot();
    static void PlaceCamera();
    static void FillCanvas();
    static void AddEventSystem();
    static void AttachInstance();
    void InitScreenScale();
    void FollowScreen();
    static void SetModelProjection(const Camera& camera);

    static inline Ref<UIManager> m_Instance;
    static inline Ref<Canvas> m_Canvas;
    static inline Ref<CanvasScaler> m_CanvasScaler;
    static inline Ref<SceneObject> m_UICanvasObj;
    static inline Ref<Camera> m_UICamera;
    static inline float m_ScreenWidthScale = 0, m_ScreenHeightScale = 0;
    static inline int m_ScreenWidth = 0, m_ScreenHeight = 0;  // for which these scales hold
    static inline std::optional<float> m_Match;  // the CanvasScaler's MatchWidthOrHeight for that size
    static inline bool m_HasMoved = false;  // the screen changed in the last frame: SetModelProjection is due
    static inline Ref<EventSystem> m_UIEventSystem;
    static inline Ref<EventSystem> m_EventSystem;  // the one in use: m_UIEventSystem, or that of a scene
    static inline Ref<SceneObject> m_GUIRoot;
};
