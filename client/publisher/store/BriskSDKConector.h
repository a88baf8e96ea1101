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

// Ties the publisher's SDK to the game: opens his panels, and follows a purchase in the Microsoft Store to its end. Stands on the
// object of the BriskSDK, and outlives all scenes with it. What belongs to the class and not to its one object, the SDK's parts
// tell each other through it.
class BriskSDKConector final : public Behaviour {
public:
    static inline BriskSDKinitSuccessDele brisksdkInitSuccessEvent;  // the SDK has had its answer from the publisher
    static inline SecondLoginDele secondLoginEvent;                  // the service has confirmed a sign-out
    static inline LoginResultDele loginResultEvent;                  // somebody has signed in
    static inline EnterGameDele enterGameEvent;                      // he wants to play
    static inline bool UIMasking = false;                            // a panel of the SDK keeps fingers off the game

    static inline bool sdkInitSuccess = false;
    static inline Ref<BriskSDKConector> _instance;
    static inline Ref<BriskSDK> brisksdk;

    static inline std::string UserId, Token;                         // of the latest sign-in

    float timeCold = 3;  // seconds from one question to the Microsoft Store to the next

    void BriskInit();
    // Does nothing before the SDK has started. An account that was signed in last time is signed in again.
    void BriskLogin();
    // So much of what the publisher sells under a key, and the Microsoft Store under an id. The comment and the callback's id go on
    // to the store.
    void Payment(const std::string& goodsKey, const std::string& productId, bool openMicrosoftPay, int goodsCount,
                 const std::optional<std::string>& comment, const std::optional<std::string>& callbackId);
    // With the Microsoft Store, of which it becomes the order.
    static void MicrosoftPurchase(const std::shared_ptr<MicrosoftPurchaseOrderInfo>& order);

    // Several begins are undone by one end.
    static void UIEventMaskBegin() { UIMasking = true; }
    static void UIEventMaskEnd() { UIMasking = false; }

    // The Microsoft Store's id of what the publisher sells under this key; empty when nobody has told.
    static std::string GetMSGoodsKey(const std::string& goodsKey);

    // A copy of the template below the parent and exactly as large.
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

    // The first id of a key stays.
    static void RegisterMSGoodsKey(const std::string& goodsKey, const std::string& productId);

    static inline std::unordered_map<std::string, std::string> msGoodsKeys;

    Ref<SceneObject> uiCanvas;  // below which the panels stand
    Use<SceneObject> SignInObj, purchaseObj;
    Ref<SceneObject> signInPanel;  // the latest
    float timeElapsed = 0;
};
