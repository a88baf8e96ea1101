#pragma once

#include "engine/object/Behaviour.h"
#include "engine/object/SceneObject.h"

#include <optional>

class Camera;
class Canvas;
class CanvasScaler;
class EventSystem;
template <class T> class Class;

// The root of the whole user interface: one canvas of 1334 x 750 units, the camera that draws it, and the object that every
// panel stands below. A scene may bring its own; otherwise it is built.
class UIManager final : public Behaviour {
public:
    static constexpr int ManualWidth = 1334, ManualHeight = 750;

    // Builds or finds the root when there is none. None when the scene's own root has no place for panels.
    static UIManager* GetInst();

    Camera* UICamera() const;
    static SceneObject* UICanvasObj() { return m_UICanvasObj.Get(); }
    static EventSystem* UIEventSystem();  // none when a scene had one before
    // Screen pixels in a unit of the canvas, each axis by itself; 0 until the first frame. When the player unfolds his phone they follow,
    // and the whole reference area comes into view. Scripts may choose another scale after that.
    static float ScreenWidthScale() { return m_ScreenWidthScale; }
    static float ScreenHeightScale() { return m_ScreenHeightScale; }

    // Looks for the root again.
    void Reset();
    // Whatever scripts have done to the root: panels can be seen and touched again.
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
    static inline int m_ScreenWidth = 0, m_ScreenHeight = 0;  // when these were found
    static inline std::optional<float> m_Match;  // what the scaler had to match then
    static inline bool m_HasMoved = false;  // the canvas has since then, and the camera with it
    static inline Ref<EventSystem> m_UIEventSystem;
    static inline Ref<EventSystem> m_EventSystem;  // the same, or the one that a scene had before
    static inline Ref<SceneObject> m_GUIRoot;
};
