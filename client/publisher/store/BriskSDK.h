#pragma once

#include "engine/object/Behaviour.h"
#include "engine/web/WebAddress.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>

struct MicrosoftPurchaseOrderInfo;
struct PayMethodMode;
class StoreNavigationCommand;
template <class T> class Class;

// The client of the publisher's web service. Says at start-up what game this is and on which device, and learns where the store
// is and with which token to ask for more.
class BriskSDK final : public Behaviour {
public:
    // The scene's own, once it was created. Until then one that belongs to no scene and only holds values.
    static Ref<BriskSDK> _Instance;
    // Both empty until then.
    static inline std::string Token;  // of this start, and not of the player who is signed in
    static inline std::string iAppKey;
    static inline std::string _user, _password;  // of the account that is signed in again by itself

    std::string appKey;  // as the publisher gave it to this game
    std::string osName, osVersion, appVersion, appUrl, language;
    std::string sign;         // of the latest start-up request
    int IsSignInSuccess = 0;  // 1: an account is signed in

    void InitGame();
    // Throws FormatError when the reply has no store or no token.
    void ParseInitialize(const std::string& reply);

    // A web page, waited for while nothing else goes on; but not for ever. Empty when there is none.
    static std::string GetPage(const std::string& address);
    static std::string Base64Encode(const std::string& text);

    // Lets the player choose on a panel, a fresh copy of its template, how to pay for something; or opens the Microsoft Store at
    // once, with the panel hidden.
    static void PaymentController(SceneObject* panel, bool openMicrosoftPay, const std::string& goodsKey, int goodsCount,
                                  const std::optional<std::string>& comment, const std::optional<std::string>& callbackId);
    // The publisher's store in the browser; or, when the pay method or the command wants it, an order with the Microsoft Store,
    // unless one is under way. Does nothing before the SDK has started.
    void OpenStore(const StoreNavigationCommand& command, const PayMethodMode& method);
    static WebAddress AppendCommand(const WebAddress& store, const StoreNavigationCommand& command, const PayMethodMode& method);
    void GetMSOrderResult(const std::string& address, const std::optional<std::string>& comment);

    // Tells the publisher that an order was paid, again and again until he answers: the player wants what he has paid for. Or that it
    // wasn't.
    Routine MSPurchaseSendReport(std::shared_ptr<MicrosoftPurchaseOrderInfo> order);
    void MSPaymentCanle(const MicrosoftPurchaseOrderInfo& order);
    static std::string byteToHexStr(std::string_view bytes);

    // Asks the publisher whether this player has rated the game; his answer is only logged. False before the SDK has started.
    bool IsRatingReview();
    // Asks the player for a rating in the store, and tells the publisher of it.
    void ShowRatingReview();

    void OnCreated() override;

private:
    static const Class<BriskSDK> s_Class;

    Routine RequestInit();
    void ParseOrderReply(const std::string& reply, const std::optional<std::string>& comment);
    Routine Fetch(std::string address, std::string logged);

    static inline std::optional<WebAddress> storeUri;
    std::string initUrl;
};
