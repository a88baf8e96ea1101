#pragma once

#include "client/login/notices/NoticeInfo.h"
#include "engine/base/OrderedMap.h"
#include "engine/object/Ref.h"
#include "engine/script/Callback.h"

#include <array>
#include <memory>
#include <string>
#include <vector>

class SceneObject;
class UI_LoginNotice_Panel_Update;

// What the servers have to say to players: "notice.json" in the folder of their group. Some notices come once a day, or
// again when they have a new version.
class NoticeMgr : public std::enable_shared_from_this<NoticeMgr> {
public:
    using Action = Callback<void(SceneObject* button)>;

    static NoticeMgr& Instance();

    // False, with a line in the log, when there is something that is no notice. A file that holds no list counts as one without
    // notices.
    bool Load(const std::string& path);
    void Clear() { notices.clear(); }

    // Whether it is switched on.
    bool CheckNoticeExist(NoticeInfoType type) const;

    // The action answers the button in place of the web address. As a message box, the notice shows the address in its text.
    // Unless forced, it comes only when it is due. False when nothing is shown: then there will be no answer.
    bool ShowNoticeUI(NoticeInfoType _eNoticeType, const Action& _kFunc, const std::string& _sBtnStr, const std::string& _sBtnUrl,
                      bool _bForce);
    // Any texts. With skip, the button closes the notice.
    void ShowNoticeUICustom(const std::string& _sTitle, const std::string& _sContent, const std::string& _sBtnStr,
                            const std::string& _sBtnUrl, const Action& _kFunc, bool _bSkip);
    void CloseNoticeUI();

    static void ClearNoticeVersion();  // those that were shown

private:
    NoticeMgr() = default;

    bool ParseNotices(const std::vector<Json>& list);
    void AddNotice(NoticeInfo notice);
    void LoadSeenVersions();
    void SaveSeenVersions() const;
    bool IsDue(NoticeInfoType type, const NoticeInfo& notice, bool force);
    bool IsSeen(NoticeInfoType type, const std::string& version) const;
    static void ShowMessageBox(const NoticeInfo& notice, const Action& action, const std::string& value);
    void OpenPanel(bool isBuiltIn, Callback<void()> fill);
    void FillPanel(const Callback<void()>& fill);

    OrderedMap<NoticeInfoType, std::string> seenVersions;
    OrderedMap<NoticeInfoType, NoticeInfo> notices;
    std::array<bool, static_cast<std::size_t>(NoticeInfoType::Num)> showFlags{};
    Ref<UI_LoginNotice_Panel_Update> panel;
    bool m_IsAwaited = false;  // not closed since it was asked for
};
