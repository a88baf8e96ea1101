/*
 * Connects three buttons to their handlers once at the start and passes each click on to the SDK's
 * shared instances, which must exist by then. Signing in and paying go to BriskSDKConector, rating
 * goes to BriskSDK. The sign-in state is polled in each frame.
 */
#include "client/publisher/store/Example.h"

#include "client/framework/DebugLog.h"
#include "client/publisher/store/BriskSDK.h"
#include "client/publisher/store/BriskSDKConector.h"
#include "engine/base/Text.h"
#include "engine/controls/Button.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Text.h"

void Example::OnStarted() {
    SignInBtn->OnClick.Add(this, &Example::SignIn);
    PayBtn->OnClick.Add(this, &Example::Pay);
    RatingBtn->OnClick.Add(this, &Example::Rating);
}

// Switches the hint's own object, not this one. Any value other than 1 hides it.
void Example::OnFrame() { Hint->GetSceneObject().SetActive(BriskSDK::_Instance->IsSignInSuccess == 1); }

void Example::SignIn() {
    DebugLog::Log("SignIn");
    BriskSDKConector::_instance->BriskLogin();
}

void Example::Pay() {
    DebugLog::Log("pay");
    BriskSDKConector::_instance->Payment("2759EFBBFA30222", "demo01", isMsPay, 1, "tovak123456789", "a74d6774-5bd6-11e7-bf13-fa163e4bc9c4");
}

// Once the SDK has started, each call of IsRatingReview sends another request to the publisher.
void Example::Rating() {
    BriskSDK& sdk = *BriskSDK::_Instance;
    Text->SetText("Rating" + ToText(sdk.IsRatingReview()));
    DebugLog::Log("Rating" + ToText(sdk.IsRatingReview()));
    if (!sdk.IsRatingReview())
        return;
    const char* const asked = "Rating///////";
    Text->SetText(asked);
    DebugLog::Log(asked);
    // Reached only when a token was there; ShowRatingReview tests the token again for itself.
    sdk.ShowRatingReview();
}

const Class<Example> Example::s_Class("Example", [](Builder<Example>& c) {
    c.Base<Behaviour>();
    // The handlers and OnFrame use these references without testing them, so a field that may be
    // missing would need a test there.
    c.Needed("SignInBtn", &Example::SignInBtn);
    c.Needed("PayBtn", &Example::PayBtn);
    c.Needed("RatingBtn", &Example::RatingBtn);
    c.Needed("Hint", &Example::Hint);
    c.Needed("Text", &Example::Text);  // shows whether the SDK had started when Rating was called
    c.Field("isMsPay", &Example::isMsPay);
    c.Function("SignIn", &Example::SignIn);
    c.Function("Pay", &Example::Pay);
    c.Function("Rating", &Example::Rating);
});
