#pragma once

#include "engine/frame/Routine.h"
#include "engine/object/Ref.h"

#include <memory>

class SceneObject;
class UI_FadeInOut_Manager;

enum class DisplayLoadingType : int {
    Scene = 0,  // an empty scene, and over it the scripts' panel "UI_Loading_Panel"
    Fade = 1,   // to black and back
};

// What the player sees while scenes change. Each change has a LoadingManager of its own. A screen that doesn't come is given up after a
// while, with an error line: the scenes change without it.
class LoadingManager : public std::enable_shared_from_this<LoadingManager> {
public:
    static constexpr const char* LoadingSceneName = "Loading";

    DisplayLoadingType LoadingType = DisplayLoadingType::Scene;
    float FadeDuration = 0.5f;  // seconds, each way

    Routine Start();     // ends when everything is covered
    Routine Complete();  // fades back from black, or removes the panel after the new scenes have had a frame
    // Removes the screen of a change of scenes that was broken off.
    static void Abort();

private:
    Routine ShowPanel();
    static bool IsPanelComing();
    static void RequestPanel();
    static void ClosePanel();
    Routine FadeIn();
    Routine FadeOut();
    Routine WaitForFade(std::shared_ptr<const bool> hasFaded);
    static bool IsInUse(const std::shared_ptr<UI_FadeInOut_Manager>& fade);

    static inline Ref<SceneObject> LoadingPanel;
    static inline Ref<SceneObject> s_LeavingPanel;  // closed, and seen for one more frame
    static inline bool s_IsPanelWanted = false, s_IsPanelRequested = false;
    static inline std::weak_ptr<UI_FadeInOut_Manager> s_Fade;  // the latest one that a LoadingManager has made

    std::shared_ptr<UI_FadeInOut_Manager> m_Fade;
};
