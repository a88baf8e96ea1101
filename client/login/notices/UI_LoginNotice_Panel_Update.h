#pragma once

#include "client/login/notices/NoticeInfo.h"
#include "engine/object/Behaviour.h"
#include "engine/script/Callback.h"

#include <string>
#include <vector>

class Button;
class Text;
class TextPic;
class UIDiffSizeWarpContent;
template <class T> class Class;

// Shows one notice: a title, a text with links to web pages, and a button that calls a function or opens a web page.
// Belongs to the panels "UIPrefab/UI_ServerNotice_Panel" and "UI_ServerNotice2_Panel".
class UI_LoginNotice_Panel_Update final : public Behaviour {
public:
    using Action = Callback<void(SceneObject* button)>;

    // Shows a notice. An empty caption or address is replaced by the notice's own. A ForceUpdateNotice for which HasOwnWords is
    // false gets its title, text and caption from ForceUpdateWords.
    void ShowByNoticeInfo(const NoticeInfo& notice, const Action& action, std::string caption, std::string address);
    // Without a caption there is no button. With skip, the button also closes the notice.
    void ShowByCustom(const std::string& title, const std::string& content, const std::string& caption, const std::string& address,
                      const Action& _kFunc, bool _bSkip);
    void CloseUI();
    bool IsClosed() const { return m_IsClosed; }  // a closed panel is destroyed at the end of the frame

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    static const Class<UI_LoginNotice_Panel_Update> s_Class;

    void ShowContent(const std::string& content);
    void MakeRoom();
    void FillEntry(SceneObject* entry, int index);
    void OpenLink(const std::string& address);

    Ref<SceneObject> m_ObjBlackBG, m_ObjBG0, m_ObjBG;
    Ref<Text> m_TextTitle, m_TextBtn;
    Ref<TextPic> m_TextContent;
    Ref<Button> m_ButtonGoto;
    Ref<UIDiffSizeWarpContent> m_ContentWarp;  // shows a long text in parts; without it, m_TextContent shows the whole text
    std::vector<std::string> m_ContentLines;   // the parts for m_ContentWarp
    std::string m_BtnUrl;
    bool m_IsClosed = false;
    NoticeInfoType m_NoticeType = NoticeInfoType::None;
};
