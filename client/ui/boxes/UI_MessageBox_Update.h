#pragma once

#include "engine/object/Behaviour.h"
#include "engine/script/Callback.h"

#include <string>

class Button;
class Image;
class Text;
template <class T> class Class;

// The panel of a message box: "UIPrefab/UI_MessageBox_Local". Tells its four buttons apart; what they do, and when the box
// closes, is up to whoever fills it.
class UI_MessageBox_Update final : public Behaviour {
public:
    void SetTitleText(std::string text);
    void SetContentText(std::string text);  // in a view that scrolls, it gets as long as it needs with its FontSize
    void SetOkButtonText(std::string text);
    void SetCancelButtonText(std::string text);
    void SetButtonOkFunc(Callback<void()> callback) { okFunc = std::move(callback); }
    void SetButtonCancelFunc(Callback<void()> callback) { cancelFunc = std::move(callback); }
    void SetButtonCloseFunc(Callback<void()> callback) { closeFunc = std::move(callback); }
    void SetButtonBGFunc(Callback<void()> callback) { bgFunc = std::move(callback); }

    void SetBtnShowState(bool ok, bool cancel, bool background);
    void SetOkBtnIconShowState(bool shown);
    // Until it closes, Enter presses its first button, and none that it covers. What asks for the keys behind it gets them afterwards.
    void TakeKeys();
    void CloseUI();

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateFrame() override;

private:
    static const Class<UI_MessageBox_Update> s_Class;

    void OnButtonClick(SceneObject* object);
    bool HasPart(const SceneObject& object) const;

    // Set by the template.
    Ref<SceneObject> node_dialog;
    Ref<Button> btn_bg;
    Ref<Button> btn_close;
    Ref<Button> btn_ok;
    Ref<Text> text_btn_ok;
    Ref<SceneObject> image_btn_icon_obj;
    Ref<Image> image_btn_icon;
    Ref<Button> btn_cancel;
    Ref<Text> text_btn_cancel;
    Ref<SceneObject> text_title_obj;
    Ref<Text> text_title;
    Ref<Text> text_content;

    Callback<void()> okFunc;
    Callback<void()> cancelFunc;
    Callback<void()> closeFunc;
    Callback<void()> bgFunc;

    Ref<SceneObject> m_SelectedBefore;
};
