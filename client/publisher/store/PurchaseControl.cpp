/*
 * Runs the panel on which the player picks a way to pay. initPurchase has to come first: it stores
 * what is being bought, asks PayChannel for the ways to pay, and then either goes straight to the
 * Microsoft Store or makes the buttons. A click travels by the button's name through PurchaseClick
 * and a message to Brisk_Purchase_Control. Both paths end in OpenStore, which hands a command to
 * BriskSDK and closes the panel.
 */
#include "client/publisher/store/PurchaseControl.h"

#include "client/framework/DebugLog.h"
#include "client/publisher/store/BriskSDK.h"
#include "client/publisher/store/BriskSDKConector.h"
#include "client/publisher/store/StoreNavigationCommand.h"
#include "engine/base/Errors.h"
#include "engine/base/Text.h"
#include "engine/controls/Button.h"
#include "engine/device/OpenAddress.h"
#include "engine/draw/Texture2D.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/script/ScriptValue.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/web/WebRequest.h"

void PurchaseControl::OnStarted() { exitBtn->OnClick.Add(this, &PurchaseControl::Exit); }
void PurchaseControl::OnFrame() { guide1Price->SetText(goodsPrice); }
// Tied to destruction rather than to Exit, so a shown panel that PaymentController destroys after
// an error ends the mask as well.
void PurchaseControl::OnDestroyed() { BriskSDKConector::UIEventMaskEnd(); }

void PurchaseControl::initPurchase(bool openMicrosoftPay, const std::string& key, int count, const std::optional<std::string>& comment,
                                   const std::optional<std::string>& callbackId) {
    // These four are set before anything else, because OpenStore reads them and may already run
    // within this call.
    goodsKey = key;
    goodsCount = count;
    m_Comment = comment;
    m_CallbackId = callbackId;
    const PayChannel channel(key);
    payMethods = channel.Paymethods();
    goodsPrice = channel.goodPrice;
    if (openMicrosoftPay) {
        // Ends in Exit, so the panel has already been given to Destroy when this returns.
        OpenMicrosoftStorePay();
        return;
    }
    otherPayMethod = channel.OtherPayMethod();
    CreatePayMethodButtons();
}

// When there are more ways to pay than buttons, the last button stands for all ways that have no button of their own.
void PurchaseControl::CreatePayMethodButtons() {
    int count = static_cast<int>(payMethods.size());
    // With five ways and a Num of 3, the buttons 0 and 1 keep their ways and button 2 gets the
    // collective one. The entries 3 and 4 stay in the list without a button. A Num of 5 would
    // change nothing.
    if (otherPayMethod && otherPayMethod->Num >= 1 && otherPayMethod->Num < count) {
        count = otherPayMethod->Num;
        // PaymentType stays empty and so isn't "S": a click on this button opens the publisher's
        // store address.
        payMethods[count - 1] = std::make_shared<PayMethodMode>(
            PayMethodMode{.Name = otherPayMethod->Name, .Icon = otherPayMethod->Icon, .PaymentCountry = Country("")});
    }
    for (int place = 0; place < count && CreateButton(place); ++place) {
    }
}

// Returns false when there is no group to put the button into.
bool PurchaseControl::CreateButton(int place) {
    const std::shared_ptr<PayMethodMode> method = payMethods.at(place);  // scripts of the button may replace payMethods
    payMethodBtnPrefab->Need<Button>();
    const Ref<SceneObject> button = SceneObject::Copy(payMethodBtnPrefab.Get(), {}, {});
    // The name is the place in payMethods, and PurchaseClick turns it back into a number. A button
    // with any other name would pick the wrong way or none.
    button->SetName(ToText(place));
    button->Need<Button>().OnClick.Add({this, [this, button] { PurchaseClick(button->Name()); }});
    if (Text* const name = button->GetComponentInChildren<Text>())
        name->SetText(otherPayMethod && method->Name == otherPayMethod->Name ? "..." : method->Name);
    // Runs beside the creation of the other buttons, so a slow icon doesn't hold them up.
    StartRoutine(LoadIcon(button, method->Icon));
    if (!group)
        return false;
    button->SetParent(&group->GetSceneObject());
    button->GetTransform().SetLocalScale({1, 1, 1});
    return true;
}

// Until the icon is loaded, the button has its template's picture, and the text that CreateButton has set.
Routine PurchaseControl::LoadIcon(Ref<SceneObject> target, std::string uri) {
    if (!IsWebAddress(uri))
        co_return;
    const auto request = WebRequest::Get(uri);
    co_await request;
    const Keep<Texture2D> picture = new Texture2D;
    // A failed request or an unreadable picture leaves the button with its text.
    if (!request->Error().empty() || !picture->LoadImage(*request->Bytes()))
        co_return;
    const Rect whole{0, 0, static_cast<float>(picture->Width()), static_cast<float>(picture->Height())};
    const Keep<Sprite> icon = new Sprite(picture.Get(), whole, {0, 0});  // both are destroyed with the button
    target->Need<Image>().SetSprite(icon.Get());
    if (Text* const name = target->GetComponentInChildren<Text>())
        name->SetText("");
}

void PurchaseControl::PurchaseClick(const std::string& name) {
    DebugLog::Log("button::name::" + name);
    // Scripts can call this with any text, so it has to be a number and within the list before it
    // is used as an index.
    const auto place = ParseInt32(name);
    if (!place || *place < 0 || *place >= static_cast<int>(payMethods.size()))
        throw RangeError("There is no way to pay on the button " + name);
    // The receiver is found by name, so this text has to match the one registered in s_Class.
    GetSceneObject().SendMessage("Brisk_Purchase_Control", payMethods[*place]);
}

void PurchaseControl::Brisk_Purchase_Control(const PayMethodMode& method) {
    DebugLog::Log(method.Name);
    // False even for a way of type "S": BriskSDK::OpenStore recognises that one by its
    // PaymentType.
    OpenStore(method, false);
}

void PurchaseControl::OpenMicrosoftStorePay() {
    // Made here rather than taken from payMethods, so this path works even when the publisher
    // lists no ways to pay.
    OpenStore({.Name = "微软", .PaymentType = "S", .PaymentCountry = Country("CN"), .PaymentCode = "microsoft"}, true);
}

void PurchaseControl::OpenStore(const PayMethodMode& method, bool openMicrosoftPay) {
    StoreNavigationCommand command;
    command.DigitalGoodsKey = goodsKey;
    command.SetDigitalGoodsCount(goodsCount);
    command.CallbackId = m_CallbackId;
    command.Comment = m_Comment;
    command.OpenMicrosoftPay = openMicrosoftPay;
    // If this throws, Exit is skipped. PaymentController then destroys a panel that it was just
    // setting up; after a click on a button the panel stays.
    BriskSDK::_Instance->OpenStore(command, method);
    Exit();
}

void PurchaseControl::Exit() {
    GetSceneObject().SetActive(false);  // another finger may be on the next button in this very frame
    Destroy(&GetSceneObject());
}

const Class<PurchaseControl> PurchaseControl::s_Class("PurchaseControl", [](Builder<PurchaseControl>& c) {
    c.Base<Behaviour>();
    c.Needed("guide1Price", &PurchaseControl::guide1Price);
    c.Needed("exitBtn", &PurchaseControl::exitBtn);
    c.Needed("payMethodBtnPrefab", &PurchaseControl::payMethodBtnPrefab);
    // May be missing, unlike the three above, which is why CreateButton tests it.
    c.Saved("group", &PurchaseControl::group);
    c.Function("initPurchase", &PurchaseControl::initPurchase);
    c.Function("PurchaseClick", &PurchaseControl::PurchaseClick);
    c.Function("Brisk_Purchase_Control", &PurchaseControl::Brisk_Purchase_Control);
    c.Function("Exit", &PurchaseControl::Exit);
});
