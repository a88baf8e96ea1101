#pragma once

#include <memory>
#include <vector>

struct MicrosoftPurchaseOrderInfo;

// What somebody has paid at the Microsoft Store, or may be paying, until the publisher knows of it: the game may end before that.
// Out of players' sight, because who can read an order can say that it was paid.
namespace PaidOrders {

std::vector<std::shared_ptr<MicrosoftPurchaseOrderInfo>> All();
void Keep(const MicrosoftPurchaseOrderInfo& order);  // as it is now
void Forget(const MicrosoftPurchaseOrderInfo& order);

}  // namespace PaidOrders
