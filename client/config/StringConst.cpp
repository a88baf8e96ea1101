/*
 * Finds a message by its id in the language that is current at the time of the call. The texts are
 * compiled in, so they need no file or pack to be loaded first. GetText gets a column from
 * CurrentLanguage, which translates LanguageMgr's variant into an index, and then searches the
 * table for the row. Nothing is remembered between calls, so a change of language shows in the
 * next text that is asked for. Placeholders such as {0} are returned as they stand, for the caller
 * to fill.
 */
#include "client/config/StringConst.h"

#include "client/config/LanguageMgr.h"
#include "engine/base/Format.h"
#include "engine/log/Log.h"

#include <algorithm>
#include <array>
#include <string_view>

namespace {

// The variants, in the order of the texts in each row of Messages. The two belong together:
// whoever moves or inserts an entry here must do the same in every row, or players see another
// language. They are the same suffixes as in KnownLanguages; a language that is added there with a
// new suffix needs a column here, too, or its players get English.
constexpr std::string_view Languages[] = {"en", "cn", "tw", "kr", "de", "th"};

// One row of the table: a message in all languages. It holds plain pointers to string literals,
// which live as long as the program, so that the whole table can be constexpr.
struct Message {
    // A BootTextId. The search stops at the first match, so a second row with the same id would
    // never be used.
    int Id;
    // The size follows Languages. A row with too many texts doesn't compile, but one with too few
    // does, and its last pointers are null. GetText would then build a std::string from null,
    // which is undefined behavior, so a new language needs a text in each row.
    std::array<const char*, std::size(Languages)> Texts;
};

// The order of the rows doesn't matter, because they are found by id. Within a row, all texts use
// the same placeholders, since the caller fills them without knowing which language it got; a
// translation may put them in another order, because they are numbered. The literals have no u8
// prefix, so the compiler's execution character set decides their bytes.
constexpr Message Messages[] = {
    {BootTextId::VersionOrChannelNotFound,
     {"The client version number does not match or the channel number is not found:\n Url[{0}]\nClient.version[{1}],Channel[{2}]",
      "客户端版本号不匹配或者找不到渠道号:\n Url[{0}]\nClient.version[{1}],Channel[{2}]",
      "用戶端版本號不匹配或者找不到管道號:\n Url[{0}]\nClient.version[{1}],Channel[{2}]",
      "클라이언트 버전 오류:\n Url[{0}]\nClient.version[{1}],Channel[{2}]",
      "Die Client-Versionsnummer stimmt nicht überein oder die Kanalnummer wurde nicht gefunden::\n Url[{0}]\nClient.version[{1}],Channel[{2}]",
      "เวอร์ชั่นแอพพลิเคชั่นไม่ตรงหรือไม่พบหมายเลขชาแนล:\n Url[{0}]\nClient.version[{1}],Channel[{2}]"}},
    {BootTextId::NoNetwork,
     {"No Internet connection! Please check your network settings.", "当前无网络，请检查您的网络设置！", "當前無網路，請檢查您的網路設置！",
      "네트워크 오류，네트워크를 다시 확인해주세요！", "Keine Internetverbindung! Bitte überprüfen Sie Ihre Netzwerkeinstellungen.",
      "ไม่พบสัญญาณอินเตอร์เน็ต，กรุณาตรวจสอบการตั้งค่าอินเตอร์เน็ตของท่าน！"}},
    {BootTextId::ServerListFailed,
     {"Failed to load the server list. Please try again!", "加载服务器列表失败，请重新尝试!", "載入伺服器列表失敗，請重新嘗試!",
      "서버 로딩 실패，다시 시도해주세요!", "Fehler beim laden der Serverliste. Bitte versuchen Sie es erneut!",
      "อัพโหลดลิสต์เซิร์ฟเวอร์ล้มเหลว，กรุณาลองใหม่อีกครั้ง!"}},
    {BootTextId::Connecting,
     {"Connecting...", "连接服务器中...", "連接伺服器中...", "서버 연결 중...", "Verbinden...", "กำลังเชื่อมต่อเซิร์ฟเวอร์..."}},
    {BootTextId::LoadFailed,
     {"Failed to load {0}. Please try again!", "加载{0}失败，请重新尝试!", "載入{0}失敗，請重新嘗試!", "{0} 로딩 실패，다시 시도해주세요!",
      "Laden von {0} fehlgeschlagen. Bitte versuchen Sie es erneut!", "อัพโหลด{0}ล้มเหลว，กรุณาลองใหม่อีกครั้ง!"}},
    {BootTextId::Confirm, {"CONFIRM", "确定", "確定", "확인", "Bestätigen", "ยืนยัน"}},
    {BootTextId::Cancel, {"CANCEL", "取消", "取消", "취소", "Abbrechen", "ยกเลิก"}},
    {BootTextId::UpdateRetryAsk,
     {"Can't update, try again please?", "不能更新资源,是否重试?", "不能更新資源,是否重試?", "업데이트 실패,다시 시도하시겠습니까?",
      "Update nicht möglich, bitte versuchen Sie erneut", "อัพโหลดข้อมูลไม่สำเร็จ,ลองใหม่อีกครั้งหรือไม่?"}},
    {BootTextId::ClearCache, {"Clear Cache", "清除缓存", "清除緩存", "캐시 삭제", "Cache leeren", "เคลียร์แคช"}},
    {BootTextId::ClearCacheAsk,
     {"Clear local cache or not?", "是否清除本地缓存??", "是否清除本地緩存??", "캐시를 삭제하시겠습니까??",
      "Wollen Sie den lokalen Cache löschen oder nicht?", "เคลียร์แคชหรือไม่??"}},
    {BootTextId::DownloadFailed,
     {"Unable to download the necessary resource files, please try again in a better network environment.",
      "无法下载到必要的资源文件，请在更好的网络环境下重试", "無法下載到必要的資源檔，請在更好的網路環境下重試",
      "필요한 리소스 다운로드가 불가능합니다. 인터넷 환경을 확인해 주세요.",
      "Die Ressourcen können nicht geladen werden, bitte versuche es mit einer anderen Internetverbindung!",
      "ไม่สามารถโหลดดาต้าที่ต้องการได้ โปรดลองใหม่หลังสัญญาณเสถียร"}},
    {BootTextId::DiskFull,
     {"There isn't enough free storage on this device. Please free {0} MB and try again!", "设备存储空间不足，请清理出{0}MB空间后重试！",
      "設備儲存空間不足，請清理出{0}MB空間後重試！", "저장 공간이 부족합니다. {0}MB를 확보한 후 다시 시도해주세요!",
      "Auf diesem Gerät ist nicht genug Speicher frei. Bitte geben Sie {0} MB frei und versuchen Sie es erneut!",
      "พื้นที่จัดเก็บในเครื่องไม่เพียงพอ กรุณาเพิ่มพื้นที่ว่าง {0} MB แล้วลองใหม่อีกครั้ง!"}},
    {BootTextId::UpdatingResources,
     {"Updating resource file...", "更新资源文件...", "更新資源檔...", "파일 업데이트 중...", "Ressourcendatei aktualisieren...",
      "ไฟล์ข้อมูลที่ต้องอัพเดท..."}},
    {BootTextId::UpdatingConfig,
     {"Updating configuration file ({0})", "更新配置文件({0})", "更新設定檔({0})", "리소스 업데이트 중({0})",
      "Konfigurationsdatei aktualisieren ({0})", "อัพเดทไฟล์ประกอบ({0})"}},
    {BootTextId::BuildingCache,
     {"The first time you enter the game you need to generate a local cache, it will take some time, please be patient.",
      "首次进入游戏需生成本地缓存，将消耗一定时间，请耐心等待...", "首次進入遊戲需生成本地緩存，將消耗一定時間，請耐心等待...",
      "첫 실행 데이터를 내려받고 있습니다，다소 시간이 소요됩니다, 잠시만 기다려주세요...",
      "Wenn Sie das erste Mal das Spiel betreten, benötigen Sie etwas Zeit, um einen lokalen Cache zu erstellen.",
      "ครั้งแรกที่เข้าเกมจะต้องสร้างแคชในตัวเครื่อง，จะใช้เวลาสักครู่，กรุณาอดใจรอ..."}},
    {BootTextId::FetchingDiffList,
     {"Get the difference file list...", "获取差异文件列表...", "獲取差異文件列表...", "리소스 파일 로딩 중...",
      "Rufen Sie die Liste der Differenzdateien ab...", "รับรายการไฟล์ที่แตกต่าง..."}},
    {BootTextId::LoadingResources, {"Loading...", "加载资源中...", "載入資源中...", "리소스 로딩 중...", "Laden...", "กำลังอัพโหลดข้อมูล..."}},
    {BootTextId::Unzipping,
     {"First time entering game, unzipping files, this process will take a while, please be patient...",
      "首次进入游戏,资源解压中,此过程不消耗流量,请耐心等待...", "首次進入遊戲,資源解壓中,此過程不消耗流量,請耐心等待...",
      "리소스를 로딩하고 있습니다, 해당 과정에서 데이터가 소모되지 않습니다!",
      "Wenn Sie das erste Mal das Spiel betreten und Dateien entpacken, wird dieser Vorgang eine Weile dauern...",
      "ครั้งแรกที่เข้าเกม,จะต้องบีบอัดข้อมูล,ขั้นตอนนี้ไม่ใช้อินเตอร์เน็ต,กรุณาอดใจรอ..."}},
    {BootTextId::LoadingData,
     {"Loading data...", "数据加载中...", "數據載入中...", "데이터 로딩 중...", "Daten laden...", "กำลังอัพโหลดข้อมูล..."}},
    {BootTextId::ReinstallClient,
     {"Loading file failed, please try to download client again.", "加载文件失败,请尝试重新下载客户端!", "載入檔失敗,請嘗試重新下載用戶端!",
      "파일 로딩 실패,게임을 다시 다운로드해주세요!",
      "Laden der Datei fehlgeschlagen. Bitte versuchen Sie erneut, den Client herunterzuladen.",
      "อัพเดทข้อมูลล้มเหลว,กรุณาดาวโหลดแอพพลิเคชั่นใหม่อีกครั้ง!"}},
    {BootTextId::FacebookLink, {"Facebook", "Facebook", "Facebook", "페이스북", "Facebook", "Facebook"}},
    {BootTextId::OtherDownloads,
     {"Other\nDownloads", "其他下载方式", "其他下載方式", "기타 다운로드 방법", "Andere\nDownloads", "ช่องทางดาวน์โหลดอื่นๆ"}},
    {BootTextId::PatchSizeWifi,
     {"{0:0.00}MB file need to be updated\nplease make sure to have WIFI", "检测到 {0:0.00}MB 补丁更新\n请在WIFI环境下载!",
      "檢測到 {0:0.00}MB 補丁更新\n請在WIFI環境下載!", " {0:0.00}MB 업데이트 파일이 확인되었습니다.\nWIFI환경에서 이용해주세요!",
      "{0:0.00} MB-Datei muss aktualisiert werden\nBitte stellen Sie sicher, das Sie WLAN haben",
      "ทดสอบถึง {0:0.00}MB อัพเดทเพิ่มเติม\nกรุณาดาวน์โหลดภายโดยใช้WIFI!"}},
    {BootTextId::ForceUpdateTitle,
     {"Mandatory update notification", "强制更新公告", "強制更新公告", "업데이트 알림", "Obligatorische Update-Benachrichtigung",
      "อัพเดทประกาศทันที"}},
    {BootTextId::ClientTooOld,
     {"The current version is out of date, please update the newest version.\nCurrent client version [{0}],server version [{1}-{2}]",
      "您的客户端版本太旧了,请更新最新版本!\n当前客户端版本号[{0}],服务器版本号[{1}-{2}]",
      "您的用戶端版本太舊了,請更新最新版本!\n當前用戶端版本號[{0}],伺服器版本號[{1}-{2}]",
      "현제 버전이 낮아 게임을 이용할 수 없습니다,최신 버전으로 다운로드해주세요!\n클라이언트 버전 [{0}],서버 버전 [{1}-{2}]",
      "Die aktuelle Version ist veraltet. Bitte aktualisieren Sie auf die neueste Version.\nAktuelle Clientversion [{0}], Serverversion [{1} - {2}]",
      "เวอร์ชั่นของแอพพลิเคชั่นของท่านเก่าเกินไป,กรุณาอัพเดทเป็นเวอร์ชั่นใหม่!\nเวอร์ชั่นปัจจุบัน[{0}],หมายเลขเซิร์ฟเวอร์[{1}-{2}]"}},
    {BootTextId::GoUpdate, {"UPDATE", "前往更新", "前往更新", "업데이트", "Aktualisieren", "อัพเดทต่อไป"}},
};

// Returns the column of the current variant: "en" gives 0, "kr" gives 3. The result is a valid
// index into Texts in every case, so GetText needs no check of its own.
std::size_t CurrentLanguage() {
    const std::string& variant = LanguageMgr::Instance().Variant();
    // The comparison is exact, so "EN" would not be found.
    const auto found = std::ranges::find(Languages, variant);
    if (found != std::end(Languages))
        return static_cast<std::size_t>(found - Languages);
    // Reached only with a variant that has no column. The warning is repeated at each call, since
    // the outcome isn't kept.
    Log::Warning(Format("找不到语言配置：{0}", variant));
    // The column of "en". English has to stay first in Languages for this to hold.
    return 0;
}

}  // namespace

// Returns nothing for an unknown id, which callers can tell from an empty text. With the variant
// "de", BootTextId::Confirm leads to column 4 and gives "Bestätigen".
std::optional<std::string> StringConst::GetText(int id) {
    // Looked up before the id, so a variant without a column is logged even when the id is
    // unknown.
    const std::size_t language = CurrentLanguage();
    const auto message = std::ranges::find(Messages, id, &Message::Id);
    // The end must be ruled out before the row is read. The literal is copied into a string that
    // the caller owns and can change, for example to fill in placeholders.
    return message == std::end(Messages) ? std::nullopt : std::optional<std::string>(message->Texts[language]);
}
