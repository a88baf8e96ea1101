/*
 * Loads the servers' notices, remembers which versions this device has shown, and shows one in a
 * message box or on a panel. Load fills the list and the flags that CheckNoticeExist reads.
 * ShowNoticeUI finds a notice, asks IsDue whether it is its turn, and then picks box or panel.
 * There is one panel at most; it may arrive after the call that asked for it, and m_IsAwaited
 * tells whether it is still wanted then.
 */
#include "client/login/notices/NoticeMgr.h"

#include "client/assets/ResourceManager.h"
#include "client/config/StringConst.h"
#include "client/config/VersionText.h"
#include "client/config/device/PlayerPrefsX.h"
#include "client/framework/DebugLog.h"
#include "client/login/notices/ForceUpdateWords.h"
#include "client/login/notices/UI_LoginNotice_Panel_Update.h"
#include "client/ui/boxes/UI_MessageBox_Manager.h"
#include "client/ui/panels/PanelManager.h"
#include "engine/base/Format.h"
#include "engine/log/Log.h"
#include "engine/object/SceneObject.h"

namespace {

constexpr std::string_view SeenVersionsKey = "NoticePrefsKey";
constexpr std::string_view DayStampKey = "LoginNoticeDataTimeTick";  // when a once-a-day notice was last shown without being forced
constexpr int ComparedNumbers = 3;

// Puts the value in the place of {0}. A pattern of the servers that is malformed is shown as it is.
std::string Fill(const std::string& pattern, const std::string& value) try {
    const auto number = ParseNumber(value);
    return number ? Format(pattern, *number) : Format(pattern, value);
} catch (const FormatError& error) {
    Log::Warning(error.what());
    return pattern;
}

}  // namespace

NoticeMgr& NoticeMgr::Instance() {
    static const std::shared_ptr<NoticeMgr> instance(new NoticeMgr);
    return *instance;
}

// --- The list ---

bool NoticeMgr::Load(const std::string& path) {
    // Has to come first: AddNotice keeps the first notice of a type, so one left from an earlier
    // load would win over the new file.
    Clear();
    LoadSeenVersions();
    if (const auto list = JsonManager::DeserializeFile<std::vector<Json>>(path))
        return ParseNotices(*list);
    DebugLog::LogError("Notice Parse Error:base node is not list");
    return true;
}

// An entry that is neither an object nor null makes the result false, but the others are still
// added. For example, [{"type": 1}, null, 5] adds one notice and returns false.
bool NoticeMgr::ParseNotices(const std::vector<Json>& list) {
    showFlags = {};
    bool isWhole = true;
    for (std::size_t i = 0; i < list.size(); ++i) {
        const std::string place = "notice.json[" + ToText(i) + "]";
        if (list[i].IsObject()) {
            AddNotice(NoticeInfo({list[i], place}));
        } else if (!list[i].IsNull()) {
            DebugLog::LogError(place + ": A notice should be an object.");
            isWhole = false;
        }
    }
    return isWhole;
}

void NoticeMgr::AddNotice(NoticeInfo notice) {
    // Read before try_emplace, which moves the notice into the list.
    const bool isShown = notice.GetInt(NoticeInfoValueEnum::show) == 1;
    const auto type = static_cast<NoticeInfoType>(notice.GetInt(NoticeInfoValueEnum::type));
    if (!notices.try_emplace(type, std::move(notice)).second)
        DebugLog::LogErrorFormat("ShowNoticeUI Error: Notice Type [{0}] is exist!", type);
    // A notice of type 7, say, stays in the list but gets no flag, so CheckNoticeExist is false
    // for it.
    if (isShown && type > NoticeInfoType::None && type < NoticeInfoType::Num)
        showFlags[static_cast<std::size_t>(type)] = true;
}

// The range is checked before the index is used. ShowNoticeUI doesn't look at these flags: it also
// shows a notice whose "show" is 0, so callers who care have to ask here.
bool NoticeMgr::CheckNoticeExist(NoticeInfoType type) const {
    return type > NoticeInfoType::None && type < NoticeInfoType::Num && showFlags[static_cast<std::size_t>(type)];
}

// --- Which were shown ---

void NoticeMgr::LoadSeenVersions() try {
    seenVersions.clear();
    if (const auto records = PlayerPrefsX::Get<std::vector<Json>>(SeenVersionsKey))
        for (const Json& record : *records)
            seenVersions.insert_or_assign(static_cast<NoticeInfoType>(ToInt32(record["type"])), record["version"].TextForm());
} catch (const std::exception& error) {
    // Drops the records that were read before the error too. Their notices then count as new.
    seenVersions.clear();
    Log::Warning("The notices that were shown can't be read: " + std::string(error.what()));
}

void NoticeMgr::SaveSeenVersions() const {
    Json records = Json::Array();
    for (const auto& [type, version] : seenVersions)
        records.Add(Json::Object().Set("type", static_cast<int>(type)).Set("version", version));
    PlayerPrefsX::Set(SeenVersionsKey, records);
}

// Deletes the stored copy only: seenVersions goes on counting until the next Load.
void NoticeMgr::ClearNoticeVersion() { PlayerPrefsX::DeleteKey(SeenVersionsKey); }

// Whether this version or a later one was shown. Never true for "0.0.0", nor for a text that is no version.
bool NoticeMgr::IsSeen(NoticeInfoType type, const std::string& version) const try {
    const auto seen = seenVersions.find(type);
    // If "1.2.0" was shown, "1.1.9" counts as seen and "1.2.1" doesn't.
    return seen != seenVersions.end() && CompareVersions(seen->second, version, ComparedNumbers) >= 0 &&
           CompareVersions(version, "0.0.0", ComparedNumbers) != 0;
} catch (const std::exception&) {
    return false;
}

// Decides whether to show the notice, and records that. One that isn't limited to once a day is
// due every time and leaves no record. Otherwise a new version is due at once, even if a notice
// was shown earlier that day, and a known or missing version waits for a new day.
bool NoticeMgr::IsDue(NoticeInfoType type, const NoticeInfo& notice, bool force) {
    if (notice.GetInt(NoticeInfoValueEnum::onceoneday) != 1)
        return true;
    const std::string version = notice.GetString(NoticeInfoValueEnum::noticeversion);
    const bool isNew = !version.empty() && !IsSeen(type, version);
    // Done before force is looked at, so a forced showing also makes the version a seen one. It
    // doesn't touch the day stamp, though, and so doesn't use up the day's showing.
    if (isNew) {
        seenVersions.insert_or_assign(type, version);
        SaveSeenVersions();
    }
    if (force)
        return true;
    // The stamp is shared by all types: a once-a-day notice of one type also holds back those of
    // the others until the next day, unless their version is new.
    if (!isNew && !PlayerPrefsX::ChecIsNewDayByKey(DayStampKey))
        return false;
    PlayerPrefsX::SaveNowTickByKey(DayStampKey);
    return true;
}

// --- Showing one ---

bool NoticeMgr::ShowNoticeUI(NoticeInfoType _eNoticeType, const Action& _kFunc, const std::string& _sBtnStr, const std::string& _sBtnUrl,
                             bool _bForce) try {
    const auto found = notices.find(_eNoticeType);
    if (found == notices.end()) {
        DebugLog::LogErrorFormat("ShowNoticeUI Error: can't find _eNoticeType[{0}]", _eNoticeType);
        return false;
    }
    const NoticeInfo notice = found->second;
    if (!IsDue(_eNoticeType, notice, _bForce))
        return false;
    if (notice.GetInt(NoticeInfoValueEnum::messagebox) == 1) {
        // A box has no button that opens an address. Here _sBtnUrl is the value for {0} in the
        // text.
        ShowMessageBox(notice, _kFunc, _sBtnUrl);
        return true;
    }
    // Notices of closed servers and of a client that is too old always use the built-in template. All others use one from
    // a pack, or the built-in one until the packs are loaded.
    const bool isBuiltIn = _eNoticeType == NoticeInfoType::CloseServerNotice || _eNoticeType == NoticeInfoType::ForceUpdateNotice ||
                           !ResourceManager::GetInst()->ResourceLoadOk();
    // The callback holds copies of the notice and the texts, since it may run when this call is
    // long over and the list has been loaded anew.
    OpenPanel(isBuiltIn, {this, [=, this] { panel->ShowByNoticeInfo(notice, _kFunc, _sBtnStr, _sBtnUrl); }});
    // A built-in panel has to be there by now; if filling it failed, it is closed again and the
    // result is false. One from a pack may still be loading, so true doesn't mean that it is
    // visible yet.
    return panel || !isBuiltIn;
} catch (const std::exception& error) {
    Log::Exception(error.what());
    return false;
}

void NoticeMgr::ShowMessageBox(const NoticeInfo& notice, const Action& action, const std::string& value) {
    const auto type = static_cast<NoticeInfoType>(notice.GetInt(NoticeInfoValueEnum::type));
    std::string text;
    // The servers' words win if the notice asks for them. Otherwise these two types use the
    // client's texts: for an update, a pattern like "Load {0} MB?" and the value "12" give "Load
    // 12 MB?".
    if (!notice.HasOwnWords() && type == NoticeInfoType::ForceUpdateNotice)
        text = ForceUpdateWords().Text;
    else if (!notice.HasOwnWords() && type == NoticeInfoType::UpdateNotice)
        text = Fill(StringConst::GetText(BootTextId::PatchSizeWifi).value_or(""), value);
    else
        text = Fill(notice.GetString(NoticeInfoValueEnum::content), value);
    const auto answered = [action] {
        // Closes this box first, since the action may open the next one.
        UI_MessageBox_Manager::GetInst()->CloseUI();
        action(nullptr);
    };
    UI_MessageBox_Manager::GetInst()->ShowMessageBox_OK("", text, {nullptr, answered}, "", "", false, true, true);
}

// Bypasses the list and IsDue, so it neither needs a loaded notice nor marks anything as shown.
void NoticeMgr::ShowNoticeUICustom(const std::string& _sTitle, const std::string& _sContent, const std::string& _sBtnStr,
                                   const std::string& _sBtnUrl, const Action& _kFunc, bool _bSkip) {
    OpenPanel(true, {this, [=, this] { panel->ShowByCustom(_sTitle, _sContent, _sBtnStr, _sBtnUrl, _kFunc, _bSkip); }});
}

// Fills the panel that is open, or opens one first.
void NoticeMgr::OpenPanel(bool isBuiltIn, Callback<void()> fill) {
    // An open panel is reused whichever template it was made from.
    if (panel && !panel->IsClosed())
        return FillPanel(fill);
    // Set before CreatePanel, whose callback may already run during the call.
    m_IsAwaited = true;
    PanelManager::CreatePanel(
        isBuiltIn ? "UIPrefab/UI_ServerNotice_Panel" : "UI_ServerNotice2_Panel",
        {this,
         [this, fill = std::move(fill)](SceneObject* object) {
             // CloseNoticeUI was called while the panel was loading, so it is closed at once
             // instead of popping up late.
             if (!m_IsAwaited)
                 return PanelManager::ClosePanelUI(object, true);
             panel = &object->Need<UI_LoginNotice_Panel_Update>();
             FillPanel(fill);
         }},
        isBuiltIn);
}

void NoticeMgr::FillPanel(const Callback<void()>& fill) try { fill(); } catch (const std::exception& error) {
    // A panel that is only half filled would stay on the screen, so it is closed.
    Log::Exception(error.what());
    CloseNoticeUI();
}

void NoticeMgr::CloseNoticeUI() {
    // Also calls off a panel that is still on its way; with none open, this is all that happens.
    m_IsAwaited = false;
    if (panel)
        panel->CloseUI();
    panel = nullptr;
}
