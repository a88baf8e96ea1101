#pragma once

#include "client/publisher/store/PayChannel.h"
#include "engine/object/Behaviour.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

class Button;
class Text;
template <class T> class Class;

// The panel for one purchase: what something costs, and buttons for the ways to pay. The panel closes once the player has chosen.
class PurchaseControl final : public Behaviour {
public:
    // Asks the publisher for the price, and blocks the program for up to 10 seconds. With openMicrosoftPay, then blocks the
    // program for up to 10 more to get an order from the publisher, opens the Microsoft Store if there is an order, and closes the panel.
    void initPurchase(bool openMicrosoftPay, const std::string& key, int count, const std::optional<std::string>& comment,
                      const std::optional<std::string>& callbackId);

    // Pays in the way that belongs to a button. The button's name is the way's index.
    void PurchaseClick(const std::string& name);
    // Gets the message that a way to pay was chosen, and opens the store.
    void Brisk_Purchase_Control(const PayMethodMode& method);
    void Exit();  // closes the panel without a purchase

    void OnStarted() override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    static const Class<PurchaseControl> s_Class;

    void CreatePayMethodButtons();
    bool CreateButton(int place);
    Routine LoadIcon(Ref<SceneObject> target, std::string uri);
    void OpenMicrosoftStorePay();
    void OpenStore(const PayMethodMode& method, bool openMicrosoftPay);
    // Returns the country of the first way to pay, or withoutAny when there is no way to pay.
    std::string Country(const char* withoutAny) const { return payMethods.empty() ? withoutAny : payMethods[0]->PaymentCountry; }

    Ref<Text> guide1Price;  // shows the price
    Ref<Button> exitBtn;
    Use<SceneObject> payMethodBtnPrefab;  // the template of the buttons for the ways to pay
    Ref<Transform> group;  // the parent of the buttons for the ways to pay
    std::string goodsKey, goodsPrice;
    int goodsCount = 0;
    std::optional<std::string> m_Comment, m_CallbackId;
    std::vector<std::shared_ptr<PayMethodMode>> payMethods;
    std::optional<OtherPayMethodMode> otherPayMethod;
};
