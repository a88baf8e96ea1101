#pragma once

#include "engine/base/Text.h"

#include <concepts>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

class Json;

// The bridge to the platform of the game's maker. Requests are calls of PlatformService::Activity. Their results arrive later in
// OnWenkSDKEvent, which changes the state in SDKManager.
class WenkSDKMgr {
public:
    class WenkBaseData;

    enum class WenkEventType : int { Init, Login, Logout, Relogin, VipInfo, ExitGame, Pay };

    // Kinds of reports, under AttrName::DATA_TYPE.
    static constexpr std::string_view ENTER_GAME = "1", CREATE_ROLE = "2", ROLE_LEVEL_UP = "3", EXIT_GAME = "4", GAME_PURCHASE = "5",
                                      COMPLETE_TUTORIAL = "6", PAY_SUCCESS = "7", CHANGE_LANGUAGE = "201", UNZIP_RES_COMPLETE = "301",
                                      UPDATE_RES_COMPLETE = "302", LOADING_COMPLETE = "303";
    // Ways to pay, under AttrName::PAY_TYPE. EXTRA and EXTRA2 are payments without an item.
    static constexpr std::string_view IAP = "1", THIRDPAY = "2", EXTRA = "3", EXTRA2 = "4";
    // The name of the scene object that receives the platform's answers.
    static constexpr std::string_view SDK_RECEIVER = "sdk_receiver";

    struct SdkResultCode;
    struct AttrName;

    static WenkSDKMgr& Inst();

    // Each of these functions makes one call of PlatformService::Activity, and throws what that throws.
    void Init();
    void Login();
    void Logout();
    void SwitchAccount();
    void PayItem(const WenkBaseData& order);
    void UploadGameInfo(const WenkBaseData& report);
    void ExitGame();
    void QuitGame();
    void OnExitGame();
    void ShowToolBar(bool shown);
    void GetVipInfo(std::string_view text);
    std::optional<std::string> GetChannel();
    std::optional<std::string> GetSdkVersion();

    // Reports a script's event to the platform if it is a purchase, with the id "10004" and a "price". Ignores all others.
    void LogEvents(std::string_view eventId, std::string_view eventJson);
    void LogEventsByDataType(std::string_view dataType);

    // Handles an answer of the platform, a JSON object. Throws when the answer can't be read or has no result code; a login that waits
    // for this answer fails then.
    void OnWenkSDKEvent(WenkEventType type, std::string_view answerJson);

    int channelId() const { return 0; }
    void SetListener() {}  // not needed: the platform sends its answers to SDK_RECEIVER

private:
    WenkSDKMgr() = default;

    static void OnInit(const WenkBaseData& answer, bool isSuccess);
    void OnLogin(const WenkBaseData& answer, bool isSuccess);
    static void OnLogout(bool isSuccess);
    static void OnPay(int resultCode);
    std::string BuildLoginInfo(const WenkBaseData& answer);
};

struct WenkSDKMgr::SdkResultCode {
    static constexpr int FAILURE = -100, SUCCESS = 100, INIT_FAILURE = 101, LOGIN_CANCEL = 201, LOGIN_FAILURE = 202, LOGIN_OTHER = 203,
                         SWITCH_FAILURE = 301, EXIT_COMFIRM = 401, EXIT_CANCEL = 402, PAY_FAILURE = 501, PAY_CANCEL = 502, PAY_PAYING = 503,
                         PAY_NOCALLBACK = 504, PAY_OTHER = 505, VIP_FAILURE = 601;
};

// The keys that the platform knows.
struct WenkSDKMgr::AttrName {
    static constexpr std::string_view APP_NAME = "app_name";
    static constexpr std::string_view APP_KEY = "app_key";
    static constexpr std::string_view APP_ID = "app_id";
    static constexpr std::string_view CHANNEL_ID = "channel_id";
    static constexpr std::string_view USER_NAME = "user_name";
    static constexpr std::string_view USER_ID = "user_id";
    static constexpr std::string_view SESSION_ID = "session_id";
    static constexpr std::string_view ACCOUNT_TYPE = "account_type";
    static constexpr std::string_view ROLE_ID = "role_id";
    static constexpr std::string_view ROLE_NAME = "role_name";
    static constexpr std::string_view ROLE_LEVEL = "role_level";
    static constexpr std::string_view ROLE_CREATE_TIME = "role_create_time";
    static constexpr std::string_view ROLE_LEVELUP_TIME = "role_levelup_time";
    static constexpr std::string_view ROLE_POWER = "role_power";
    static constexpr std::string_view ZONE_ID = "zone_id";
    static constexpr std::string_view ZONE_NAME = "zone_name";
    static constexpr std::string_view SERVER_ID = "server_id";
    static constexpr std::string_view SERVER_NAME = "server_name";
    static constexpr std::string_view SAVED_BALANCE = "saved_balance";
    static constexpr std::string_view VIP_LEVEL = "vip_level";
    static constexpr std::string_view IS_VIP = "isVip";
    static constexpr std::string_view LEVEL = "level";
    static constexpr std::string_view TYPE = "type";
    static constexpr std::string_view PARTY_NAME = "party_name";
    static constexpr std::string_view PAY_TYPE = "pay_type";
    static constexpr std::string_view REAL_PRICE = "real_price";
    static constexpr std::string_view ORGIN_PRICE = "orgin_price";
    static constexpr std::string_view ITEM_COUNT = "item_count";
    static constexpr std::string_view GOODS_NUM = "goods_num";
    static constexpr std::string_view ITEM_ID = "item_id";
    static constexpr std::string_view ITEM_LOCAL_ID = "item_local_id";
    static constexpr std::string_view ITEM_SERVER_ID = "item_server_id";
    static constexpr std::string_view ITEM_NAME = "item_name";
    static constexpr std::string_view ITEM_DESC = "item_desc";
    static constexpr std::string_view BILL_NUMBER = "bill_number";
    static constexpr std::string_view GIFT_ID = "gift_id";
    static constexpr std::string_view RATIO = "ratio";
    static constexpr std::string_view COIN_NUM = "coin_num";
    static constexpr std::string_view CP_CALLBACK_URL = "cp_callback_url";
    static constexpr std::string_view DATA_TYPE = "data_type";
    static constexpr std::string_view EXTRA_PARAMS = "extra_params";
    static constexpr std::string_view LANGUAGE_NAME = "language_name";
    static constexpr std::string_view RESERVED_PARAM_1 = "reserved_param_1";
    static constexpr std::string_view RESERVED_PARAM_2 = "reserved_param_2";
    static constexpr std::string_view RESERVED_PARAM_3 = "reserved_param_3";
    static constexpr std::string_view RESULT_CODE = "result_code";
};

// A message between the game and the platform: a JSON object. The game sets only texts and null; values from the platform may have
// other types. Keys stay in the order in which they were first set.
class WenkSDKMgr::WenkBaseData {
public:
    WenkBaseData();  // sets "data_ins_key" to the record's number in this run
    WenkBaseData(const WenkBaseData&) = delete;

    void SetData(std::string_view key, std::optional<std::string_view> text);  // nullopt becomes JSON's null
    void SetData(std::string_view key, std::same_as<int> auto number) { SetData(key, ToText(number)); }
    void SetData(std::string_view key, std::same_as<bool> auto isTrue) { SetData(key, isTrue ? "1" : "0"); }

    std::string GetData(std::string_view key) const;  // the value as text; empty if it is missing or null
    int GetInt(std::string_view key) const;           // throws FormatError or OverflowError
    bool GetBool(std::string_view key) const;         // as GetInt; only 1 is true

    std::string DataToString() const;
    // Replaces all members, "data_ins_key" too. Throws, and leaves the record empty, when the text is no JSON object. An empty
    // text or "null" only empties the record.
    void StringToData(std::string_view text);
    void copyData(const WenkBaseData& source) { StringToData(source.DataToString()); }

    // Returns the record's own object, not a copy. Null after StringToData("null"), until another function of the record is called.
    std::shared_ptr<Json> attMap() const { return m_Entries; }

private:
    Json& Entries() const;

    static inline int instanceCounter = 0;

    mutable std::shared_ptr<Json> m_Entries;
};
