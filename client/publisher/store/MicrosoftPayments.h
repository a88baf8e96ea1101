#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

template <class T> class Class;

// A random UUID.
struct TrackingId {
    std::uint32_t First;
    std::uint16_t Second, Third;
    std::uint8_t Rest[8];

    static TrackingId New();
    static TrackingId Parse(std::string_view text);
    std::string Text() const;
};

// An order with the Microsoft Store, as the publisher describes it.
struct MicrosoftPurchaseOrderInfo {
    std::optional<std::string> productId;  // first the publisher's key, then the store's id
    std::optional<std::string> orderKey, amount, currencyCode, description;
    std::optional<std::string> notifyUrl, returnUrl;  // the first is requested when the order was paid, the second when it wasn't
    std::optional<std::string> secretKey;             // signs the report to notifyUrl
    std::optional<TrackingId> Fulfilment;             // the id of the report to the store; reset once the report is confirmed

    // The texts, by their names in the publisher's replies.
    static const std::pair<std::string_view, std::optional<std::string> MicrosoftPurchaseOrderInfo::*> Texts[8];
};

// The interface to the Microsoft Store. Scripts only see whether a purchase is under way: BriskSDKConector.Payment begins one.
class MicrosoftPayments {
public:
    static inline bool waitPurchaseResult = false, waitReportResult = false;
    static inline bool isBuyEnd = true;    // nothing is being bought
    static inline bool timeBegin = false;  // the BriskSDKConector polls for results
    static inline std::shared_ptr<MicrosoftPurchaseOrderInfo> msOrderInfo;  // the latest

    // Begins a purchase and returns an empty text; or returns nullopt while something else is being bought.
    static std::optional<std::string> Purchase(std::shared_ptr<MicrosoftPurchaseOrderInfo> order);
    static std::optional<std::string> GetPurchaseResult();
    static void ResetPurchaseResult();

    // Tells the store that the player has got what was paid for, so that it can be bought again.
    static void ReportConsumableFulfillment(const std::optional<std::string>& productId, std::uint32_t quantity, TrackingId id);
    static std::optional<std::string> GetReportResult();
    static void ResetReportResult();

    static void ShowRatingReview();
    static std::optional<std::string> GetRatingResult();

private:
    static const Class<MicrosoftPayments> s_Class;
};
