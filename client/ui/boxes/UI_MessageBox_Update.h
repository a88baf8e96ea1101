#pragma once

#include "engine/object/Behaviour.h"
#include "engine/script/Callback.h"

#include <string>

class Button;
class Image;
class Text;
template <class T> class Class;

// The panel of a message box: "UIPrefab/UI_MessageBox_Local". Each of its four buttons has a callback, which also has to close the box.
class UI_MessageBox_Update final : public Behaviour {
public:
    void SetTitleText(std::string text);
    // Inside a ScrollRect, the text gets the height that it needs at its FontSize, and at least that of the ScrollRect.
    void SetContentText(std::string text);
    void SetOkButtonText(std::string text);
    void SetCancelButtonText(std::string text);
    void SetButtonOkFunc(Callback<void()> callback) { okFunc = std::move(callback); }
    void SetButtonCancelFunc(Callback<void()> callback) { cancelFunc = std::move(callback); }
    void SetButtonCloseFunc(Callback<void()> callback) { closeFunc = std::move(callback); }
    void SetButtonBGFunc(Callback<void()> callback) { bgFunc = std::move(callback); }

    void SetBtnShowState(bool ok, bool cancel, bool background);
    void SetOkBtnIconShowState(bool shown);
    // Selects the OK button or, while that is hidden, btn_bg: so Enter presses this button, and not one that the box covers. The
    // control that was selected until now is selected again when the box closes.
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

    // --- Set by the template ---
    Ref<SceneObject> node_dialog;
    Ref<Button> btn_bg;  // takes the place of the other buttons in boxes that wait for a touch anywhere
    Ref<Button> btn_close;
    Ref<Button> btn_ok;
    Ref<Text> text_btn_ok;
    Ref<SceneObject> image_btn_icon_obj;  // the icon on btn_ok
    Ref<Image> image_btn_icon;            // has no effect
    Ref<Button> btn_cancel;
    Ref<Text> text_btn_cancel;
    Ref<SceneObject> text_title_obj;  // the object with the title, which the box hides
    Ref<Text> text_title;
    Ref<Text> text_content;

    Callback<void()> okFunc;
    Callback<void()> cancelFunc;
    Callback<void()> closeFunc;
    Callback<void()> bgFunc;

    Ref<SceneObject> m_SelectedBefore;
};
