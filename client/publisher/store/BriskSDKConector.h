#pragma once

#include "engine/object/Behaviour.h"
#include "engine/script/Event.h"

#include <memory>
#include <optional>
#include <string>
#include <unordered_map>

class BriskSDK;
class SceneObject;
class SignInControl;
struct MicrosoftPurchaseOrderInfo;
template <class T> class Class;

using BriskSDKinitSuccessDele = Callbacks<>;
using SecondLoginDele = Callbacks<>;
using LoginResultDele = Callbacks<std::string, std::string>;  // with the user's id and token
using EnterGameDele = Callbacks<>;

// Connects the publisher's SDK to the game: opens its panels, and follows a purchase in the Microsoft Store to its end. Belongs to the
// object of the BriskSDK, which outlives all scenes. The parts of the SDK announce events and share data in the members of the class.
class BriskSDKConector final : public Behaviour {
public:
    static inline BriskSDKinitSuccessDele brisksdkInitSuccessEvent;  // the publisher has answered the SDK's start
    static inline SecondLoginDele secondLoginEvent;                  // the service has confirmed a sign-out
    static inline LoginResultDele loginResultEvent;                  // a player has signed in; gets the player's id and token
    static inline EnterGameDele enterGameEvent;                      // the signed-in player enters the game
    static inline bool UIMasking = false;                            // a panel of the SDK is open: the game should ignore touches

    static inline bool sdkInitSuccess = false;
    static inline Ref<BriskSDKConector> _instance;
    static inline Ref<BriskSDK> brisksdk;

    static inline std::string UserId, Token;                         // of the latest sign-in

    float timeCold = 3;  // seconds between two requests for a result of the Microsoft Store

    void BriskInit();  // starts the SDK
    // Opens the sign-in panel. An account that was signed in last time is signed in again; this removes all listeners of
    // secondLoginEvent. Does nothing before the SDK has started.
    void BriskLogin();
    // Begins a purchase of what the publisher sells as goodsKey, and the Microsoft Store as productId. The player chooses
    // how to pay or, with openMicrosoftPay, pays in the Microsoft Store. The publisher's store also gets comment and
    // callbackId. Scripts aren't told whether the player has paid. Before the SDK has started, nothing can be bought.
    void Payment(const std::string& goodsKey, const std::string& productId, bool openMicrosoftPay, int goodsCount,
                 const std::optional<std::string>& comment, const std::optional<std::string>& callbackId);
    // Begins an order with the Microsoft Store. Its productId changes from the publisher's key to the store's id.
    static void MicrosoftPurchase(const std::shared_ptr<MicrosoftPurchaseOrderInfo>& order);

    static void UIEventMaskBegin() { UIMasking = true; }  // sets UIMasking to true
    static void UIEventMaskEnd() { UIMasking = false; }   // sets UIMasking to false, however often UIEventMaskBegin was called

    // Returns the Microsoft Store's id for what the publisher sells as goodsKey; an empty text when no Payment has named it.
    static std::string GetMSGoodsKey(const std::string& goodsKey);

    // Copies a template into the parent, and makes the copy as large as the parent.
    static SceneObject* CreatePrefab(const SceneObject* prefab, SceneObject* parent);

    void OnCreated() override;
    void OnStarted() override;
    void OnFrame() override { PollStoreResults(); }

private:
    static const Class<BriskSDKConector> s_Class;

    static void OnSDKInitSuccess();
    static void OnLoginResult(std::string userId, std::string token);
    static void OnEnterGame();
    static void OnSecondLogin(SignInControl& panel);
    bool TryStoredSignIn();
    SignInControl& CreateSignInPanel();

    void PollStoreResults();
    void TakePurchaseResult();
    void Fulfil(const std::shared_ptr<MicrosoftPurchaseOrderInfo>& order);
    void TakeReportResult();
    void GoOnWith(const std::shared_ptr<MicrosoftPurchaseOrderInfo>& order);
    Routine OnPurchaseReported(std::shared_ptr<MicrosoftPurchaseOrderInfo> order);
    void OnPurchaseFailed(const MicrosoftPurchaseOrderInfo& order);

    // Remembers the Microsoft Store's id for a key of the publisher. If the key has an id already, that one stays.
    static void RegisterMSGoodsKey(const std::string& goodsKey, const std::string& productId);

    static inline std::unordered_map<std::string, std::string> msGoodsKeys;

    Ref<SceneObject> uiCanvas;  // the parent of the panels
    Use<SceneObject> SignInObj, purchaseObj;
    Ref<SceneObject> signInPanel;  // the latest
    float timeElapsed = 0;
};
