/*
 * Drives the account pages as a player would, against a running server, and checks what the game
 * hears, what the device remembers and what the server was asked. Each test calls Begin, which
 * brings up the server and the SDK, and then opens a page with Open; presses and typing run frames
 * in which replies can arrive. Happened and Server->Asked give what has come since they were last
 * called, so some calls below only throw away what came earlier.
 */
#include "client/config/ClientConfig.h"
#include "client/framework/Client.h"
#include "client/publisher/AccountService.h"
#include "client/publisher/store/BriskSDKConector.h"
#include "engine/base/Files.h"
#include "engine/controls/Button.h"
#include "engine/controls/InputField.h"
#include "engine/device/CredentialStore.h"
#include "engine/device/OpenAddress.h"
#include "engine/device/Preferences.h"
#include "engine/object/Class.h"
#include "engine/web/WebRequest.h"
#include "tests/Fuzz.h"
#include "tests/publisher/AccountScreen.h"

#include <random>

using namespace AccountService;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::MatchesRegex;
using testing::Not;

TEST_F(AccountScreen, ANewAccountIsSignedInAtOnceAndLetIntoTheGame) {
    Begin();
    // Puts the mask up first, so that the last check of this test shows that Enter takes it down.
    BriskSDKConector::UIEventMaskBegin();
    Open();
    EXPECT_FALSE(Find("SignIn/Page/Enter"));
    // Characters that can't stand in a URL, or have a meaning in one.
    SignUp("Ada & 50%Ada=1+#é", "hunter2");
    // One press sends both requests: the sign-in follows the sign-up by itself. The game hears of
    // the sign-in alone, so there is just one entry in Happened.
    EXPECT_THAT(Server->Asked(), ElementsAre("/user/normalsignup", "/user/signin"));
    EXPECT_THAT(Happened(), ElementsAre(MatchesRegex("100001 is in with [0-9a-f]{32}")));
    EXPECT_FALSE(Find("SignUp(Clone)"));
    EXPECT_EQ(Flag(), 1);
    EXPECT_EQ(Sdk->IsSignInSuccess, 1);
    EXPECT_FALSE(SignInControl::isEmailBind);
    EXPECT_TRUE(Find("SignIn/Page/Not bound"));
    EXPECT_FALSE(Find("SignIn/Page/Log in"));
    EXPECT_EQ(TextOf("SignIn/Page/Account"), "Ada & 50%Ada=1+#é");
    EXPECT_EQ(TextOf("SignIn/Page/Password"), "hunter2");
    EXPECT_TRUE(Find("SignIn/Page/Account")->GetComponent<InputField>()->IsReadOnly());
    EXPECT_EQ(CredentialStore::Get("Password"), "") << "that one is the game's own login";

    Press("SignIn/Page/Enter", 1);
    EXPECT_THAT(Happened(), ElementsAre("plays"));
    EXPECT_FALSE(Find("SignIn"));
    EXPECT_FALSE(BriskSDKConector::UIMasking);
}

TEST_F(AccountScreen, SwitchingAccountsClearsTheFieldsAndRefusalsAreShown) {
    Begin();
    Open();
    SignUp("Ada", "hunter2");
    Press("SignIn/Page/Switch");
    EXPECT_EQ(Flag(), 0);
    EXPECT_EQ(Sdk->IsSignInSuccess, 0);
    // Joined, the two texts are empty only if each of them is.
    EXPECT_EQ(TextOf("SignIn/Page/Account") + TextOf("SignIn/Page/Password"), "");
    EXPECT_EQ(Preferences::GetText("User"), "Ada") << "remembered all the same";
    EXPECT_THAT(Log.Take(), Contains("info: Sign Out Success!"));

    // Drops what was heard of the first sign-in, so that IsEmpty below speaks of the refused one.
    Happened();
    SignIn("Ada", "hunter3");
    EXPECT_THAT(Warning("SignIn"), HasSubstr("no such account"));
    EXPECT_THAT(Happened(), IsEmpty());
    SignInControl::_Instance->ExitUI();
    Loop.Run();
    EXPECT_TRUE(Find("SignIn")) << "only who is signed in may go";
    SignIn("Ada", "hunter2");
    EXPECT_EQ(Warning("SignIn"), "");
    EXPECT_EQ(Flag(), 1);
    Press("SignIn/Page/Signed in/Close", 1);
    EXPECT_FALSE(Find("SignIn"));

    Open();
    Press("SignIn/Page/Switch");  // signs out, although this new page has sent no sign-in
    EXPECT_EQ(Flag(), 0);
    // "Ada" exists at the server since the first sign-up. The refusal is shown on the page for new
    // accounts, which stays open until Back is pressed.
    SignUp("Ada", "hunter4");
    EXPECT_THAT(Warning("SignUp(Clone)"), HasSubstr("Somebody else"));
    Press("SignUp(Clone)/Page/Back", 1);
    EXPECT_FALSE(Find("SignUp(Clone)"));

    // Makes the device remember a sign-in with a password that the server doesn't know. The page
    // offers Enter all the same, and the refusal comes when that is pressed.
    Preferences::SetInt(SignedInKey, 1);
    CredentialStore::Set(PasswordKey, "changed elsewhere since");
    Loop.Run();
    Press("SignIn/Page/Enter");
    EXPECT_THAT(Warning("SignIn"), HasSubstr("no such account"));
    Press("SignIn/Page/Switch");
    EXPECT_EQ(Warning("SignIn"), "");
}

TEST_F(AccountScreen, AGuestGetsAnAccountWithoutTypingOne) {
    Begin();
    Open();
    SignIn("Ada", "forgotten");
    // Twelve frames instead of the usual eight, as a guest needs two replies one after the other:
    // getNewAccount for a name, then normalsignup.
    Press("SignIn/Page/Visit", 12);
    EXPECT_THAT(Server->Asked(), ElementsAre("/user/signin", "/user/getNewAccount", "/user/normalsignup"));
    EXPECT_THAT(TextOf("Guest(Clone)/Page/Account"), MatchesRegex("Account  \\|     guest[0-9]+"));
    // The first 13 characters are the caption in front of the password. Without them, the rest can
    // be compared with what the device stores.
    const std::string password = TextOf("Guest(Clone)/Page/Password").substr(13);
    EXPECT_EQ(Preferences::GetText("User"), "Ada");
    Press("Guest(Clone)/Page/Go on");
    EXPECT_FALSE(Find("Guest(Clone)"));
    EXPECT_THAT(Happened(), ElementsAre(HasSubstr("100001 is in with ")));
    EXPECT_EQ(Flag(), 1);
    EXPECT_EQ(CredentialStore::Get(PasswordKey), password);
    EXPECT_THAT(TextOf("SignIn/Page/Account"), MatchesRegex("guest[0-9]+"));
    // ExpectNoSecrets knows only fixed passwords. This one is made up during the test, so the log
    // has to be searched for it here.
    for (const std::string& line : Log.Lines)
        EXPECT_THAT(line, AllOf(Not(HasSubstr(password)), Not(HasSubstr("guest"))));

    // A guest who closes the page by its cross isn't remembered.
    Press("SignIn/Page/Switch");
    EXPECT_EQ(Flag(), 0);
    Press("SignIn/Page/Visit");
    Press("Guest(Clone)/Page/Close", 1);
    EXPECT_EQ(Preferences::GetText("User") + CredentialStore::Get(PasswordKey), "");
    EXPECT_FALSE(Find("Guest(Clone)"));
}

TEST_F(AccountScreen, AnAddressIsBoundByTheCodeThatItGets) {
    Begin();
    Open();
    SignUp("Ada", "hunter2");
    Press("SignIn/Page/Bind");
    Type("BindEmail(Clone)/Page/Address", "ada+game@example.org");
    Type("BindEmail(Clone)/Page/Code", "nonsense");
    Press("BindEmail(Clone)/Page/Send");
    EXPECT_EQ(Warning("BindEmail(Clone)"), "");
    Press("BindEmail(Clone)/Page/Bind");
    // For a wrong code, the page shows the reply as JSON text, not a sentence of its own.
    EXPECT_EQ(Warning("BindEmail(Clone)"), "{\"stu\":3}");
    EXPECT_THAT(Log.Take(), Contains("info: /user/sendIdentiEmail/bindEmailSave"));

    // The test server keeps the mail for an address and hands it out under /mail/. The code is the
    // six characters from offset 11 of its text.
    const auto mail = WebRequest::Get(Server->Address() + "/mail/ada+game@example.org");
    ASSERT_TRUE(mail->Wait(5));
    Type("BindEmail(Clone)/Page/Code", mail->Text().substr(11, 6));
    Happened();
    Press("BindEmail(Clone)/Page/Bind");
    // Binding an address leads straight into the game: the sign-in page closes without a press of
    // Enter.
    EXPECT_THAT(Happened(), ElementsAre("plays"));
    EXPECT_FALSE(Find("SignIn"));

    // "Log in" isn't on the page while a sign-in is remembered, and the helper SignIn has to press
    // it.
    Preferences::SetInt(SignedInKey, 0);
    Open();
    SignIn("Ada", "hunter2");
    EXPECT_TRUE(SignInControl::isEmailBind);
    EXPECT_FALSE(Find("SignIn/Page/Not bound"));
    EXPECT_FALSE(Find("SignIn/Page/Bind"));
}

TEST_F(AccountScreen, PagesOfTheServiceOpenInTheBrowser) {
    Begin();
    Open();
    Press("SignIn/Page/Terms");
    Press("SignIn/Page/Forgotten");
    Press("SignIn/Page/Sign up", 1);
    Press("SignUp(Clone)/Page/Terms");
    const std::string page = Server->Address() + "/user/module/";
    // The long part is the ClauseModuleId that Begin sets, and both pages lead to the same terms.
    // The page for forgotten passwords goes by the SDK's current token instead.
    const std::string terms = page + "5F1C0A9E3B7D4E62A8C4D1F09B36E7A2?action=clause";
    EXPECT_THAT(OpenedAddresses(), ElementsAre(terms, page + BriskSDK::Token + "?action=retrieve", terms));
}

// In each round, the service fails in another way. That must not count as a success, and the next press has to work.
TEST_F(AccountScreen, AfterAnyFailureTheNextPressWorks) {
    for (const std::string failure : {"answer=1", "status=503", "cut=5", "answer=nonsense", "mute=0"}) {
        SCOPED_TRACE(failure);
        // Makes one line of rules, such as "/user/signin times=1 cut=5". With times=1, only the
        // first request to that path fails, and the one after it gets a good answer.
        const auto fail = [&](const std::string& path) { return path + " times=1 " + failure + "\n"; };
        Begin(fail("/user/normalsignup") + fail("/user/signin") + fail("/user/signout") + fail("/user/sendIdentiEmail/*"));
        SignInControl* const page = Open();
        SignUp("Ada", "hunter2");
        ASSERT_TRUE(Find("SignUp(Clone)"));
        // Only "answer=1" is a reply that has words for the player. The other failures leave the
        // warning empty.
        EXPECT_EQ(Warning("SignUp(Clone)"), failure == "answer=1" ? "Not now, please (1)." : "");
        SignUp("Bo", "hunter2");  // if the answer broke off, the service may have created "Ada" all the same
        ASSERT_FALSE(Find("SignUp(Clone)"));
        // The second sign-up succeeds, but the sign-in that follows it by itself meets the failure
        // set for /user/signin. So Bo isn't signed in until "Log in" is pressed.
        EXPECT_EQ(Flag(), 0);
        SignIn("Bo", "hunter2");
        EXPECT_EQ(Flag(), 1);
        Press("SignIn/Page/Bind", 1);
        Type("BindEmail(Clone)/Page/Address", "ada@example.org");
        // The first press meets the failure of sendIdentiEmail, the second doesn't. After both,
        // Back has to work.
        Press("BindEmail(Clone)/Page/Send");
        Press("BindEmail(Clone)/Page/Send");
        Press("BindEmail(Clone)/Page/Back", 1);
        Press("SignIn/Page/Switch");
        EXPECT_EQ(Flag(), 1) << "the service hasn't let him go";
        Press("SignIn/Page/Switch");
        EXPECT_EQ(Flag(), 0);
        // Find goes by name, so the old page has to be gone before the next one is called "SignIn"
        // too.
        Destroy(&page->GetSceneObject());
        Loop.Run();

        Begin(fail("/user/getNewAccount") + fail("/user/signin"));
        Destroy(&Open()->GetSceneObject());
        Loop.Run();
        SignInControl* const next = Open();
        // The first visit fails at getNewAccount, so the player returns and tries again. The
        // second visit gets an account. Its first "Go on" fails at the sign-in, yet the account is
        // already remembered, and the last "Go on" signs in and closes the page.
        Press("SignIn/Page/Visit", 12);
        Press("Guest(Clone)/Page/Go on");
        Press("Guest(Clone)/Page/Return", 1);
        Press("SignIn/Page/Visit", 12);
        Press("Guest(Clone)/Page/Go on");
        EXPECT_EQ(Flag(), 1) << "he may not have noted down his password";
        Press("Guest(Clone)/Page/Go on");
        EXPECT_FALSE(Find("Guest(Clone)"));
        EXPECT_EQ(Flag(), 1);
        Destroy(&next->GetSceneObject());
        Loop.Run();
        // The next round starts with a page on which nobody is signed in.
        Preferences::SetInt(SignedInKey, 0);
    }
}

// The service answers neither the first sign-in, which is a guest's, nor the first sign-out, and is slow to answer the third sign-in. As
// long as it is silent, nobody is signed in, and the player can go back.
TEST_F(AccountScreen, WhoWaitsForTheServiceIsNobodyAndMayTurnBack) {
    Begin("/user/signin times=1 mute=0\n/user/signin times=1 delay=0\n/user/signin times=1 delay=0.5\n/user/signout times=1 mute=0\n");
    SignInControl* const page = Open();
    Press("SignIn/Page/Visit", 12);
    Press("Guest(Clone)/Page/Go on");
    Press("Guest(Clone)/Page/Return", 1);
    EXPECT_EQ(Sdk->IsSignInSuccess, 0);
    // The guest is remembered although his sign-in got no reply, so Enter is there. It sends the
    // second sign-in, which is answered at once.
    Press("SignIn/Page/Enter");
    EXPECT_THAT(Happened(), ElementsAre(HasSubstr("100001 is in")));

    Sdk->IsSignInSuccess = 0;
    // This must not be heard: the last check of the test expects that nothing happened.
    BriskSDKConector::secondLoginEvent.Add({nullptr, [] { See("signs in again"); }});
    page->SignOutAsync();
    Loop.Run(8);
    // Enter is locked while the sign-out has no reply. Switch still works, and forgets the sign-in
    // without waiting for the server.
    EXPECT_FALSE(Find("SignIn/Page/Enter")->GetComponent<Button>()->CanBeUsed());
    Press("SignIn/Page/Switch");
    EXPECT_EQ(Flag(), 0);

    Preferences::SetInt(SignedInKey, 1);
    page->SignInAsync(Preferences::GetText("User"), CredentialStore::Get(PasswordKey));
    Loop.Run();
    Press("SignIn/Page/Switch", 1);
    Type("SignIn/Page/Account", "Bo");
    // Twenty frames are 1 s, twice the 0.5 s by which the reply is delayed, so it falls into this
    // time. It must neither sign anybody in nor replace the name typed meanwhile.
    Loop.Run(20);
    EXPECT_EQ(Flag(), 0);
    EXPECT_EQ(TextOf("SignIn/Page/Account"), "Bo");
    EXPECT_THAT(Happened(), IsEmpty());
}

TEST_F(AccountScreen, RepliesCountByTheirOutermostElement) {
    // Heard is the one line that the game has to hear, or empty if it must hear nothing.
    struct Case {
        std::string Reply, Heard, Warning;
        int Flag;
    };
    // In the first case, white space around the values is dropped: " 7\n" and "\tt " are heard as
    // "7 is in with t". A missing token, a lower-case "error", a namespace, a User inside another
    // element and an external entity all leave the player signed out.
    const std::vector<Case> cases = {
        {"<User Account=''><Id> 7\n</Id><Token>\tt </Token></User>", "7 is in with t", "", 1},
        {"<User Account='a'><Id>7</Id></User>", "", "", 0},
        {"<Error Message='1'/>", "", "1", 0},  // only a text: 1 is no sign of success
        {"<Error/>", "", "", 0},
        {"<error Message='No'/>", "", "", 0},
        {"<Error xmlns='urn:x' Message='No'/>", "", "", 0},
        {"<Reply><User Account='a'><Id>7</Id><Token>t</Token></User></Reply>", "", "", 0},
        {"<!DOCTYPE User [<!ENTITY x SYSTEM 'file:///etc/hostname'>]><User Account='a'><Id>&x;</Id><Token>t</Token></User>", "", "", 0},
    };
    Begin();
    Client::Client_Config().AccountServiceBaseUrl += "/files";  // plain files, which the test writes: no service replies there
    Open();
    Files::MakeFolder(Content.Folder + "/files/user");
    for (const Case& one : cases) {
        SCOPED_TRACE(one.Reply);
        Files::Write(Content.Folder + "/files/user/signin", one.Reply);
        Preferences::SetInt(SignedInKey, 0);
        Sdk->IsSignInSuccess = 0;
        Loop.Run();
        SignIn("Ada", "hunter2");
        EXPECT_THAT(Happened(), one.Heard.empty() ? testing::Matcher<std::vector<std::string>>(IsEmpty()) : ElementsAre(one.Heard));
        EXPECT_EQ(Warning("SignIn"), one.Warning);
        EXPECT_EQ(Flag(), one.Flag);
        // Turns the page off and on, so that each case starts from a fresh page. While it is off,
        // it is reached through its parent rather than by its path.
        Find("SignIn")->SetActive(false);
        Root->GetSceneObject().FindChild("SignIn")->SetActive(true);
    }
    // Only "False" with a capital and the empty text mean that no address is bound; "0" and
    // "false" count as bound. isEmailBind is static, so the order matters: the second, third and
    // fourth values each have to change it.
    for (const auto& [value, isBound] : {std::pair("False", false), {"true", true}, {"", false}, {"0", true}, {"false", true}}) {
        Files::Write(Content.Folder + "/files/user/signout", "<User BindEmail='" + std::string(value) + "'/>");
        SignInControl::_Instance->SignOutAsync();
        Loop.Run(8);
        EXPECT_EQ(SignInControl::isEmailBind, isBound) << value;
    }
}

// Presses random buttons while the service answers well, badly or not at all. So pages open and close with requests under way.
TEST_F(AccountScreen, AnythingMayBePressedAtAnyTime) {
    // The same seed gives the same choices again. Only the timing of the replies can still differ
    // between runs.
    std::mt19937 random(static_cast<unsigned>(FuzzSetting("OMNI_FUZZ_SEED", 1)));
    // The rules cover 40 + 10 + 10 + 10 + 3 = 73 requests. Later ones are answered without a rule.
    Begin(
        "/user/* times=40 delay=0.1\n/user/* times=10 answer=1\n/user/* times=10 status=503\n/user/* times=10 cut=9\n/user/* times=3 mute=0\n");
    for (int step = 0, steps = FuzzSetting("OMNI_FUZZ_ROUNDS", 600); step < steps; ++step) {
        // An open page also guarantees a button: with an empty list, the remainder by
        // buttons.size() below would divide by zero.
        if (!Find("SignIn"))
            Open();
        std::vector<Component*> buttons = Root->GetSceneObject().GetComponentsInChildren(Class<Button>::Info());
        static_cast<Button*>(buttons[random() % buttons.size()])->Click();
        for (Component* const field : Root->GetSceneObject().GetComponentsInChildren(Class<InputField>::Info()))
            if (random() % 4 == 0)
                static_cast<InputField*>(field)->SetText(random() % 2 ? "Ada" : "a@b");
        // With 0 to 4 frames between presses, the next one often comes before the reply to the
        // last.
        Loop.Run(static_cast<int>(random() % 5));
        for (const std::string& line : Log.Lines)
            ASSERT_THAT(line, Not(HasSubstr("exception: "))) << "in step " << step;
        // That is the sign-in page and one page above it. Repeated presses must not pile up more.
        ASSERT_LE(Root->GetSceneObject().ChildCount(), 2);
    }
    // Gives the requests under way 2 s to end. After that, nothing may still hold on to an object
    // that was destroyed.
    Loop.Run(40);
    EXPECT_THAT(ObjectTable::KeptDestroyed(), IsEmpty());
}
