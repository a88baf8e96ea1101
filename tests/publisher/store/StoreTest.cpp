/*
 * Tests paying, signing in again and rating through the sample game's SDK connector, with a server
 * process as publisher and a test double of the Microsoft Store. A payment asks the publisher for
 * the ways to pay and then opens an address in the browser, or goes through the store: purchase,
 * fulfilment, report to the publisher. The double takes results from environment variables and
 * writes its calls to a file, which the tests compare with the log and the server's requests.
 * MicrosoftPayments::isBuyEnd is false while such a purchase is under way.
 */
#include "client/config/ClientConfig.h"
#include "client/framework/Client.h"
#include "client/publisher/AccountService.h"
#include "client/publisher/store/BriskSDKConector.h"
#include "client/publisher/store/MicrosoftPayments.h"
#include "client/publisher/store/PaidOrders.h"
#include "client/publisher/store/PayChannel.h"
#include "client/publisher/store/PurchaseControl.h"
#include "client/publisher/store/StoreNavigationCommand.h"
#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/controls/Button.h"
#include "engine/controls/InputField.h"
#include "engine/device/OpenAddress.h"
#include "engine/device/Preferences.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/object/Scenes.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "tests/Fuzz.h"
#include "tests/publisher/AccountScreen.h"
#include "tests/script/ScriptFixture.h"

#include <algorithm>
#include <cstdlib>
#include <random>
#include <regex>

using namespace AccountService;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::MatchesRegex;
using testing::Not;

namespace {

// The SDK and its connector, from the sample game's scene "Scenes_Publisher".
class Store : public AccountScreen {
protected:
    // Hides the base class's Begin and calls it at the end. The SDK has to be taken from the scene
    // before that, because the base creates one of its own if Sdk is null.
    void Begin(const std::string& rules = "") {
        if (!Sdk) {
            Scenes::LoadAdditive("Scenes_Publisher");
            Loop.Run(4);
            Sdk = SceneObject::FindComponent<BriskSDK>();
            ASSERT_TRUE(Sdk);
        }
        AccountScreen::Begin(rules);
        // Empties the file, so that a second Begin in the same test starts without the calls of
        // the first. CL_CALLS tells the store's double where to write.
        Files::Write(Calls(), "");
        setenv("CL_CALLS", Calls().c_str(), 1);
    }
    // Buys "dew", which is product 9N at the Microsoft Store. With `microsoft` set, the purchase
    // goes there without a page that the player sees.
    void Pay(bool microsoft = false, int count = 1) {
        BriskSDKConector::_instance->Payment("dew", "9N", microsoft, count, "for Ada & Bo", {});
    }
    std::string Calls() const { return Content.Folder + "/calls"; }

    // Buys in the stand-in for the Microsoft Store, which takes its result from the environment variable `setting`. Returns what is
    // logged in the next 200 frames.
    std::vector<std::string> Follow(const char* setting, const std::string& result) {
        setenv(setting, result.c_str(), 1);
        Pay(true);
        // Drops what Pay itself has logged, so that the result holds the lines of the frames
        // alone. The variable stays set until those frames are over, because the store gives its
        // result during them.
        Log.Take();
        Loop.Run(200);
        unsetenv(setting);
        return Log.Take();
    }
};

}  // namespace

TEST(StoreAddress, SaysWhatToBuyAndHow) {
    const PayMethodMode method{.PaymentType = "C", .PaymentCountry = "US", .PaymentCode = "Card"};
    const std::string rest = "token=t&Sign=0&paymenttype=C&paymentcode=Card&paymentcountry=US";
    BriskSDK::Token = "t";
    const auto address =
        [&](const char* store, std::optional<std::string> comment, std::optional<std::string> callback, std::optional<std::string> key) {
            StoreNavigationCommand command;
            command.Comment = comment;
            command.CallbackId = callback;
            command.DigitalGoodsKey = key;
            command.SetDigitalGoodsCount(3);
            // The refused 0 leaves the count at 3, as goodsnum=3 below shows.
            EXPECT_THROW(command.SetDigitalGoodsCount(0), RangeError);
            // Sign is an 18-digit number that the test can't foresee, so it is replaced by 0
            // before comparing.
            return std::regex_replace(
                BriskSDK::AppendCommand(WebAddress(store), command, method).Text(), std::regex("Sign=[0-9]{18}"), "Sign=0");
        };
    // A "?" is added if the address has none, an "&" if there is already a query, and nothing
    // after a bare "?". A callback or key that is unset or empty is left out, and the count goes
    // with the key. An empty comment, though, is written as "comment=".
    EXPECT_EQ(address("http://s/open", {}, {}, {}), "http://s/open?" + rest);
    EXPECT_EQ(address("http://s/open?", {}, "", ""), "http://s/open?" + rest);
    EXPECT_EQ(address("http://s/open?a=1", "", {}, "dew"), "http://s/open?a=1&comment=&" + rest + "&goodskey=dew&goodsnum=3");
    EXPECT_EQ(address("http://s/", "50% &\"é", "a b", {}), "http://s/?comment=50%25%20&%22%C3%A9&callback=a%20b&" + rest);
}

TEST_F(Store, OffersTheFirstWaysToPayAndAButtonForAllOthers) {
    Begin();
    Pay(false, 2);
    // The mask is up as soon as Payment returns, before a frame has run.
    EXPECT_TRUE(BriskSDKConector::UIMasking);
    Loop.Run(8);
    EXPECT_EQ(Find("Purchase(Clone)/Page/Cost/Strip/Price")->GetComponent<Text>()->GetText(), "$0.99");
    SceneObject* const ways = Find("Purchase(Clone)/Page/Ways");
    ASSERT_EQ(ways->ChildCount(), 4);
    for (int i = 0; i < 4; ++i) {
        EXPECT_EQ(ways->Child(i)->Name(), ToText(i));
        EXPECT_EQ(ways->Child(i)->GetTransform().LocalScale(), Vector3(1, 1, 1));
        const Sprite* const icon = ways->Child(i)->GetComponent<Image>()->GetSprite();
        EXPECT_EQ(icon->PixelRect(), Rect(0, 0, 160, 160));
        EXPECT_EQ(icon->Pivot(), Vector2(0, 0));
    }
    // The Ref turns false once the texture is destroyed. So the check further down can tell that
    // closing the page has released its picture.
    const Ref<const Texture> picture = ways->Child(0)->GetComponent<Image>()->GetSprite()->GetTexture();
    // The last button stands for no single way: its address has an empty payment type and code.
    // The count of 2 given to Pay arrives as goodsnum=2.
    Press("Purchase(Clone)/Page/Ways/3", 1);
    EXPECT_THAT(Log.Take(), AllOf(Contains("info: button::name::3"), Contains("info: otherPayMethod")));
    EXPECT_THAT(OpenedAddresses(), ElementsAre(AllOf(HasSubstr("/store/open?comment=for%20Ada%20&%20Bo&token=" + BriskSDK::Token),
                                                     HasSubstr("&paymenttype=&paymentcode=&paymentcountry=US&goodskey=dew&goodsnum=2"))));
    EXPECT_FALSE(Find("Purchase(Clone)"));
    EXPECT_FALSE(BriskSDKConector::UIMasking);
    Loop.Run();
    EXPECT_FALSE(picture) << "the next page gets pictures of its own";

    Pay();
    Loop.Run();
    Press("Purchase(Clone)/Page/Head/Close", 1);
    EXPECT_FALSE(Find("Purchase(Clone)"));
    EXPECT_FALSE(BriskSDKConector::UIMasking);
    Loop.Run(8);
    // OpenedAddresses keeps what it has listed before. So the one address is that of the first
    // page, and closing the second by its cross added none.
    EXPECT_EQ(OpenedAddresses().size(), 1u);
}

TEST_F(Store, ButtonsAndThePagesHeightFollowTheAnswer) {
    // Goods and Price have defaults for the cases that are only about buttons. The default also
    // shows that white space around a price is dropped: "\n 1 €\t" becomes "1 €".
    struct Case {
        int Methods;
        std::string Other;
        int Buttons;
        float Height;
        std::string Goods = "<Goods Id='1' Key='dew'><Price>\n 1 €\t</Price></Goods>", Price = "1 €";
    };
    Begin("/files/* type=text/xml;charset=iso-8859-1\n");  // a wrong type: the files are UTF-8
    Client::Client_Config().AccountServiceBaseUrl += "/files";  // plain files, which the test writes: no service answers there
    const std::string answer = Content.Folder + "/files/store/getGoodsPay/" + BriskSDK::Token;
    Files::MakeFolder(Content.Folder + "/files/store/getGoodsPay");
    // Num limits the buttons: of 5 ways, " +2 " leaves 2, while "many" isn't a number and leaves
    // all 5. The heights fit rows of five buttons, with 502 for the first row and 130 for each
    // further one. So 8 buttons take two rows, 502 + 130 = 632, and 16 take four, 502 + 3 * 130 =
    // 892.
    for (const Case& one : std::vector<Case>{
             {3, "<OtherPayment Id='' Num='3'/>", 3, 502},
             {5, "<OtherPayment Id='' Num=' +2 '/>", 2, 502},
             {2, "<OtherPayment Id='' Num='1'/>", 1, 502},
             {5, "<OtherPayment Id='' Num='many'/>", 5, 502},
             {8, "", 8, 632},
             {16, "<OtherPayment/>", 16, 892},
             {0, "<OtherPayment Id='' Num='0'/>", 0, 502},
             {1, "", 1, 502, "<Goods Id='1' Key='dew'/>", ""},
             {1, "", 1, 502, "", ""},
         }) {
        SCOPED_TRACE(one.Other);
        // This way has no Icon and gets no button: the numbers expected above leave it out.
        std::string methods = "<Way Name='Without a picture' PaymentType='' PaymentCode='' PaymentCountry=''/>";
        for (int i = 0; i < one.Methods; ++i)
            methods += "<Way Name='' Icon='file:///etc/hostname' PaymentType='' PaymentCode='' PaymentCountry=''/>\n";
        Files::Write(answer, "<ROOT>" + one.Goods + "<List>" + methods + "</List>" + one.Other + "</ROOT>");
        Pay();
        Loop.Run(2);
        const SceneObject* const page = Find("Purchase(Clone)/Page");
        EXPECT_EQ(page->FindChild("Ways")->ChildCount(), one.Buttons);
        EXPECT_EQ(page->FindChild("Cost/Strip/Price")->GetComponent<Text>()->GetText(), one.Price);
        const RectTransform& whole = *RectTransform::Of(&page->GetTransform());
        EXPECT_EQ(whole.Size().y, one.Height);
        EXPECT_LE(whole.Size().y * whole.LocalScale().y, 750) << "all of it is on the screen";
        Press("Purchase(Clone)/Page/Head/Close", 1);
    }
}

TEST_F(Store, WhatIsPaidAtTheMicrosoftStoreIsReportedOnce) {
    Begin();
    // The lines follow the steps: the purchase is Step_1, the fulfilment Step_2, and then the
    // publisher gets its report. PayResultSuccess comes last, after the publisher has answered.
    EXPECT_THAT(
        Follow("CL_PURCHASE", "Succeeded"),
        ElementsAre("error: payResult_Step_1:>>", "error: payResult_Step_1:>>Succeeded", "info: Step_1:支付成功",
                    "info: 2020/01/13 DEBUG 支付成功 Payment —— msOrderInfo.productId9N", "error: ReportResult_Step_2:>>",
                    "error: ReportResult_Step_2:>>Succeeded", "error: Step_2:支付完成,可以开始下次支付", "info: MSPurchaseSendReport>>>9N",
                    MatchesRegex("info: md5Sign:::[0-9a-f]{32}"), HasSubstr("/store/report?orderkey=order1&transactionid=9N&amount=0.99&"),
                    "info: MSPurchaseSendReport>>www::success", "info: PayResultSuccess"));
    // The end of the fulfil line is a random id in the form of a version 4 UUID: its third group
    // begins with 4, its fourth with 8, 9, a or b.
    EXPECT_THAT(
        Files::ReadText(Calls()),
        MatchesRegex("purchase 9N 1 × dew \\[\\]\nfulfil 9N 1 [0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}\n"));
    EXPECT_THAT(Server->Asked(), ElementsAre("/store/getGoodsPay", "/store/open", "/store/report"));
    EXPECT_FALSE(Find("Purchase(Clone)"));
    // Goods that were bought before count as paid: an error is logged, but the purchase goes on to
    // its success.
    EXPECT_THAT(Follow("CL_PURCHASE", "AlreadyPurchased"),
                AllOf(Contains("error: Step_1:已经购买过，无法继续购买"), Contains("info: PayResultSuccess")));
}

TEST_F(Store, WhateverComesOfAPurchaseTheNextOneMayBegin) {
    struct Case {
        const char *Setting, *Result, *Line;
        std::vector<std::string> Told;
    };
    Begin();
    // Results are compared with regard to case, so "succeeded" counts as unknown. CL_PURCHASE
    // makes the purchase itself fail, CL_REPORT the fulfilment after it.
    for (const Case& one : std::vector<Case>{
             {"CL_PURCHASE", "NotPurchased", "Step_1:没有购买", {"/store/cancel"}},
             {"CL_PURCHASE", "NetworkError", "Step_1:网络错误", {"/store/cancel"}},
             {"CL_PURCHASE", "ServerError", "Step_1:微软支付服务错误", {"/store/cancel"}},
             {"CL_PURCHASE", "succeeded", "Step_1:微软支付未知错误:succeeded", {"/store/cancel"}},
             {"CL_REPORT", "InsufficentQuantity", "Step_2:商店剩余数量不足，报告失败", {}},
             {"CL_REPORT", "?", "Step_2:微软支付未知错误:?", {}},
         }) {
        SCOPED_TRACE(one.Line);
        const auto lines = Follow(one.Setting, one.Result);
        EXPECT_THAT(lines, Contains("error: " + std::string(one.Line)));
        EXPECT_THAT(lines, Not(Contains("info: PayResultSuccess")));
        EXPECT_TRUE(MicrosoftPayments::isBuyEnd);
        const auto asked = Server->Asked();
        // The first two requests are getGoodsPay and open, which come before the store is called.
        // After them, the publisher hears of a cancellation if the purchase failed, and of nothing
        // if the fulfilment did.
        EXPECT_THAT(std::vector(asked.begin() + 2, asked.end()), ElementsAreArray(one.Told));
        // The comparison counts as 1 for "?" and as 0 for the others: only an unknown result of
        // the fulfilment leaves an order in the list.
        EXPECT_EQ(PaidOrders::All().size(), one.Result == std::string("?")) << "the next start asks the store what that meant";
    }
    Pay(true);
    // The order is set by the time Pay returns, so it can be noted here before a frame runs. The
    // second Pay must not replace it.
    const auto order = MicrosoftPayments::msOrderInfo;
    Pay(true);
    Loop.Run();
    EXPECT_EQ(MicrosoftPayments::msOrderInfo, order) << "one after the other";
    EXPECT_FALSE(Find("Purchase(Clone)"));
}

TEST_F(Store, WhatIsPaidIsAskedForUntilTheStoreAnswers) {
    Begin();
    // With the time scale at 0, a wait in the game's time would never end. The repeated attempts
    // have to come all the same.
    Clock::SetTimeScale(0);  // players may pay in a pause of the game
    for (const char* failure : {"NetworkError", "ServerError"}) {
        EXPECT_THAT(Follow("CL_REPORT", failure), Not(Contains("info: PayResultSuccess")));
        EXPECT_FALSE(MicrosoftPayments::isBuyEnd);
        // Follow has removed the failure by now, so the next attempt within these 200 frames gets
        // a good result and ends the purchase.
        Loop.Run(200);
        EXPECT_THAT(Log.Take(), Contains("info: PayResultSuccess"));
        EXPECT_TRUE(MicrosoftPayments::isBuyEnd);
        // Each report has the same id, or the store could count the purchase twice.
        const std::string calls = Files::ReadText(Calls());
        // The group holds a whole fulfil line with its id, and \1+ demands the same line at least
        // once more. An attempt with a new id would break the match.
        EXPECT_TRUE(std::regex_match(calls, std::regex("purchase [^\n]+\n(fulfil 9N 1 [-0-9a-f]+\n)\\1+"))) << calls;
        Files::Write(Calls(), "");
    }
}

TEST_F(Store, NothingIsBoughtThatNobodyCouldBeToldOf) {
    Begin();
    Files::MakeFolder(Content.Folder + "/files");
    // Points the SDK's payment address at a file that the test writes, so that the order is
    // whatever is in there. The current token is passed along again.
    Sdk->ParseInitialize("<Start><Payment Url='" + Server->Address() + "/files/order'/><Token Id='" + BriskSDK::Token + "'/></Start>");
    // Writes an order with this address and key, tries to buy, and tells whether the purchase is
    // under way after one frame.
    const auto order = [&](const std::string& notifyUrl, const std::string& key) {
        Files::Write(Content.Folder + "/files/order",
                     "<microsoft><xmlResult>success</xmlResult><productId>dew</productId><orderKey>" + key +
                         "</orderKey><amount>1</amount>"
                         "<currencyCode>EUR</currencyCode><description/><notifyUrl>" +
                         notifyUrl + "</notifyUrl><returnUrl/><secretKey>s</secretKey></microsoft>");
        Pay(true);
        Loop.Run();
        return !MicrosoftPayments::isBuyEnd;
    };
    // Refused are an empty address, a relative one, another scheme than HTTP, one without a host
    // and one with a fragment. An order without a key is refused as well.
    for (const char* unusable : {"", "report", "ftp://store/report", "http://", "http://store/report#all"})
        EXPECT_FALSE(order(unusable, "7")) << unusable;
    EXPECT_FALSE(order("http://store/report", ""));
    // The refusals came before the store was called at all, so nothing has been paid.
    EXPECT_EQ(Files::ReadText(Calls()), "");
    // The same order with a usable address and key goes through, so the refusals above come from
    // those two values and not from the rest of the file.
    EXPECT_TRUE(order("http://store/report", "7"));
}

TEST_F(Store, TwoFingersBuyOneThing) {
    Begin();
    Pay();
    Loop.Run(2);
    // Kept from before the first click, as that one closes the page. No frame runs between the
    // three clicks, so the second and third reach buttons of a page that is already on its way
    // out.
    const SceneObject& ways = *Find("Purchase(Clone)/Page/Ways");
    for (const char* way : {"0", "2", "3"})
        ways.NeedChild(way).Need<Button>().Click();
    EXPECT_EQ(OpenedAddresses().size(), 1u);
}

// In each round, the publisher fails in another way.
TEST_F(Store, AfterAnyFailureTheNextPressWorks) {
    for (const std::string failure : {"answer=1", "status=503", "cut=5", "answer=nonsense", "mute=0"}) {
        SCOPED_TRACE(failure);
        const auto fail = [&](const std::string& path) { return path + " times=1 " + failure + "\n"; };
        Begin(fail("/store/getGoodsPay/*") + fail("/store/open") + fail("/store/report") + fail("/store/cancel") +
              fail("/store/icons/Card.png") + fail("/user/isRatingReview") + fail("/user/ratingReview"));
        // As the game does it, an error ends a press and goes to the log.
        const auto press = [this](const std::function<void()>& what) {
            try {
                what();
            } catch (const std::exception& error) {
                Log::Exception(error.what());
            }
            Loop.Run(8);
        };
        press([this] { Pay(); });
        if (Find("Purchase(Clone)"))
            Press("Purchase(Clone)/Page/Head/Close", 1);
        EXPECT_FALSE(BriskSDKConector::UIMasking);
        press([this] { Pay(); });
        // The failure of /store/open can use up one attempt, so there are up to two. The loop ends
        // as soon as isBuyEnd is false. Button 1 leads to the Microsoft Store.
        for (int i = 0; i < 2 && MicrosoftPayments::isBuyEnd; ++i) {
            if (!Find("Purchase(Clone)"))
                press([this] { Pay(); });
            press([] { Find("Purchase(Clone)/Page/Ways/1")->GetComponent<Button>()->Click(); });
        }
        EXPECT_FALSE(MicrosoftPayments::isBuyEnd);
        EXPECT_FALSE(Find("Purchase(Clone)"));
        // These are 25 s, enough for a report that fails once to be sent again.
        Loop.Run(500);
        EXPECT_TRUE(MicrosoftPayments::isBuyEnd);
        // "answer=1" and "answer=nonsense" are answers, if bad ones, so a single report is enough.
        // After a 503, a reply that breaks off or silence, a second one follows.
        const auto reports = std::ranges::count(Server->Asked(), "/store/report");
        EXPECT_EQ(reports, failure.starts_with("answer") ? 1 : 2) << "until there is an answer: the player has paid";
        EXPECT_THAT(Log.Lines, Contains("info: PayResultSuccess"));

        for (int i = 0; i < 2; ++i) {
            EXPECT_TRUE(Sdk->IsRatingReview());
            Sdk->ShowRatingReview();
            Loop.Run(8);
        }
        EXPECT_EQ(std::ranges::count(Log.Lines, "info: RequestRating!!!<Rating/>"), 2) << "a good answer to each, the second time";
        ExpectNoSecrets();
        // Here the failure of /store/cancel strikes, as no earlier purchase of the round was
        // cancelled. The cancellation has to be logged both times.
        for (int i = 0; i < 2; ++i)
            EXPECT_THAT(Follow("CL_PURCHASE", "NotPurchased"), Contains("info: User Cancel Pay"));
        // The next round counts lines anew. ExpectNoSecrets has to run before this, because the
        // check in the destructor sees only the lines that are left.
        Log.Lines.clear();
    }
}

TEST_F(Store, WaysToPayWithoutAPictureHaveTheirName) {
    Begin("/store/icons/Card.png status=404\n/store/icons/Other.png status=404\n");
    Pay();
    Loop.Run(8);
    std::vector<std::string> names;
    for (const char* way : {"0", "1", "2", "3"})
        names.push_back(Find("Purchase(Clone)/Page/Ways")->NeedChild(way).GetComponentInChildren<Text>()->GetText());
    // The two pictures answered with 404 are replaced by text: "Card" on button 0, and "..." on
    // the button for all other ways. Buttons 1 and 2 have their pictures, so their texts are
    // empty.
    EXPECT_THAT(names, ElementsAre("Card", "", "", "..."));
}

// A page for the Microsoft Store is hidden, so the player couldn't close it if it stayed.
TEST_F(Store, APageThatCannotBeFilledGoes) {
    // Two failures, one for each round of the loop.
    Begin("/store/getGoodsPay/* times=2 answer=nonsense\n");
    for (const bool microsoft : {false, true}) {
        // The answer is read within Pay, so the error reaches its caller. The page and the mask
        // must be gone nevertheless, one frame later.
        EXPECT_THROW(Pay(microsoft), FormatError);
        Loop.Run();
        EXPECT_EQ(Find("Publisher")->ChildCount(), 0);
        EXPECT_FALSE(BriskSDKConector::UIMasking);
    }
}

TEST_F(Store, RatingsAreAskedForOnceTheSdkHasStarted) {
    struct Case {
        const char* Result;
        std::vector<std::string> Lines;
    };
    EXPECT_FALSE(BriskSDK::_Instance->IsRatingReview());
    BriskSDK::_Instance->ShowRatingReview();
    EXPECT_THAT(Log.Take(), ElementsAre("info: 开始调用好评接口"));
    Begin();
    Open();
    SignUp("Ada", "hunter2");
    Server->Asked();
    Log.Take();
    for (const Case& one : std::vector<Case>{
             {"success", {"error: RatingResult:>>success", "info: 评价成功", "info: RequestRating!!!<Rating/>"}},
             {"Later", {"error: RatingResult:>>Later", "error: 评价失败:Later"}},
             {"", {"error: RatingResult:>>"}},
         }) {
        setenv("CL_RATING", one.Result, 1);
        Sdk->ShowRatingReview();
        Loop.Run(8);
        auto lines = Log.Take();
        // Leaves out the line that ShowRatingReview logs before there is a result.
        lines.erase(lines.begin());
        EXPECT_THAT(lines, ElementsAreArray(one.Lines));
    }
    unsetenv("CL_RATING");
    // Of the three ratings, only the successful one is passed on to the publisher.
    EXPECT_THAT(Server->Asked(), ElementsAre("/user/ratingReview"));
}

TEST_F(Store, AnAccountThatIsRememberedIsSignedInAgain) {
    // Lowered by hand, so that the check after the login shows that BriskLogin raises it.
    BriskSDKConector::UIMasking = false;
    Begin();
    const auto login = [this] {
        BriskSDKConector::_instance->BriskLogin();
        Loop.Run(12);
    };
    login();
    EXPECT_TRUE(BriskSDKConector::UIMasking);
    Find("SignIn(Clone)")->SetName("SignIn");
    EXPECT_EQ(
        RectTransform::Of(&Find("SignIn")->GetTransform())->Size(), RectTransform::Of(Find("SignIn")->GetTransform().Parent())->Size());
    SignUp("Ada", "hunter2");
    Press("SignIn/Page/Enter", 1);
    Server->Asked();
    Happened();
    Log.Take();

    // With an account remembered, BriskLogin signs out and in again without a press. Afterwards
    // secondLoginEvent must have no listener left.
    login();
    EXPECT_THAT(Server->Asked(), ElementsAre("/user/signout", "/user/signin"));
    EXPECT_THAT(Happened(), ElementsAre(HasSubstr("100001 is in")));
    EXPECT_THAT(Log.Take(), ElementsAre("info: Ada***", "info: Sign Out Success!", HasSubstr("绑定邮箱"), "info: LoginResultSuccess",
                                        "info: userID=100001"));
    EXPECT_EQ(Flag(), 1);
    EXPECT_EQ(BriskSDKConector::UserId, "100001");
    EXPECT_FALSE(BriskSDKConector::secondLoginEvent);
}

// The account stays remembered whichever request fails, and also when two pages open at once: the player may not know its password, such
// as a guest's.
TEST_F(Store, ARememberedAccountIsNotLostWhenItCannotBeSignedIn) {
    for (const char* failure : {"/user/signout status=503", "/user/signout answer=1", "/user/signin status=503", "/user/signin answer=1",
                                "/user/signout delay=0.3"}) {
        SCOPED_TRACE(failure);
        // The first rule lets the sign-in after the sign-up pass. So a failure of /user/signin
        // strikes the later one, which BriskLogin sends.
        Begin("/user/signin times=1 delay=0\n" + std::string(failure) + " times=1\n");
        Preferences::SetInt(SignedInKey, 0);
        BriskSDKConector& connector = *BriskSDKConector::_instance;
        connector.BriskLogin();
        Loop.Run();
        Find("SignIn(Clone)")->SetName("SignIn");
        SignUp("Ada", "hunter2");
        Press("SignIn/Page/Enter", 1);
        Happened();

        // True only for the slow sign-out of 0.3 s, which is 6 frames, so both pages open while it
        // is under way. As a number isTwice is 1 or 0, so the loops up to it run twice then, and
        // otherwise once.
        const bool isTwice = std::string_view(failure).ends_with("0.3");
        for (int i = 0; i <= isTwice; ++i)
            connector.BriskLogin();
        Loop.Run(12);
        EXPECT_EQ(Flag(), 1);
        EXPECT_EQ(TextOf("SignIn(Clone)/Page/Account") + TextOf("SignIn(Clone)/Page/Password"), "Adahunter2");
        EXPECT_EQ(Sdk->IsSignInSuccess, isTwice);
        // After a failure nobody is signed in yet, and this first press of Enter makes up for it.
        // The presses in the loop below then enter the game, one for each open page.
        if (!isTwice)
            Press("SignIn(Clone)/Page/Enter");
        EXPECT_THAT(Happened(), ElementsAre(HasSubstr("100001 is in")));
        for (int i = 0; i <= isTwice; ++i)
            Press("SignIn(Clone)/Page/Enter", 1);
        EXPECT_FALSE(Find("SignIn(Clone)"));
        EXPECT_THAT(Happened(), Contains("plays"));
    }
}

// Purchases, sign-ins and ratings at once, while the publisher answers well, badly or not at all.
TEST_F(Store, AnythingMayBePressedAtAnyTime) {
    std::mt19937 random(static_cast<unsigned>(FuzzSetting("OMNI_FUZZ_SEED", 1)));
    // The rules cover 60 + 10 + 10 + 10 + 3 = 93 requests to the store and 20 to the account
    // service. What comes later is answered without a rule, so that some purchases can succeed.
    Begin(
        "/store/* times=60 delay=0.1\n/store/* times=10 answer=1\n/user/* times=10 answer=1\n/store/* times=10 status=503\n"
        "/store/* times=10 cut=9\n/user/* times=10 cut=9\n/store/* times=3 mute=0\n");
    BriskSDKConector& connector = *BriskSDKConector::_instance;
    const Ref<SceneObject> panels = Find("Publisher");
    const std::vector<std::function<void()>> actions = {
        [&] { Pay(random() % 3 == 0, static_cast<int>(random() % 3)); }, [&] { connector.BriskLogin(); }, [&] { Sdk->IsRatingReview(); },
        [&] { Sdk->ShowRatingReview(); }};
    for (int step = 0, steps = FuzzSetting("OMNI_FUZZ_ROUNDS", 600); step < steps; ++step) {
        const std::vector<Component*> buttons = panels->GetComponentsInChildren(Class<Button>::Info());
        try {
            // Without a button, an action has to open something. The test for an empty list comes
            // first and so keeps the remainder below from dividing by zero. With buttons there,
            // about one step in eight still starts another action on top.
            if (buttons.empty() || random() % 8 == 0)
                actions[random() % actions.size()]();
            else
                static_cast<Button*>(buttons[random() % buttons.size()])->Click();
        } catch (const std::exception&) {
            // In the game, an error only ends the press and goes to the log.
        }
        for (Component* const field : panels->GetComponentsInChildren(Class<InputField>::Info()))
            static_cast<InputField*>(field)->SetText("Ada");
        Loop.Run(static_cast<int>(random() % 5));
        // There are at least seven pages here, so the indices 0 to 5 all exist. This limits the
        // pile, and also takes pages away while their requests are under way.
        if (panels->ChildCount() > 6)
            Destroy(panels->Child(static_cast<int>(random() % 6)));
    }
    // The frame after each Destroy lets the page go. Without it, ChildCount might not fall and the
    // loop not end.
    while (panels->ChildCount() > 0) {
        Destroy(panels->Child(0));
        Loop.Run();
    }
    // Leaves 25 s for purchases that still wait for an answer. Then none may be open, or the
    // player could not buy again.
    Loop.Run(500);
    EXPECT_TRUE(MicrosoftPayments::isBuyEnd);
    EXPECT_THAT(Log.Lines, AllOf(Contains("info: PayResultSuccess"), Contains("info: LoginResultSuccess"))) << "now and then all went well";
    EXPECT_THAT(ObjectTable::KeptDestroyed(), IsEmpty());
}

class StoreScripts : public ScriptFixture {};

TEST_F(StoreScripts, ChooseAWayToPayThatIsThere) {
    // A nil from a script has to end in an error that names the method and the argument, before
    // the page's own code works with it.
    EXPECT_EQ(Run("SceneObject.New('page'):AddComponent(PurchaseControl):Brisk_Purchase_Control(nil)"),
              "PurchaseControl.Brisk_Purchase_Control: argument 1 must be a PayMethodMode, not nil");
}
