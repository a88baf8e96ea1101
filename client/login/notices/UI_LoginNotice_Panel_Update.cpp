/*
 * Puts a notice's title, text and button into the panel's controls. ShowByNoticeInfo settles which
 * words and address to use and hands them to ShowByCustom, which fills in the text through
 * ShowContent and then binds the button. The text goes whole into m_TextContent or, when the
 * layout has m_ContentWarp, in parts that FillEntry reads from m_ContentLines by index.
 */
#include "client/login/notices/UI_LoginNotice_Panel_Update.h"

#include "client/config/StringConst.h"
#include "client/login/notices/ForceUpdateWords.h"
#include "client/ui/panels/LuaBehaviour.h"
#include "client/ui/panels/PanelManager.h"
#include "client/ui/lists/UIDiffSizeWarpContent.h"
#include "client/ui/text/TextPic.h"
#include "engine/controls/Button.h"
#include "engine/controls/Scrollbar.h"
#include "engine/controls/ScrollRect.h"
#include "engine/device/OpenAddress.h"
#include "engine/object/Class.h"
#include "engine/object/Errors.h"
#include "engine/object/SceneObject.h"

#include <algorithm>
#include <string_view>

namespace {

// Splits a text into its parts: a line that begins with | begins a new part. Empty parts are left out.
std::vector<std::string> EntriesOf(const std::string& content) {
    constexpr std::string_view Separator = "\n|";
    std::vector<std::string> entries;
    // Cuts "A\n|B\nC" into "A" and "B\nC": a plain line break stays in its part. In "A\n|\n|B",
    // begin and end are both 3 for the middle part, so it is skipped. When no separator is left,
    // end becomes the size and the loop stops.
    for (std::size_t begin = 0, end; begin < content.size(); begin = end + Separator.size()) {
        end = std::min(content.find(Separator, begin), content.size());
        if (end > begin)
            entries.push_back(content.substr(begin, end - begin));
    }
    return entries;
}

}  // namespace

void UI_LoginNotice_Panel_Update::OnCreated() {
    if (m_ContentWarp)
        m_ContentWarp->onInitializeItem = {this, &UI_LoginNotice_Panel_Update::FillEntry};
}

void UI_LoginNotice_Panel_Update::ShowByNoticeInfo(const NoticeInfo& notice, const Action& action, std::string caption,
                                                   std::string address) {
    using enum NoticeInfoValueEnum;
    m_NoticeType = static_cast<NoticeInfoType>(notice.GetInt(type));
    std::string shownTitle = notice.GetString(title), text = notice.GetString(content);
    if (caption.empty())
        caption = notice.GetString(btntext);
    if (address.empty())
        address = notice.GetString(url);
    const bool closes = notice.GetInt(skip) != 0;
    // These words replace even a caption that the caller gave. The address and the skip setting
    // stay as found above.
    if (m_NoticeType == NoticeInfoType::ForceUpdateNotice && !notice.HasOwnWords()) {
        ForceUpdateWords own;
        shownTitle = std::move(own.Title);
        text = std::move(own.Text);
        caption = std::move(own.Button);
    }
    // ShowByCustom hides the button when the caption is empty, and then nothing could call the
    // action.
    if (caption.empty() && action)  // the action needs a button
        caption = StringConst::GetText(BootTextId::Confirm).value_or("");
    ShowByCustom(shownTitle, text, caption, address, action, closes);
}

void UI_LoginNotice_Panel_Update::ShowByCustom(const std::string& title, const std::string& content, const std::string& caption,
                                               const std::string& address, const Action& _kFunc, bool _bSkip) {
    ShowContent(content);
    m_TextTitle->SetText(title);
    m_TextBtn->SetText(caption);
    SceneObject& button = m_ButtonGoto->GetSceneObject();
    button.SetActive(!caption.empty());
    m_BtnUrl = address;

    auto* clicks = GetSceneObject().GetComponent<LuaBehaviour>();
    if (!clicks)
        clicks = button.AddComponent<LuaBehaviour>();
    // The action is copied, since the caller's may be gone by the time of the click, while
    // m_BtnUrl is read at the click. With an action, the address isn't opened. Closing comes last
    // in both cases.
    clicks->AddClick(&button, {this, [this, _kFunc, _bSkip](SceneObject* clicked) {
                                   if (_kFunc)
                                       _kFunc(clicked);
                                   else if (!m_BtnUrl.empty())
                                       OpenAddress(m_BtnUrl);
                                   if (_bSkip)
                                       CloseUI();
                               }});
}

void UI_LoginNotice_Panel_Update::ShowContent(const std::string& content) {
    m_TextContent->GetSceneObject().SetActive(!m_ContentWarp);
    if (!m_ContentWarp) {
        m_TextContent->SetText(content);
        return MakeRoom();
    }
    // The old items go before m_ContentLines changes, because their indexes refer to the old
    // parts. The new parts have to be stored before AddItem, since FillEntry looks them up.
    m_ContentWarp->ClearItems();
    m_ContentLines = EntriesOf(content);
    const float width = m_TextContent->GetRectTransform().Size().x;
    for (int i = 0; i < static_cast<int>(m_ContentLines.size()); ++i) {
        // The text is hidden here and only measures: each part is set in it to learn the height
        // that its item needs at this width.
        m_TextContent->SetText(m_ContentLines[static_cast<std::size_t>(i)]);
        m_ContentWarp->AddItem(i, {width, m_TextContent->PreferredHeight()});
    }
}

// Makes a text that is the content of a ScrollRect as high as it needs, and scrolls to its first line.
void UI_LoginNotice_Panel_Update::MakeRoom() {
    RectTransform& text = m_TextContent->GetRectTransform();
    auto* const view = text.GetSceneObject().GetComponentInParent<ScrollRect>(true);
    SceneObject* const above = text.GetSceneObject().Parent();
    // The size is changed only where this text itself is what the ScrollRect moves; other layouts
    // keep theirs.
    if (!view || view->Content() != &text || !above)
        return;
    const float visible = RectTransform::OfOrMake(*above).Size().y;
    // Never lower than the parent: with 400 visible, a text that needs 250 gets 400, and one that
    // needs 900 gets 900.
    text.SetSize(RectAxis::Vertical, std::max(visible, m_TextContent->PreferredHeight()));
    view->SetNormalizedPosition(RectAxis::Vertical, 1);
}

void UI_LoginNotice_Panel_Update::FillEntry(SceneObject* entry, int index) {
    auto* const label = entry->GetComponentInChildren<Text>();
    if (!label)
        throw MissingReference("\"" + entry->Name() + "\" has no Text, nor has anything in it.");
    // An index outside the parts throws; a negative one becomes a huge number in the cast and
    // throws too.
    label->SetText(m_ContentLines.at(static_cast<std::size_t>(index)));
}

void UI_LoginNotice_Panel_Update::OnEnabled() { m_TextContent->onHrefClick.Add(this, &UI_LoginNotice_Panel_Update::OpenLink); }
void UI_LoginNotice_Panel_Update::OnDisabled() {
    if (m_TextContent)
        m_TextContent->onHrefClick.Remove(this, &UI_LoginNotice_Panel_Update::OpenLink);
}
void UI_LoginNotice_Panel_Update::OpenLink(const std::string& address) { OpenAddress(address); }

void UI_LoginNotice_Panel_Update::CloseUI() {
    // Set before closing, so that whoever still holds the panel during this frame can tell it from
    // an open one.
    m_IsClosed = true;
    PanelManager::ClosePanelUI(&GetSceneObject(), true);
}

const Class<UI_LoginNotice_Panel_Update> UI_LoginNotice_Panel_Update::s_Class(
    "UI_LoginNotice_Panel_Update", [](Builder<UI_LoginNotice_Panel_Update>& c) {
        c.Base<Behaviour>();
        c.Saved("m_ObjBlackBG", &UI_LoginNotice_Panel_Update::m_ObjBlackBG);  // has no effect
        c.Saved("m_ObjBG0", &UI_LoginNotice_Panel_Update::m_ObjBG0);          // has no effect
        c.Saved("m_ObjBG", &UI_LoginNotice_Panel_Update::m_ObjBG);            // has no effect
        c.Needed("m_TextTitle", &UI_LoginNotice_Panel_Update::m_TextTitle);
        c.Needed("m_TextContent", &UI_LoginNotice_Panel_Update::m_TextContent);
        c.Needed("m_TextBtn", &UI_LoginNotice_Panel_Update::m_TextBtn);  // the button's caption
        c.Needed("m_ButtonGoto", &UI_LoginNotice_Panel_Update::m_ButtonGoto);
        c.Saved("m_ContentWarp", &UI_LoginNotice_Panel_Update::m_ContentWarp);
    });
