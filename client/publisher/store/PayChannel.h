#pragma once

#include "engine/web/WebAddress.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

template <class T> class Class;

// One way to pay.
struct PayMethodMode {
    std::string Name;
    std::string Icon;  // its address
    std::string PaymentType, PaymentCountry, PaymentCode;

private:
    static const Class<PayMethodMode> s_Class;
};

// Stands for all ways to pay that get no button of their own.
struct OtherPayMethodMode {
    std::string Name, Icon;
    int Num = 0;  // the greatest number of buttons, this one included; below 1: no limit
};

// What something costs, and how one can pay for it. The constructor asks the publisher, and blocks the program for up to 10 seconds.
// Without an answer everything is empty. An answer that can't be read throws FormatError.
class PayChannel {
public:
    explicit PayChannel(const std::string& key);

    const std::vector<std::shared_ptr<PayMethodMode>>& Paymethods() const { return m_Paymethods; }
    const std::optional<OtherPayMethodMode>& OtherPayMethod() const { return m_OtherPayMethod; }

    std::string goodPrice;

private:
    void RequestPayMethods(const std::string& address);
    void ParsePayMethods(const std::string& reply);

    WebAddress requestUri;
    std::string goodsId, goodsKey;
    std::vector<std::shared_ptr<PayMethodMode>> m_Paymethods;
    std::optional<OtherPayMethodMode> m_OtherPayMethod;
};
