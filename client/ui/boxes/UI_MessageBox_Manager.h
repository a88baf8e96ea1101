#pragma once

#include "client/ui/boxes/UI_MessageBox_Info.h"
#include "engine/object/Ref.h"

#include <memory>
#include <string>
#include <vector>

class SceneObject;
class UI_MessageBox_Update;

// Shows message boxes, one at a time. A box that is covered by a newer one comes back when the newer one closes.
class UI_MessageBox_Manager : public std::enable_shared_from_this<UI_MessageBox_Manager> {
public:
    using Action = Callback<void()>;

    static std::shared_ptr<UI_MessageBox_Manager> GetInst(SceneObject* = nullptr);

    // Show a box with one button or two. Each button closes the box, and then calls back if the owner of the callback still exists.
    // Nothing happens while another such box with this text is shown or covered: see IsKnown.
    static void Tell(std::string text, Action ok = {});
    static void Ask(std::string text, Action ok, Action cancel = {});

    // Show boxes with more options than Tell and Ask have. Their buttons don't close the box: each callback has to call
    // GetInst()->CloseUI(). needUnique: nothing happens while another box with needUnique and this text is shown or covered.
    // keepPrevious: the present box comes back later. Without keepPrevious, it is closed for good, and needUnique has no effect.
    void ShowMessageBox_OKCancel(std::string title, std::string content, Action ok, Action cancel, Action close, Action background,
                                 bool cancelShown, std::string okLabel, std::string cancelLabel, bool okIconShown, bool needUnique,
                                 bool keepPrevious);
    void ShowMessageBox_OK(std::string title, std::string content, Action ok, std::string okLabel, std::string cancelLabel,
                           bool okIconShown, bool needUnique, bool keepPrevious);
    // Without buttons: a touch anywhere runs the callback.
    void ShowMessageBox_Tips(std::string content, Action background);

    // Whether a box with this text and needUnique is shown or covered. Boxes of Tell, Ask and ShowMessageBox_Tips have needUnique.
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

    Ref<UI_MessageBox_Update> Panel;  // null while no box is open
    UI_MessageBox_Info CurInfo;
};
