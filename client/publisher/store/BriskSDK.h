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

// The client of the publisher's web service. At start-up, it sends the game's key and data of the device, and gets the address of the
// store and a token for further requests.
class BriskSDK final : public Behaviour {
public:
    // The component in the scene. Before it is created, this is one that belongs to no scene and only holds values.
    static Ref<BriskSDK> _Instance;
    static inline std::string Token;             // of this run, not of the signed-in player; empty until the publisher has answered
    static inline std::string iAppKey;           // the appKey that InitGame has used; empty before that
    static inline std::string _user, _password;  // of the remembered account that BriskLogin signs in again

    std::string appKey;  // the game's key from the publisher
    std::string osName, osVersion, appVersion, appUrl, language;
    std::string sign;         // of the latest start-up request
    int IsSignInSuccess = 0;  // 1: an account is signed in or, before BriskLogin is called, only remembered

    void InitGame();  // starts the SDK: sends the game's key to the publisher's service
    // Throws FormatError when the reply has no store or no token.
    void ParseInitialize(const std::string& reply);

    // Downloads a web page, and blocks the program for up to 10 seconds. Returns an empty text on failure.
    static std::string GetPage(const std::string& address);
    static std::string Base64Encode(const std::string& text);

    // Lets the player choose on a panel how to pay. With openMicrosoftPay, hides the panel and opens the Microsoft Store at once. The
    // panel has to be a new copy of its template: when something fails, it is destroyed before the error is thrown on.
    static void PaymentController(SceneObject* panel, bool openMicrosoftPay, const std::string& goodsKey, int goodsCount,
                                  const std::optional<std::string>& comment, const std::optional<std::string>& callbackId);
    // Opens the publisher's store in the browser. When the pay method or the command asks for the Microsoft Store, begins an order
    // there instead, unless one is under way. Does nothing before the SDK has started.
    void OpenStore(const StoreNavigationCommand& command, const PayMethodMode& method);
    static WebAddress AppendCommand(const WebAddress& store, const StoreNavigationCommand& command, const PayMethodMode& method);
    void GetMSOrderResult(const std::string& address, const std::optional<std::string>& comment);

    // MSPurchaseSendReport tells the publisher that an order was paid, again and again until a request succeeds: the player wants what
    // they have paid for. MSPaymentCanle tells the publisher once that an order wasn't paid.
    Routine MSPurchaseSendReport(std::shared_ptr<MicrosoftPurchaseOrderInfo> order);
    void MSPaymentCanle(const MicrosoftPurchaseOrderInfo& order);
    static std::string byteToHexStr(std::string_view bytes);

    // Asks the publisher whether this player has rated the game. The answer is only logged. Returns false, and doesn't ask, before the
    // SDK has started.
    bool IsRatingReview();
    // Asks the player for a rating in the Microsoft Store. Tells the publisher of the rating if the store reports
    // success at once. Does nothing before the SDK has started.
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
