#pragma once

#include "client/anim/TimerMgr.h"
#include "engine/draw/RenderTexture.h"
#include "engine/object/Behaviour.h"

#include <string>
#include <vector>

class Animation;
class Camera;
class SkinnedMeshRenderer;

// A change of the whole screen: the picture of this moment is put on an animated mesh, which breaks apart or falls away in
// front of what comes next. The mesh, and a door that stands beside it, are templates.
class UI_SwitchScreen_Update final : public Behaviour {
public:
    // The first call creates the instance, which then loads its templates: that takes some frames.
    static UI_SwitchScreen_Update* Instance();

    // The cameras whose picture is taken. The first one draws over all others.
    void ClearCamera() { m_CamToRenderList.clear(); }
    void AddCamera(Camera* camera);
    void SetSwitchScreenParam(int depthBits, int height);  // of the picture
    void SetBlackBGShow(bool show);
    // For the templates that are loaded next.
    static void SetPrefabName(std::string cutScreenName, std::string doorName);

    // Throws MissingReference while the templates are not there. Delays are in seconds, before and after the clip.
    void DoCaptureAndPlay(float startDelay, float endDelay, bool isAutoCloseBlackBG, const Callback<void()>& onDone);
    void DelayCallLuaFunction(float delay, const Callback<void()>& callback);

    static void ReleaseUI();   // ends what is playing, without calling back
    static void ReleaseAll();  // also releases the templates

    void OnStarted() override;
    void OnFrame() override;

private:
    static const Class<UI_SwitchScreen_Update> s_Class;

    // A template, and the name by which it is released.
    struct Template {
        Ref<SceneObject> Original;
        std::string Name;
        void Release();
    };

    void InitShowCamera();
    void OnDoorLoaded(const std::string& name, Object* asset);
    void OnCutScreenLoaded(const std::string& name, Object* asset);
    void FitToScreen();
    RenderTexture* CaptureCameras();
    static void ReleaseRenderTexture();
    void FinishSwitch(bool isAutoCloseBlackBG, const Callback<void()>& onDone);

    static inline Ref<UI_SwitchScreen_Update> m_Instance;
    static inline Ref<SceneObject> m_HostObj;
    static inline Ref<Camera> m_ShowCamera;
    static inline std::string m_CutScreenName = "Cut_Screen", m_DoorName = "Door_201";
    static inline Template m_CutScreenTemplate, m_DoorTemplate;
    static inline Ref<SceneObject> m_CutScreenObj, m_DoorObj, m_BlackBG;
    static inline TimerMgr m_Timers;
    static inline Use<RenderTexture> m_rt;

    std::vector<Ref<Camera>> m_CamToRenderList;
    Ref<SkinnedMeshRenderer> m_CutScreenRenderer;
    Ref<Animation> m_CutScreenAnimation;
    float m_CutScreenLength = 0;
    int m_Depth = 24, m_Height = 320;
};
