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

// The sample game's account pages, with a publisher of their own. Frames last 0.05 s.
class AccountScreen : public UiTest {
protected:
    AccountScreen();
    ~AccountScreen() override;

    // Starts the publisher anew, with such rules of omni-server, and the SDK.
    void Begin(const std::string& rules = "");
    // A sign-in page on the screen, ready to be touched.
    SignInControl* Open();

    // By path, such as "SignUp/Page/Back". A press does what a finger does, and gives the answer time to come.
    static SceneObject* Find(const std::string& path) { return SceneObject::Find(path); }
    void Press(const std::string& button, int frames = 8);
    void Type(const std::string& field, const std::string& text);
    static std::string TextOf(const std::string& field);
    static std::string Warning(const std::string& page);  // empty when none is shown
    // Says who he is, and lets the page sign him in.
    void SignIn(const std::string& account, const std::string& password);
    // Through the page for new accounts.
    void SignUp(const std::string& account, const std::string& password);

    static int Flag();  // 1 while a sign-in is remembered on this device

    // Expects no password, key, token or signature in the log since it was last taken.
    void ExpectNoSecrets() const;

    FrameLoop Loop{0.05};
    PackedContent Content;
    std::unique_ptr<ServerProcess> Server;
    BriskSDK* Sdk = nullptr;
    Logged Log;
};
