#pragma once

#include "client/ui/boxes/UI_MessageBox_Info.h"
#include "engine/object/Ref.h"

#include <memory>
#include <string>
#include <vector>

class SceneObject;
class UI_MessageBox_Update;

// The one message box of the game. A box that a newer one covers comes back when that closes.
class UI_MessageBox_Manager : public std::enable_shared_from_this<UI_MessageBox_Manager> {
public:
    using Action = Callback<void()>;

    static std::shared_ptr<UI_MessageBox_Manager> GetInst(SceneObject* = nullptr);

    // For native code. The box closes before it calls back, and also when the owner of the callback was destroyed. Nothing happens
    // while a box with this text is shown or covered.
    static void Tell(std::string text, Action ok = {});
    static void Ask(std::string text, Action ok, Action cancel = {});

    // For scripts. No button closes these by itself: a callback that has done its work calls GetInst()->CloseUI().
    // needUnique: nothing happens while a box with this text is shown or covered. keepPrevious: the present box comes back
    // later; otherwise it is gone, and the text is not compared.
    void ShowMessageBox_OKCancel(std::string title, std::string content, Action ok, Action cancel, Action close, Action background,
                                 bool cancelShown, std::string okLabel, std::string cancelLabel, bool okIconShown, bool needUnique,
                                 bool keepPrevious);
    void ShowMessageBox_OK(std::string title, std::string content, Action ok, std::string okLabel, std::string cancelLabel,
                           bool okIconShown, bool needUnique, bool keepPrevious);
    // Without buttons: a touch anywhere runs the callback.
    void ShowMessageBox_Tips(std::string content, Action background);

    // Whether a box is shown or covered that keeps out others with this text.
    bool IsKnown(const std::string& content) const;

    // Closes the present box, whoever has opened it, without calling any of its callbacks. A covered one comes back.
    void CloseUI();
    void ClearAll();

private:
    void Show(UI_MessageBox_Info info, bool keepPrevious);
    void OpenPanel(UI_MessageBox_Info info);
    void OnPanelCreated(SceneObject* panel);
    void CloseCurrent();

    static inline std::shared_ptr<UI_MessageBox_Manager> Inst;
    static inline std::vector<UI_MessageBox_Info> PendingStack;  // covered boxes, the latest last

    Ref<UI_MessageBox_Update> Panel;  // none while no box is open
    UI_MessageBox_Info CurInfo;
};
