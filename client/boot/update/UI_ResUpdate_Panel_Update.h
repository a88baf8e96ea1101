#pragma once

#include "client/boot/update/UIResUpdateStateEnum.h"
#include "engine/object/Behaviour.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

class Button;
class Image;
class Slider;
class Sprite;
class Text;
class Tween;
template <class T> class Class;

// The update screen, which players see from the first connection to the login screen: the panel "UIPrefab/UI_ResUpdate_Panel".
// ResourceUpdateModule creates it, and has functions through which other code uses it.
class UI_ResUpdate_Panel_Update final : public Behaviour {
public:
    void ShowConnecting();
    // Waits until the bar that ShowConnecting has started is nearly full, then shows the loading pictures in place of the logo.
    Routine ShowConnected();

    void ChangeState(UIResUpdateStateEnum state);
    // The state decides which of the first two lines the player sees. `extra` is never shown.
    void SetText(std::string_view describe, std::string_view detail, std::string_view extra = {});
    void SetProcessBar(float value);  // 0..1
    void CloseUI();

    // --- Pictures that change while the player waits, and two buttons that open web pages ---

    void SetLoadingImageState(int buttonType, std::string_view link1, std::string_view link2, int nextImageSeconds);
    void StartPlayLoadingImage(bool keepTimer);
    void PausePlayLoadingImage() { m_IsPlayLoadingImg = false; }
    void ShowNextLoadingImage();
    void ShowFirstLoadingImage();
    void SetShowJumpButton(bool show);

    // A black background for a store's reviewers. The first update screen doesn't have it, as Client::IsIOSSPMode is only known later.
    static inline bool UseBlackBG = false;

    void OnCreated() override;
    void OnStarted() override;
    void OnLateFrame() override;
    void OnDestroyed() override;

private:
    static const Class<UI_ResUpdate_Panel_Update> s_Class;

    void ShowReviewPresentation();
    void ShowNormalPresentation();
    void ShowReviewLayout();
    void SetRootObjsActive(bool active);
    void OnClickButton(SceneObject* button);
    void LoadLoadingImages();
    void ShowImage(int index);
    void ShowLoadingImageWhenDue();
    void SetJumpButtonTexts();
    void OpenJumpLink(const SceneObject* button);

    std::vector<Ref<SceneObject>> m_RootObjs;  // what is hidden until the client has reached the file server
    Ref<SceneObject> m_BlackBG;                // the background in a build for a store's reviewers
    Ref<Text> Text_LoadingDescribe, Text_LoadingSpeed;
    Ref<Slider> Slider_ProcessBar;
    Ref<SceneObject> m_ObjProcessBar, m_ObjProcessBarBase, m_ObjResetCache, m_ObjNodeLoadingRoot;
    Ref<Text> Text_LoadingFileName;  // never shown
    Ref<Button> Button_ResetCache;   // asks the player, then deletes all that was downloaded
    Ref<Text> Text_ResetCache;       // the caption of Button_ResetCache
    UIResUpdateStateEnum m_State = UIResUpdateStateEnum::None;
    std::shared_ptr<Tween> m_BarMoves;

    Ref<SceneObject> Node_LoadingImg;  // only shown in a build for a store's reviewers, if the package has a reviewLoadingImg
    Ref<Image> Image_Loading;
    std::vector<int> m_LoadingImgOrder;
    int m_FirstLoadingImgIndex = -1;
    std::vector<Use<Sprite>> m_LoadingImgs;
    std::size_t m_LoadingImgCursor = 0;
    // Seconds until the next picture; 0 or less: the picture stays. If debug.json switches the pictures on, its time counts instead.
    float m_ShowNextLoadingImgTime = 2;
    float m_LastLoadingImgTime = 0;
    bool m_IsPlayLoadingImg = false;
    Ref<Button> Button_LoadingImg;         // shows the next picture
    std::vector<Ref<Button>> Button_Jump;  // buttons that open web pages
    std::vector<Ref<Text>> Text_Jump;      // the captions of the buttons in Button_Jump
    std::vector<std::string> m_JumpUrls;   // the web pages that the buttons in Button_Jump open
    int m_JumpButtonType = 0;
};
