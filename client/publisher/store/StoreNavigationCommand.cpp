/*
 * Guards the count of an order and registers both command types by name, the derived one on top of
 * its base, so that an order carries its comment and callback id beside the goods.
 */
#include "client/publisher/store/StoreNavigationCommand.h"

#include "engine/base/Errors.h"
#include "engine/object/Class.h"

// Throws before it assigns, so after a bad count such as 0 the command keeps its former one, which
// is 1 at first.
void StoreNavigationCommand::SetDigitalGoodsCount(int count) {
    if (count < 1)
        throw RangeError("DigitalGoodsCount must be greater than zero.");
    _DigitalGoodsCount = count;
}

const Class<INavigationCommand> INavigationCommand::s_Class("OrvelloGames.INavigationCommand", [](Builder<INavigationCommand>& c) {
    c.New<>();
    c.Variable("ParentContainer", &INavigationCommand::ParentContainer);
    c.Variable("CanHandleBackRequest", &INavigationCommand::CanHandleBackRequest);
    c.Variable("Comment", &INavigationCommand::Comment);        // sent to the store together with the order
    c.Variable("CallbackId", &INavigationCommand::CallbackId);  // sent to the store together with the order
});

const Class<StoreNavigationCommand> StoreNavigationCommand::s_Class(
    "OrvelloGames.StoreNavigationCommand", [](Builder<StoreNavigationCommand>& c) {
        c.Base<INavigationCommand>();
        c.New<>();
        c.Variable("OpenMicrosoftPay", &StoreNavigationCommand::OpenMicrosoftPay);
        c.Variable("DigitalGoodsKey", &StoreNavigationCommand::DigitalGoodsKey);
        // A property, unlike its neighbours, so that a count set through this registration passes
        // the check in SetDigitalGoodsCount.
        c.Property("DigitalGoodsCount", &StoreNavigationCommand::DigitalGoodsCount, &StoreNavigationCommand::SetDigitalGoodsCount);
    });
