/*
 * Passes purchases, reports and ratings on to functions of a native library and converts the texts
 * in both directions. Purchase starts a purchase and sets the shared flags, and results are then
 * fetched and reset by separate calls. Since flags and order are static, there is one purchase at
 * a time for the whole program. TrackingId makes the ids for reports to the store and turns them
 * into hex and back.
 */
#include "client/publisher/store/MicrosoftPayments.h"

#include "client/framework/DebugLog.h"
#include "engine/base/NativeLibrary.h"
#include "engine/base/Random.h"
#include "engine/codec/Hex.h"
#include "engine/object/Class.h"

#include <cstdlib>
#include <cstring>

namespace {

// F is the plain type of the function, and has to match the library's own declaration, since the
// compiler can't compare them. Callers keep the result in a local static, so each function is
// looked up at its first use.
template <class F> F* Find(const char* function) { return NativeLibrary::Find<F>("libCL.so", function); }

// The pointer is valid only while the text exists unchanged. A missing text becomes null, not "".
const char* Give(const std::optional<std::string>& text) { return text ? text->c_str() : nullptr; }

// Copies a text of the library and frees it: the caller owns these texts.
std::optional<std::string> Take(char* text) {
    // Owned before the copy is made, so the text is freed even if copying throws. Null becomes
    // nullopt and stays distinct from an empty text.
    const std::unique_ptr<char, decltype(&std::free)> owned(text, std::free);
    return text ? std::optional<std::string>(text) : std::nullopt;
}

}  // namespace

TrackingId TrackingId::New() {
    const auto part = [] { return static_cast<std::uint16_t>(Random::Integer(0, 0x10000)); };
    // First is joined from two 16-bit parts; for the bytes of Rest only the low eight bits of a
    // part are kept.
    TrackingId id{static_cast<std::uint32_t>(part()) << 16 | part(), part(), part(), {}};
    for (std::uint8_t& byte : id.Rest)
        byte = static_cast<std::uint8_t>(part());
    // Marks the UUID as a random one: version 4.
    id.Third = static_cast<std::uint16_t>((id.Third & 0x0FFF) | 0x4000);
    // Sets the two highest bits to 10, the usual variant of a UUID: 0xFF becomes 0xBF.
    id.Rest[0] = static_cast<std::uint8_t>((id.Rest[0] & 0x3F) | 0x80);
    return id;
}

TrackingId TrackingId::Parse(std::string_view text) {
    TrackingId id{};
    const std::string bytes = Hex::Decode(text);
    // Copies 16 bytes at most. A shorter text leaves the remaining bytes zero, as set above.
    std::memcpy(&id, bytes.data(), std::min(bytes.size(), sizeof id));
    return id;
}

// Writes the bytes as they lie in memory, so on a little-endian machine a First of 0x01020304
// begins with "04030201". Parse reverses exactly this, not the usual notation with hyphens.
std::string TrackingId::Text() const { return Hex::Encode({reinterpret_cast<const char*>(this), sizeof *this}); }

using Order = MicrosoftPurchaseOrderInfo;
// PaidOrders stores the texts under these names too, so a new name wouldn't match orders that are
// already kept. An entry removed without lowering the 8 would leave a null member pointer.
const std::pair<std::string_view, std::optional<std::string> Order::*> Order::Texts[8] = {
    {"productId", &Order::productId},       {"orderKey", &Order::orderKey},       {"amount", &Order::amount},
    {"currencyCode", &Order::currencyCode}, {"description", &Order::description}, {"notifyUrl", &Order::notifyUrl},
    {"returnUrl", &Order::returnUrl},       {"secretKey", &Order::secretKey},
};

std::optional<std::string> MicrosoftPayments::Purchase(std::shared_ptr<MicrosoftPurchaseOrderInfo> order) {
    if (!isBuyEnd)
        return {};
    static const auto purchase = Find<char*(const char*, const char*, const char*)>("PurchaseConsumable");
    // Take is called only to free the returned text.
    Take(purchase(Give(order->productId), Give(order->description), ""));
    timeBegin = true;
    isBuyEnd = false;
    msOrderInfo = std::move(order);
    DebugLog::Log(">>>>>>MSPayBegin");
    waitPurchaseResult = true;
    return "";
}

std::optional<std::string> MicrosoftPayments::GetPurchaseResult() {
    static const auto get = Find<char*()>("GetPurchaseResult");
    return Take(get());
}

void MicrosoftPayments::ResetPurchaseResult() {
    static const auto reset = Find<void()>("ResetPurchaseResult");
    reset();
}

void MicrosoftPayments::ReportConsumableFulfillment(const std::optional<std::string>& productId, std::uint32_t quantity, TrackingId id) {
    static const auto report = Find<void(const char*, std::uint32_t, TrackingId)>("ReportConsumableFulfillment");
    // The id is passed by value, so the layout of TrackingId is part of the interface to the
    // library.
    report(Give(productId), quantity, id);
}

std::optional<std::string> MicrosoftPayments::GetReportResult() {
    static const auto get = Find<char*()>("GetReportResult");
    return Take(get());
}

void MicrosoftPayments::ResetReportResult() {
    static const auto reset = Find<void()>("ResetReportResult");
    reset();
}

void MicrosoftPayments::ShowRatingReview() {
    static const auto show = Find<void()>("ShowRatingReview");
    show();
}

std::optional<std::string> MicrosoftPayments::GetRatingResult() {
    static const auto get = Find<char*()>("GetRatingResult");
    return Take(get());
}

const Class<MicrosoftPayments> MicrosoftPayments::s_Class("MicrosoftPayments", [](Builder<MicrosoftPayments>& c) {
    c.Variable("isBuyEnd", &isBuyEnd);
    c.Variable("timeBegin", &timeBegin);
});
