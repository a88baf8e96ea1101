#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

enum class MissionState : std::int32_t { Begin, Complete, Failed };

// Tells the analytics service what players do.
class TallyoMgr {
public:
    static void Init();  // starts the service with the build's application id; call it first

    // Sets the account that later events belong to. Throws MissingReference when the service has no such account.
    static void SetAccount(const std::string& accountId, const std::string& accountName, const std::string& gameServer);
    static void SetLevel(std::int32_t level);  // throws MissingReference before SetAccount

    // The state is a MissionState; any other number is ignored. Only a failure has a cause.
    static void SetMission(const std::string& missionId, std::int32_t state, const std::string& cause);

    static void UseItem(const std::string& itemName, std::int32_t count);
    static void Purchase(const std::string& itemName, std::int32_t count, double price);  // with the game's own money
    static void OnGetReward(double amount, const std::string& source);                    // in the game's own money

    // Report a payment in the store: when it is requested, and when it has succeeded.
    static void RequestCharge(const std::string& orderId, const std::string& productId, double amount, const std::string& currencyType,
                              double virtualAmount, const std::string& paymentType);
    static void ChargeSuccess(const std::string& orderId);

    // Reports an event, whose members are a JSON object. Some ids call one of the functions above: 10001 UseItem, with "item_name" and
    // "item_number"; 10002 Purchase, with these two and "price"; 10003 OnGetReward, with "diamond_number" and "source"; 10004
    // ChargeSuccess, with "game_order_id". For these, a number that can't be read is logged and counts as 1, and a missing text throws
    // KeyError.
    static void SetEvent(std::string_view eventId, std::string_view json);

private:
    static const std::string& Account();

    static inline std::optional<std::string> account;  // its id in the service
};
