#pragma once

#include <memory>
#include <vector>

struct MicrosoftPurchaseOrderInfo;

// Keeps the orders that the player has paid at the Microsoft Store, or may be paying: the game may end before the publisher knows of them.
// They are kept in the CredentialStore, because whoever can read an order can claim that it was paid.
namespace PaidOrders {

std::vector<std::shared_ptr<MicrosoftPurchaseOrderInfo>> All();
void Keep(const MicrosoftPurchaseOrderInfo& order);  // replaces what was kept of the same order
void Forget(const MicrosoftPurchaseOrderInfo& order);

}  // namespace PaidOrders
