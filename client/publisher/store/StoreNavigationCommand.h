#pragma once

#include "engine/object/Ref.h"

#include <optional>
#include <string>

template <class T> class Class;

// Base of StoreNavigationCommand, the only command that the publisher's store takes.
class INavigationCommand {
public:
    Ref<Object> ParentContainer;        // has no effect
    bool CanHandleBackRequest = false;  // has no effect
    std::optional<std::string> Comment, CallbackId;

private:
    static const Class<INavigationCommand> s_Class;
};

// What to buy in the publisher's store: for OpenStore of the BriskSDK.
class StoreNavigationCommand : public INavigationCommand {
public:
    StoreNavigationCommand() { CanHandleBackRequest = true; }

    bool OpenMicrosoftPay = false;               // use the Microsoft Store, whatever the pay method
    std::optional<std::string> DigitalGoodsKey;  // the publisher's name for what is bought

    int DigitalGoodsCount() const { return _DigitalGoodsCount; }
    void SetDigitalGoodsCount(int count);  // throws RangeError below 1

    int _DigitalGoodsCount = 1;

private:
    static const Class<StoreNavigationCommand> s_Class;
};
