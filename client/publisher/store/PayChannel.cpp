/*
 * Asks the publisher for the price of something and the ways to pay for it, and reads the XML
 * reply into fields that PurchaseControl then copies. Everything happens within the constructor,
 * and the token must be set before, as it is part of the address. A missing price or a faulty way
 * to pay is only logged, while a wrong root or a missing list ends the construction with an
 * exception.
 */
#include "client/publisher/store/PayChannel.h"

#include "client/framework/DebugLog.h"
#include "client/publisher/AccountService.h"
#include "client/publisher/store/BriskSDK.h"
#include "engine/base/Errors.h"
#include "engine/base/Text.h"
#include "engine/codec/Xml.h"
#include "engine/object/Class.h"

PayChannel::PayChannel(const std::string& key)
    : requestUri(AccountService::AddressOf("/store/getGoodsPay/") + BriskSDK::Token + "?goodskey=" + key) {
    RequestPayMethods(requestUri.Absolute());
}

void PayChannel::RequestPayMethods(const std::string& address) {
    const std::string reply = BriskSDK::GetPage(address);
    if (reply.empty())
        DebugLog::Log("获取支付方式失败！");  // "getting the ways to pay has failed"
    else
        ParsePayMethods(reply);
}

void PayChannel::ParsePayMethods(const std::string& reply) {
    DebugLog::Log(reply);
    const XmlElement root = XmlElement::Parse(reply);
    if (!root.Is("ROOT"))
        throw FormatError("The publisher's answer about ways to pay is about something else");
    const XmlElement* const goods = root.Child("Goods");
    // Without goods there is no price either, so the warning below names the outermost element
    // that is missing.
    const XmlElement* const price = goods ? goods->Child("Price") : nullptr;
    if (goods) {
        goodsId = goods->Attribute("Id").value_or("");
        goodsKey = goods->Attribute("Key").value_or("");
    }
    if (price)
        goodPrice = Trim(price->Text());
    else  // a warning is enough: the store shows the price, too
        DebugLog::LogWarningFormat("The publisher's answer about ways to pay has no {0}", goods ? "Price" : "Goods");
    DebugLog::Log("goodsId" + goodsId + "      goodsKey" + goodsKey + "   Price" + goodPrice);
    for (const XmlElement& method : root.NeededChild("List").Children()) {
        try {
            // All five attributes are read before anything is added, so the list gets no
            // half-filled entry. The order of the reply is kept and becomes the order of the
            // buttons.
            m_Paymethods.push_back(std::make_shared<PayMethodMode>(PayMethodMode{
                .Name = method.NeededAttribute("Name"),
                .Icon = method.NeededAttribute("Icon"),
                .PaymentType = method.NeededAttribute("PaymentType"),
                .PaymentCountry = method.NeededAttribute("PaymentCountry"),
                .PaymentCode = method.NeededAttribute("PaymentCode"),
            }));
        } catch (const FormatError& error) {
            // One faulty entry doesn't cost the others: of three ways whose second has no Icon,
            // two remain.
            DebugLog::LogWarningFormat("A way to pay is left out: {0}", error.what());
        }
    }
    DebugLog::Log("paymethods.Count:" + ToText(m_Paymethods.size()));
    const XmlElement* const other = root.Child("OtherPayment");
    if (!other)
        return;
    // The attribute Id is used as the icon. The name is fixed, and PurchaseControl::CreateButton
    // compares it to find the button that shows "...". A Num that is missing or isn't a number
    // becomes 0, which means no limit.
    m_OtherPayMethod = {
        "otherPayMethod", other->Attribute("Id").value_or(""), ParseInt32(other->Attribute("Num").value_or("")).value_or(0)};
    DebugLog::Log("otherNumStr:::" + ToText(m_OtherPayMethod->Num));
}

const Class<PayMethodMode> PayMethodMode::s_Class("PayMethodMode", [](Builder<PayMethodMode>& c) {
    c.New<>();
    c.Variable("Name", &PayMethodMode::Name);
    c.Variable("Icon", &PayMethodMode::Icon);
    c.Variable("PaymentType", &PayMethodMode::PaymentType);  // "S": in the Microsoft Store
    c.Variable("PaymentCountry", &PayMethodMode::PaymentCountry);
    c.Variable("PaymentCode", &PayMethodMode::PaymentCode);
});
