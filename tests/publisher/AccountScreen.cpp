/*
 * Gives the tests of the account pages their surroundings: packed content, a server, the SDK, and
 * helpers that press, type and read by path. The constructor opens the content and notes the login
 * events, Begin connects client and SDK to a new server, and Open then creates a page under Root.
 * Press and Type run frames afterwards, so that a check after them sees the effect. The destructor
 * searches the log for secrets.
 */
#include "tests/publisher/AccountScreen.h"

#include "client/config/ClientConfig.h"
#include "client/framework/Client.h"
#include "client/publisher/AccountService.h"
#include "client/publisher/store/BriskSDKConector.h"
#include "engine/base/Files.h"
#include "engine/controls/Button.h"
#include "engine/controls/InputField.h"
#include "engine/device/Preferences.h"
#include "engine/pack/Resources.h"
#include "engine/ui/Text.h"
#include "tests/Folders.h"

using namespace AccountService;

namespace {

std::map<std::string, std::string> Pages() {
    std::vector<std::string> paths{"parts/Controls.lua",         "parts/Account.lua",         "resources/Shapes/Disc.png",
                                   "resources/Shapes/Round.lua", "resources/Shapes/Thin.lua", "resources/Scenes_Publisher.lua"};
    for (const char* page : {"SignIn", "SignUp", "Guest", "BindEmail", "Purchase", "PayMethod"})
        paths.push_back("resources/publisher/" + std::string(page) + ".lua");
    auto files = FilesOfTheGame(paths);
    // These two replace the game's own files: an empty start, and a configuration whose needed
    // values Begin fills in.
    files["resources/Start.lua"] = "return {}";
    files["resources/ClientConfig.lua"] = "return ClientConfig {}";
    return files;
}

}  // namespace

AccountScreen::AccountScreen() : Content(Pages()) {
    EXPECT_TRUE(Resources::Open(Content.Out())) << Content.Messages;
    BriskSDKConector::loginResultEvent.Add({nullptr, [](std::string id, std::string token) { See(id + " is in with " + token); }});
    BriskSDKConector::enterGameEvent.Add({nullptr, [] { See("plays"); }});
}

AccountScreen::~AccountScreen() { ExpectNoSecrets(); }

// An empty text is found in any line, so "?" is looked for in place of a secret that is empty, or
// of the key if there is no SDK yet.
void AccountScreen::ExpectNoSecrets() const {
    for (const std::string& line : Log.Lines)
        for (const std::string& secret : {std::string("hunter2"), Sdk ? Sdk->appKey : "?", BriskSDK::Token, std::string("&_=")})
            EXPECT_EQ(line.find(secret.empty() ? "?" : secret), line.npos) << line;
}

// May be called several times in a test. The server is replaced each time, while the SDK object
// stays and is initialised again with the new address.
void AccountScreen::Begin(const std::string& rules) {
    Files::Write(Content.Folder + "/rules", rules);
    Server = std::make_unique<ServerProcess>(
        std::vector<std::string>{"--rules", Content.Folder + "/rules", Content.Folder, SourceFolder + "/content/server"});
    Client::Client_Config().AccountServiceBaseUrl = Server->Address();
    Client::Client_Config().ClauseModuleId = "5F1C0A9E3B7D4E62A8C4D1F09B36E7A2";
    if (!Sdk) {
        Sdk = SceneObject::Create("SDK")->AddComponent<BriskSDK>();
        Sdk->appKey = "0123456789abcdef0123456789abcdef";
    }
    Sdk->InitGame();
    Loop.Run(8);
    // Throws away the requests of the initialisation, so that the test's first Asked lists only
    // its own.
    Server->Asked();
}

SignInControl* AccountScreen::Open() {
    SceneObject* const page = BriskSDKConector::CreatePrefab(Resources::Load<SceneObject>("publisher/SignIn"), &Root->GetSceneObject());
    // The copy of a prefab has "(Clone)" after its name, but the paths in the tests begin with
    // "SignIn".
    page->SetName("SignIn");
    Loop.Run();
    return page->GetComponent<SignInControl>();
}

void AccountScreen::Press(const std::string& button, int frames) {
    SceneObject* const object = Find(button);
    // ASSERT_TRUE leaves only this function. The failure is noted, and the calling test goes on.
    ASSERT_TRUE(object) << button;
    object->GetComponent<Button>()->Click();
    Loop.Run(frames);
}

void AccountScreen::Type(const std::string& field, const std::string& text) {
    ASSERT_TRUE(Find(field)) << field;
    Find(field)->GetComponent<InputField>()->SetText(text);
    Loop.Run();
}

std::string AccountScreen::TextOf(const std::string& field) { return Find(field)->GetComponent<InputField>()->GetText(); }

// Also gives an empty text if the page itself isn't there, so an empty result doesn't prove that
// the page is open.
std::string AccountScreen::Warning(const std::string& page) {
    const SceneObject* const words = Find(page + "/Page/Warning/Words");
    return words ? words->GetComponent<Text>()->GetText() : "";
}

void AccountScreen::SignIn(const std::string& account, const std::string& password) {
    Type("SignIn/Page/Account", account);
    Type("SignIn/Page/Password", password);
    Press("SignIn/Page/Log in");
}

void AccountScreen::SignUp(const std::string& account, const std::string& password) {
    if (!Find("SignUp(Clone)"))
        Press("SignIn/Page/Sign up");
    Type("SignUp(Clone)/Page/Account", account);
    Type("SignUp(Clone)/Page/Password", password);
    Press("SignUp(Clone)/Page/Sign up");
}

int AccountScreen::Flag() { return Preferences::GetInt(SignedInKey, 0); }
