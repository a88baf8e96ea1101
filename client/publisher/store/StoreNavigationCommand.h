#pragma once

#include "engine/object/Ref.h"

#include <optional>
#include <string>

template <class T> class Class;

// Where to go in the publisher's store. A text may be missing, which is not the same as an empty one.
class INavigationCommand {
public:
    Ref<Object> ParentContainer;
    bool CanHandleBackRequest = false;
    std::optional<std::string> Comment, CallbackId;

private:
    static const Class<INavigationCommand> s_Class;
};

// Opens the publisher's store to buy something.
class StoreNavigationCommand : public INavigationCommand {
public:
    StoreNavigationCommand() { CanHandleBackRequest = true; }

    bool OpenMicrosoftPay = false;  // use the Microsoft Store, whatever the pay method
    std::optional<std::string> DigitalGoodsKey;

    int DigitalGoodsCount() const { return _DigitalGoodsCount; }
    void SetDigitalGoodsCount(int count);  // throws RangeError below 1

    int _DigitalGoodsCount = 1;

private:
    static const Class<StoreNavigationCommand> s_Class;
};
