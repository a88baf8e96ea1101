#pragma once

#include "client/anim/TimerMgr.h"
#include "engine/draw/RenderTexture.h"
#include "engine/object/Behaviour.h"

#include <string>
#include <vector>

class Animation;
class Camera;
class SkinnedMeshRenderer;

// A transition of the whole screen, which scripts play with AdventureLevelCtrl.DoSwitchScreen: a picture of what some cameras show now is
// put on a mesh, whose clip "Cut_Screen" then uncovers what comes next. A door is shown along with the mesh. Both are copies of templates,
// "Cut_Screen" and "Door_201" unless AdventureLevelCtrl.SetSwitchScreenPrefabName names others.
class UI_SwitchScreen_Update final : public Behaviour {
public:
    // Returns the instance. If there is none, creates one, which then loads its templates: that takes some frames.
    static UI_SwitchScreen_Update* Instance();

    // Set the cameras whose picture is taken. What the first one shows is drawn over the others.
    void ClearCamera() { m_CamToRenderList.clear(); }
    void AddCamera(Camera* camera);
    void SetSwitchScreenParam(int depthBits, int height);  // of the picture
    void SetBlackBGShow(bool show);
    // Sets the names of the templates. An instance that has begun to load its templates keeps them.
    static void SetPrefabName(std::string cutScreenName, std::string doorName);

    // Takes the picture, and plays the mesh's clip after startDelay seconds. Calls onDone endDelay seconds after the clip has
    // ended. Throws MissingReference while there is no mesh: before its template is loaded, and after ReleaseUI.
    void DoCaptureAndPlay(float startDelay, float endDelay, bool isAutoCloseBlackBG, const Callback<void()>& onDone);
    void DelayCallLuaFunction(float delay, const Callback<void()>& callback);

    // Destroys the mesh and its picture. Callbacks that are still due aren't called. A door that is shown stays.
    static void ReleaseUI();
    // Does what ReleaseUI does, and releases the templates. If that of the mesh was loaded, also destroys the instance and the door.
    static void ReleaseAll();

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
