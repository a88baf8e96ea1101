/*
 * Keeps currentRole up to date and tells the platform about the role and the payments. A new role,
 * a login and a new level rebuild currentRole and then call Upload, which joins it with
 * currentUser, the zone, the guild and the player's values in one record for WenkSDKMgr. The login
 * report has a creation time only if OnPlyerLogin or OnRoleCreate has stored one before. PayItem
 * builds its record from a script's order in a similar way. Neither sends anything while there is
 * no role.
 */
#include "client/config/DebugConfig.h"
#include "client/config/json/JsonManager.h"
#include "client/framework/Client.h"
#include "client/framework/DebugLog.h"
#include "client/net/ServerTime.h"
#include "client/role/LuaGuild.h"
#include "client/role/LuaPlayer.h"
#include "client/sdk/ProductConfig.h"
#include "client/sdk/SDKManager.h"
#include "engine/base/Errors.h"
#include "engine/base/Format.h"
#include "engine/log/Log.h"

#include <charconv>
#include <cmath>
#include <utility>

using Attr = WenkSDKMgr::AttrName;
using Record = WenkSDKMgr::WenkBaseData;

namespace {

// Keys of the player's values that are reported to the platform.
constexpr std::uint32_t SavedBalance = 1, RoleLevel = 5, RolePower = 6, VipLevel = 17;

std::int64_t PlayerValue(std::uint32_t key) { return Player::Self().GetValues().GetValue(key); }

std::string_view CodeOf(SDKManager::UploadType kind) {
    switch (kind) {
    case SDKManager::UploadType::CreateRole: return WenkSDKMgr::CREATE_ROLE;
    case SDKManager::UploadType::RoleLevelUp: return WenkSDKMgr::ROLE_LEVEL_UP;
    case SDKManager::UploadType::ExitGame: return WenkSDKMgr::EXIT_GAME;
    case SDKManager::UploadType::CompleteTutorial: return WenkSDKMgr::COMPLETE_TUTORIAL;
    case SDKManager::UploadType::PaySuccess: return WenkSDKMgr::PAY_SUCCESS;
    // EnterGame ends up here, as does a kind without a case of its own.
    default: return WenkSDKMgr::ENTER_GAME;
    }
}

void LogRole(std::string_view event, const SDKManager::RoleAttribute& role) {
    DebugLog::Log(Format("{0}-->roleId:{1}roleLevel:{2}roleName:{3}roleCT:{4}roleLUT:{5}", event, role.roleId, role.roleLevel,
                         role.roleName, role.roleCT, role.roleLUT));
}

// A script's order, as described at SDKManager::Pay. Its members are read as texts.
class Order {
public:
    explicit Order(Json members) : m_Members(std::move(members)) {
        if (!m_Members.IsObject())
            throw TypeError("An order is a JSON object.");
    }
    std::string operator[](std::string_view key) const {
        if (const Json* const value = m_Members.Find(key))
            return value->TextForm();
        // Throws instead of returning an empty text, so PayItem stops at a missing member before
        // anything is sent.
        throw KeyError("The order has no \"" + std::string(key) + "\".");
    }

private:
    Json m_Members;
};

// Formats a price as a decimal text without an exponent. Keeps only the precision of a float: about 7 digits.
std::string PriceText(const std::string& text) {
    // Unreadable text becomes NaN, so the one check below rejects it together with infinite
    // values. "6.50" gives "6.5", and "16777217" gives "16777216", the nearest float.
    const auto price = static_cast<float>(ParseNumber(text).value_or(NAN));
    if (!std::isfinite(price))
        throw FormatError("\"" + text + "\" is no price.");
    // Large enough for any finite float: the greatest has 39 digits in this notation, and the
    // smallest need fewer than 60 characters.
    char digits[128];
    return {digits, std::to_chars(digits, std::end(digits), price, std::chars_format::fixed).ptr};
}

}  // namespace

// --- The role ---

const SDKManager::RoleAttribute& SDKManager::CurrentRole() {
    if (!currentRole)
        throw KeyError("The platform is told nothing before a role is there.");
    return *currentRole;
}

void SDKManager::SetRoleOfPlayer(std::string levelUpTime) {
    const Player& player = Player::Self();
    // Copied before the assignment below replaces the role, because the creation time isn't taken
    // from the player.
    std::string creationTime = currentRole ? currentRole->roleCT : "";
    currentRole = {player.Id, PlayerValue(RoleLevel), player.NickName, std::move(creationTime), std::move(levelUpTime)};
}

void SDKManager::OnPlyerLogin(std::uint64_t creationTime) {
    if (!currentRole)
        currentRole.emplace();
    // A role made just above has id 0, level 0 and no name until OnRoleLogin or another event
    // fills them in; the time is kept then.
    currentRole->roleCT = ToText(creationTime);
    LogRole("OnPlyerLogin", *currentRole);
}

void SDKManager::OnRoleCreate(std::uint64_t roleId, const std::string& nickname, std::uint64_t creationTime) {
    // Takes the id and name from the arguments and the level as 1, without asking Player for them.
    currentRole = {roleId, 1, nickname, ToText(creationTime), ""};
    Upload(UploadType::CreateRole);
    LogRole("OnRoleCreate", *currentRole);
}

void SDKManager::OnRoleLogin() {
    SetRoleOfPlayer("");
    Upload(UploadType::EnterGame);
    LogRole("OnRoleLogin", *currentRole);
}

void SDKManager::OnValueChanged(std::uint32_t key, std::int64_t change, std::int32_t) {
    // A change from 0 is the first value that the server sends, and no new level.
    if (key != RoleLevel || change <= 0 || PlayerValue(RoleLevel) <= change)
        return;
    // The check above relies on the value already including the change. From level 9 to 10, the
    // change is 1 and 10 > 1, so it is reported; from 0 to 10, the change is 10 and it isn't. The
    // division turns milliseconds into the seconds that roleLUT holds.
    SetRoleOfPlayer(ToText(ServerTime::GetCurTime() / 1000));
    Upload(UploadType::RoleLevelUp);
}

void SDKManager::OnTutorialComplete() {
    // Upload would throw without a role; here the event is just dropped.
    if (currentRole)
        Upload(UploadType::CompleteTutorial);
}

void SDKManager::OnPaySuccess(std::string_view billNumber) {
    if (currentRole)
        Upload(UploadType::PaySuccess, billNumber);
}

void SDKManager::Upload(UploadType kind, std::string_view billNumber) {
    const RoleAttribute& role = CurrentRole();
    // Without an accepted account, the report still goes out, with empty texts for the user.
    const UserAttribute user = currentUser.value_or(UserAttribute());
    const std::shared_ptr<LuaGuild> guild = Player::Self().GetLua()->GetMyGuild();
    Record report;
    if (kind == UploadType::PaySuccess)
        report.SetData(Attr::BILL_NUMBER, billNumber);
    report.SetData(Attr::DATA_TYPE, CodeOf(kind));
    report.SetData(Attr::USER_ID, user.userId);
    report.SetData(Attr::USER_NAME, user.userName);
    report.SetData(Attr::SESSION_ID, user.userToken);
    report.SetData(Attr::SERVER_ID, Client::Zone);
    report.SetData(Attr::SERVER_NAME, Client::ZoneName);
    report.SetData(Attr::ROLE_ID, ToText(role.roleId));
    report.SetData(Attr::ROLE_NAME, role.roleName);
    report.SetData(Attr::ROLE_LEVEL, ToText(role.roleLevel));
    report.SetData(Attr::ROLE_LEVELUP_TIME, role.roleLUT);
    report.SetData(Attr::ROLE_CREATE_TIME, role.roleCT);
    report.SetData(Attr::ROLE_POWER, ToText(PlayerValue(RolePower)));
    report.SetData(Attr::VIP_LEVEL, ToText(PlayerValue(VipLevel)));
    report.SetData(Attr::PARTY_NAME, guild ? guild->Name() : "");
    report.SetData(Attr::SAVED_BALANCE, ToText(PlayerValue(SavedBalance)));
    WenkSDKMgr::Inst().UploadGameInfo(report);
}

// --- Payments ---

void SDKManager::PayItem(std::string_view orderJson, ScriptFunction callback) {
    // Stored before the order is sent, so that the result finds it. It replaces the function of an
    // earlier payment.
    payCallback = std::move(callback);
    std::optional<Json> parsed = JsonManager::DeserializeWithDigits<Json>(orderJson);
    if (!parsed)
        return;
    const Order order(*std::move(parsed));
    const std::string payType = order["pay_type"];
    const RoleAttribute& role = CurrentRole();
    const UserAttribute user = currentUser.value_or(UserAttribute());
    Record request;
    request.SetData(Attr::PAY_TYPE, payType);
    request.SetData(Attr::SERVER_ID, Client::Zone);
    request.SetData(Attr::SERVER_NAME, Client::ZoneName);
    request.SetData(Attr::USER_ID, user.userId);
    request.SetData(Attr::SESSION_ID, user.userToken);
    request.SetData(Attr::ROLE_ID, ToText(role.roleId));
    request.SetData(Attr::ROLE_NAME, role.roleName);
    request.SetData(Attr::ROLE_LEVEL, ToText(role.roleLevel));
    request.SetData(Attr::SAVED_BALANCE, ToText(PlayerValue(SavedBalance)));
    // These two types are sent with just the fields set so far. The members read below may
    // therefore be absent from such an order.
    if (payType == WenkSDKMgr::EXTRA || payType == WenkSDKMgr::EXTRA2)
        return WenkSDKMgr::Inst().PayItem(request);

    const std::string localId = order["item_local_id"];
    // With a table, "id" isn't read, so the order needn't have it; a local id that the table
    // doesn't know is sent as it is.
    request.SetData(Attr::ITEM_ID, ProductConfig::hasSeverConfig ? ProductConfig::Instance().GetProductId(localId) : order["id"]);
    request.SetData(Attr::ITEM_LOCAL_ID, localId);
    // Only a failure of the price ends here. A missing member elsewhere in the order throws out of
    // PayItem. In a test, the debug price is used and "amount" isn't read.
    try {
        const bool isTest = DebugConfig::Ask(&DebugConfig::PayDebugFlag);
        request.SetData(Attr::REAL_PRICE, PriceText(isTest ? DebugConfig::Ask(&DebugConfig::GetPayDebugValue) : order["amount"]));
    } catch (const std::exception& error) {
        Log::Error(std::string("商品价格获取失败，无法支付：") + error.what());
        return;
    }
    request.SetData(Attr::ITEM_DESC, order["desc"]);
    request.SetData(Attr::RATIO, order["ratio"]);
    // The "count" of an order for coins is how many are bought. Anything else is bought one at a time.
    const bool isCoins = ParseInt32(order["type"]) == 1;
    // With type 1, count 60 and the name "Coins", the item count is 60 and the name "60Coins".
    // With type 2, they are 1 and "Coins". The coin number is 60 in both cases.
    const std::string count = isCoins ? order["count"] : "1";
    request.SetData(Attr::ITEM_COUNT, count);
    request.SetData(Attr::COIN_NUM, order["count"]);
    request.SetData(Attr::ITEM_NAME, (isCoins ? count : "") + order["name"]);
    request.SetData(Attr::VIP_LEVEL, ToText(PlayerValue(VipLevel)));
    request.SetData(Attr::BILL_NUMBER, order["cp_order"]);
    request.SetData(Attr::CP_CALLBACK_URL, DebugConfig::Ask(&DebugConfig::GetPayCallbackUrl));
    request.SetData(Attr::GIFT_ID, "");
    // Comes last, after the whole order has been read, so an order that throws is never sent in
    // part.
    WenkSDKMgr::Inst().PayItem(request);
}
