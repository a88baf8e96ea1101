/*
 * Translates what happens in the game into named calls of the platform's analytics service. The
 * functions for missions, items and payments send their arguments straight on, while those about
 * the player need the account that SetAccount has looked up and keeps in a static member. SetEvent
 * is the entry for events in JSON: it picks out the members that a known id needs and calls the
 * matching function, or sends the event on under its own id.
 */
#include "client/sdk/TallyoMgr.h"

#include "client/config/json/JsonManager.h"
#include "client/framework/Client.h"
#include "client/sdk/SDKManager.h"
#include "engine/base/Errors.h"
#include "engine/base/Format.h"
#include "engine/log/Log.h"
#include "engine/object/Errors.h"
#include "engine/platform/PlatformService.h"

namespace {

using Event = OrderedMap<std::string, Json>;

// A member of another type is accepted and turned into text, so an order id may also be a JSON
// number.
std::string TextIn(const Event& event, std::string_view name) {
    const auto member = event.find(name);
    if (member == event.end() || member->second.IsNull())
        throw KeyError("The event has no \"" + std::string(name) + "\".");
    return ToText(member->second);
}

// T follows from the parser: ParseInt32 gives an int, ParseNumber a double. Unlike TextIn, this
// doesn't throw for a missing member, which is parsed as an empty text. The complaint has to
// contain {0}, where the reason is inserted.
template <class T>
T NumberIn(const Event& event, std::string_view name, std::optional<T> (*parse)(std::string_view), std::string_view complaint) {
    const auto member = event.find(name);
    const std::string text = member == event.end() ? "" : ToText(member->second);
    if (const std::optional<T> number = parse(text))
        return *number;
    Log::Info(Format(complaint, "\"" + text + "\" is no number for \"" + std::string(name) + "\"."));
    return 1;
}

}  // namespace

void TallyoMgr::Init() { PlatformService::Analytics().Call("Start", {Client::TallyoAppID(), SDKManager::ChannelName()}); }

// --- The player ---

const std::string& TallyoMgr::Account() {
    // Empty before SetAccount, and also after a search that found nothing.
    if (!account)
        throw MissingReference("The analytics service has no account for this player.");
    return *account;
}

void TallyoMgr::SetAccount(const std::string& accountId, const std::string& accountName, const std::string& gameServer) {
    // Replaces the former account before the result is checked. If none is found, Account() throws
    // in the next line, neither name nor server is sent, and later calls of SetLevel throw as
    // well.
    account = PlatformService::Analytics().Call("FindAccount", {accountId});
    PlatformService::Analytics().Call("SetAccountName", {Account(), accountName});
    PlatformService::Analytics().Call("SetGameServer", {Account(), gameServer});
}

// Account() is evaluated before the call is made, so nothing is sent when it throws.
void TallyoMgr::SetLevel(std::int32_t level) { PlatformService::Analytics().Call("SetLevel", {Account(), level}); }

// --- What happens ---

void TallyoMgr::SetMission(const std::string& missionId, std::int32_t state, const std::string& cause) {
    // The cast is valid for any number, as the enum has a fixed underlying type. 0 begins, 1
    // completes and 2 fails a mission; 3 matches no case.
    switch (static_cast<MissionState>(state)) {
    case MissionState::Begin: PlatformService::Analytics().Call("BeginMission", {missionId}); break;
    case MissionState::Complete: PlatformService::Analytics().Call("CompleteMission", {missionId}); break;
    case MissionState::Failed: PlatformService::Analytics().Call("FailMission", {missionId, cause}); break;
    }
}

void TallyoMgr::UseItem(const std::string& itemName, std::int32_t count) {
    PlatformService::Analytics().Call("UseItem", {itemName, count});
}

void TallyoMgr::Purchase(const std::string& itemName, std::int32_t count, double price) {
    PlatformService::Analytics().Call("PurchaseItem", {itemName, count, price});
}

void TallyoMgr::OnGetReward(double amount, const std::string& source) {
    PlatformService::Analytics().Call("RewardCurrency", {amount, source});
}

void TallyoMgr::RequestCharge(const std::string& orderId, const std::string& productId, double amount, const std::string& currencyType,
                              double virtualAmount, const std::string& paymentType) {
    PlatformService::Analytics().Call("RequestCharge", {orderId, productId, amount, currencyType, virtualAmount, paymentType});
}

// Sends only the order id; amount and currency are arguments of RequestCharge.
void TallyoMgr::ChargeSuccess(const std::string& orderId) { PlatformService::Analytics().Call("ConfirmCharge", {orderId}); }

void TallyoMgr::SetEvent(std::string_view eventId, std::string_view json) {
    const std::optional<Event> event = JsonManager::DeserializeWithDigits<Event>(json);
    if (!event)
        return Log::Error(Format("自定义打点事件{0}数据源异常", eventId));
    if (eventId == "10001") {
        // Read in a statement of its own, because C++ leaves the order of evaluating arguments
        // open. So a bad number is logged before a missing item_name throws, and in that case
        // nothing is reported.
        const int count = NumberIn(*event, "item_number", ParseInt32, "获取物品使用数量失败,Exception:{0}");
        UseItem(TextIn(*event, "item_name"), count);
    } else if (eventId == "10002") {
        const int count = NumberIn(*event, "item_number", ParseInt32, "获取购买物品数量失败,Exception:{0}");
        // Each number falls back on its own: with the count "3" and an unreadable price, 3 items
        // at a price of 1 are reported.
        const double price = NumberIn(*event, "price", ParseNumber, "获取购买物品价格失败,Exception:{0}");
        Purchase(TextIn(*event, "item_name"), count, price);
    } else if (eventId == "10003") {
        const double amount = NumberIn(*event, "diamond_number", ParseNumber, "获取钻石数量失败,Exception:{0}");
        OnGetReward(amount, TextIn(*event, "source"));
    } else if (eventId == "10004") {
        ChargeSuccess(TextIn(*event, "game_order_id"));
    } else {
        // Sends the parsed members, written as JSON again, not the text that came in.
        PlatformService::Analytics().Call("Event", {eventId, JsonValue::Write(*event)});
    }
}
