#pragma once

#include "client/publisher/SignInControl.h"
#include "client/publisher/store/BriskSDK.h"
#include "tests/Logged.h"
#include "tests/frame/Witness.h"
#include "tests/pack/PackedContent.h"
#include "tests/tools/ServerProcess.h"
#include "tests/ui/Screen.h"

#include <memory>
#include <string>

// The sample game's account pages, with an omni-server as their publisher. Frames last 0.05 s.
class AccountScreen : public UiTest {
protected:
    AccountScreen();
    ~AccountScreen() override;

    // Starts a new publisher and initialises the SDK. `rules` sets how the publisher answers, in the lines of omni-server's rules
    // file: "/user/signin times=1 status=503\n".
    void Begin(const std::string& rules = "");
    // Opens a sign-in page.
    SignInControl* Open();

    // Objects are found by path, such as "SignUp(Clone)/Page/Back". Press calls the button's Click, even if another page covers
    // the button. Then it runs some frames, in which the publisher can answer.
    static SceneObject* Find(const std::string& path) { return SceneObject::Find(path); }
    void Press(const std::string& button, int frames = 8);
    void Type(const std::string& field, const std::string& text);
    static std::string TextOf(const std::string& field);
    static std::string Warning(const std::string& page);  // empty when none is shown
    // Fills in the sign-in page, and presses "Log in".
    void SignIn(const std::string& account, const std::string& password);
    // Fills in the page for new accounts, and presses "Sign up". Opens that page first, unless it is open.
    void SignUp(const std::string& account, const std::string& password);

    static int Flag();  // 1 while a sign-in is remembered on this device

    // Expects none of these in Log.Lines: the password "hunter2", the SDK's key and current token, and "&_=", which most addresses of
    // signed requests contain. Tests that use other passwords have to look for those themselves.
    void ExpectNoSecrets() const;

    FrameLoop Loop{0.05};
    PackedContent Content;
    std::unique_ptr<ServerProcess> Server;
    BriskSDK* Sdk = nullptr;
    Logged Log;
};
