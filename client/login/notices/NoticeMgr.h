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

// The servers' notices to players, from "notice.json" in the folder of the group of servers. Some notices come once a day, or again
// when they have a new version.
class NoticeMgr : public std::enable_shared_from_this<NoticeMgr> {
public:
    using Action = Callback<void(SceneObject* button)>;

    static NoticeMgr& Instance();

    // Returns false when an entry of the list is neither an object nor null, but true when the file has no list or can't be read. Logs
    // an error in all these cases.
    bool Load(const std::string& path);
    void Clear() { notices.clear(); }

    // Whether the servers have switched on the notice of this type.
    bool CheckNoticeExist(NoticeInfoType type) const;

    // Shows a notice if it is due, or if forced. Its button calls the function; without one, it opens the web address.
    // In a notice that is a message box, the button only calls the function, and the address takes the place of {0} in
    // the text. Returns false when nothing is shown: then the function isn't called.
    bool ShowNoticeUI(NoticeInfoType _eNoticeType, const Action& _kFunc, const std::string& _sBtnStr, const std::string& _sBtnUrl,
                      bool _bForce);
    // Shows a notice with any texts. With skip, its button also closes it.
    void ShowNoticeUICustom(const std::string& _sTitle, const std::string& _sContent, const std::string& _sBtnStr,
                            const std::string& _sBtnUrl, const Action& _kFunc, bool _bSkip);
    void CloseNoticeUI();

    static void ClearNoticeVersion();  // forgets which versions of notices were shown, from the next Load on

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
    bool m_IsAwaited = false;  // the panel was requested, and not closed since
};
