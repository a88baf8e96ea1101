#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

template <class T> class Class;

// 16 bytes that nothing else has.
struct TrackingId {
    std::uint32_t First;
    std::uint16_t Second, Third;
    std::uint8_t Rest[8];

    static TrackingId New();
    static TrackingId Parse(std::string_view text);
    std::string Text() const;
};

// What the publisher has noted down about something that the Microsoft Store is to sell. A text may be missing, which is not
// the same as an empty one.
struct MicrosoftPurchaseOrderInfo {
    std::optional<std::string> productId;  // first the publisher's, then the store's own
    std::optional<std::string> orderKey, amount, currencyCode, description;
    std::optional<std::string> notifyUrl, returnUrl;  // where to tell whether it was paid
    std::optional<std::string> secretKey;             // signs that
    std::optional<TrackingId> Fulfilment;             // the store hasn't said yet that it is paid and counts as consumed

    // By the publisher's names for them.
    static const std::pair<std::string_view, std::optional<std::string> MicrosoftPurchaseOrderInfo::*> Texts[8];
};

// The way to the Microsoft Store: a library, "CL", that is opened with the first call and may be missing; then each call
// throws std::runtime_error. What comes of a purchase is asked from time to time; until the store knows there is no answer,
// or an empty one.
class MicrosoftPayments {
public:
    static inline bool waitPurchaseResult = false, waitReportResult = false;
    static inline bool isBuyEnd = true;    // nothing is being bought
    static inline bool timeBegin = false;  // the connector asks for results
    static inline std::shared_ptr<MicrosoftPurchaseOrderInfo> msOrderInfo;  // the latest

    // Empty when it has begun; nothing while something else is being bought.
    static std::optional<std::string> Purchase(std::shared_ptr<MicrosoftPurchaseOrderInfo> order);
    static std::optional<std::string> GetPurchaseResult();
    static void ResetPurchaseResult();

    // Whoever has paid gets what he bought, and may buy it again.
    static void ReportConsumableFulfillment(const std::optional<std::string>& productId, std::uint32_t quantity, TrackingId id);
    static std::optional<std::string> GetReportResult();
    static void ResetReportResult();

    static void ShowRatingReview();
    static std::optional<std::string> GetRatingResult();

private:
    static const Class<MicrosoftPayments> s_Class;
};
