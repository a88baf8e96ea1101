/*
 * Stores all orders as one JSON object under a single key of the CredentialStore, each order as a
 * member named by its orderKey. Keep and Forget read the whole object, change one member and write
 * everything back, so two changes at the same time could lose one.
 */
#include "client/publisher/store/PaidOrders.h"

#include "client/publisher/store/MicrosoftPayments.h"
#include "engine/base/Json.h"
#include "engine/device/CredentialStore.h"

namespace PaidOrders {
namespace {

constexpr std::string_view StoredKey = "PaidOrders", FulfilmentKey = "fulfilment";

// The kept orders, by their orderKey.
Json Stored() {
    const std::string text = CredentialStore::Get(StoredKey);
    return text.empty() ? Json::Object() : Json::Parse(text);
}

}  // namespace

std::vector<std::shared_ptr<MicrosoftPurchaseOrderInfo>> All() {
    std::vector<std::shared_ptr<MicrosoftPurchaseOrderInfo>> orders;
    const Json stored = Stored();
    for (const auto& [key, values] : stored.Members()) {
        MicrosoftPurchaseOrderInfo& order = *orders.emplace_back(std::make_shared<MicrosoftPurchaseOrderInfo>());
        // A text that was missing when the order was kept comes back as an empty text, not as
        // nullopt.
        for (const auto& [name, text] : MicrosoftPurchaseOrderInfo::Texts)
            order.*text = std::string(values[name].Text());
        if (const Json* const id = values.Find(FulfilmentKey))
            order.Fulfilment = TrackingId::Parse(id->Text());
    }
    return orders;
}

void Keep(const MicrosoftPurchaseOrderInfo& order) {
    Json values = Json::Object();
    for (const auto& [name, text] : MicrosoftPurchaseOrderInfo::Texts)
        values.Set(name, (order.*text).value_or(""));
    // Kept with the order, so that its report to the store can have the same id after a restart.
    if (order.Fulfilment)
        values.Set(FulfilmentKey, order.Fulfilment->Text());
    CredentialStore::Set(StoredKey, Stored().Set(order.orderKey.value_or(""), values).Write());
    CredentialStore::Save();  // at once: the player may have paid, and the process may be killed
}

void Forget(const MicrosoftPurchaseOrderInfo& order) {
    Json orders = Stored();
    // Writes nothing when the order wasn't kept.
    if (orders.Remove(order.orderKey.value_or("")))
        CredentialStore::Set(StoredKey, orders.Write());
}

}  // namespace PaidOrders
