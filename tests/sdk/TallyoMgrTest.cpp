/*
 * Plays game events through TallyoMgr and compares the calls that reach the analytics service, in
 * order and with their arguments, with a written list. The service is a RecordingService, which
 * notes each call as a name and a JSON array and can be told what to answer. The fixture hands out
 * the notes in portions, so that each check sees just what happened since the check before it. The
 * later tests feed SetEvent with numbered events as JSON text and also look at the log, where
 * unreadable values leave their trace.
 */
#include "client/sdk/TallyoMgr.h"

#include "client/config/ClientConfig.h"
#include "engine/base/Errors.h"
#include "engine/base/Json.h"
#include "engine/object/Errors.h"
#include "engine/pack/Resources.h"
#include "engine/platform/RecordingService.h"
#include "tests/Logged.h"
#include "tests/pack/PackedContent.h"

#include <gmock/gmock.h>

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

class Analytics : public testing::Test {
protected:
    // What the service was told since the last call.
    std::vector<std::string> Told() {
        // This is a reference to the service's own list. The list must not shrink during a test:
        // with fewer than m_Seen calls in it, the range below would begin past its end.
        const std::deque<std::string>& calls = Service.Calls();
        std::vector<std::string> latest(calls.begin() + m_Seen, calls.end());
        m_Seen = calls.size();
        return latest;
    }

    RecordingService& Service = RecordingService::Of(PlatformService::Analytics());

private:
    // How many calls Told has handed out. Each test gets a new fixture object and starts at 0, so
    // its first Told returns everything the service holds by then.
    std::size_t m_Seen = 0;
};

}  // namespace

TEST_F(Analytics, HearsWhoPlaysWhat) {
    const PackedContent content{{{"resources/ClientConfig.lua", R"(return ClientConfig {AnalyticsAppID = "td"})"}}};
    Resources::Open(content.Out());
    TallyoMgr::Init();
    // A level belongs to an account, and before SetAccount there is none. The call must throw
    // without reaching the service, which has heard only Start from Init.
    EXPECT_THROW(TallyoMgr::SetLevel(1), MissingReference);
    EXPECT_THAT(Told(), ElementsAre(R"(Start["td","Hobe"])"));

    TallyoMgr::SetAccount("7", "Ada", "Meadow");
    TallyoMgr::SetLevel(12);
    // The id "7" serves only to find the account. What follows is addressed to the object that
    // FindAccount returned, which the recording shows as "account".
    EXPECT_THAT(Told(), ElementsAre(R"(FindAccount["7"])", R"(SetAccountName["account","Ada"])", R"(SetGameServer["account","Meadow"])",
                                    R"(SetLevel["account",12])"));
    // From here on FindAccount answers with another object, which shows that SetLevel goes to the
    // account found last and not to the first one.
    Service.SetResult("FindAccount", "other account");
    TallyoMgr::SetAccount("8", "Ben", "Clearing");
    // Drops the calls of SetAccount, so that the next check sees SetLevel alone.
    Told();
    TallyoMgr::SetLevel(1);
    EXPECT_THAT(Told(), ElementsAre(R"(SetLevel["other account",1])"));
}

TEST_F(Analytics, HearsWhatHappens) {
    // States 0, 1 and 2 begin, complete and fail the mission. 3 and -1 must reach the service as
    // nothing at all, and the reason goes along only with a failure.
    for (const int state : {0, 1, 2, 3, -1})
        TallyoMgr::SetMission("egg", state, "broken");
    EXPECT_THAT(Told(), ElementsAre(R"(BeginMission["egg"])", R"(CompleteMission["egg"])", R"(FailMission["egg","broken"])"));
    TallyoMgr::UseItem("berry", 2);
    TallyoMgr::Purchase("berry", 2, 0.5);
    TallyoMgr::OnGetReward(50, "egg");
    TallyoMgr::RequestCharge("o1", "gems", 4.99, "EUR", 60, "card");
    TallyoMgr::ChargeSuccess("o1");
    // Amounts of currency arrive as floating-point numbers, so 50 and 60 are noted as 50.0 and
    // 60.0, while numbers of items stay whole.
    EXPECT_THAT(Told(), ElementsAre(R"(UseItem["berry",2])", R"(PurchaseItem["berry",2,0.5])", R"(RewardCurrency[50.0,"egg"])",
                                    R"(RequestCharge["o1","gems",4.99,"EUR",60.0,"card"])", R"(ConfirmCharge["o1"])"));
}

TEST_F(Analytics, TakesEventsApart) {
    // Numbers may come as JSON numbers or as text, "3" as well as 3. One that is missing, null,
    // not a number or too large for an int, such as 3000000000, is replaced by 1 and logged, and
    // the event is still sent. Rows without a Line leave it empty, which means that nothing may be
    // logged.
    const struct {
        const char *Id, *Json, *Told;
        std::string_view Line;
    } cases[] = {
        {"10001", R"({"item_name":"berry","item_number":3})", R"(UseItem["berry",3])"},
        {"10001", R"({"item_name":7,"item_number":"3"})", R"(UseItem["7",3])"},
        {"10001", R"({"item_name":"berry","item_number":"three"})", R"(UseItem["berry",1])", "info: 获取物品使用数量失败,Exception:"},
        {"10001", R"({"item_name":"berry","item_number":3000000000})", R"(UseItem["berry",1])", "info: 获取物品使用数量失败,Exception:"},
        {"10002", R"({"item_name":"berry","item_number":3})", R"(PurchaseItem["berry",3,1.0])", "info: 获取购买物品价格失败,Exception:"},
        {"10002", R"({"item_name":"berry","item_number":null,"price":"2.5"})", R"(PurchaseItem["berry",1,2.5])",
         "info: 获取购买物品数量失败,Exception:"},
        {"10003", R"({"diamond_number":50,"source":"egg"})", R"(RewardCurrency[50.0,"egg"])"},
        {"10003", R"({"diamond_number":{},"source":"egg"})", R"(RewardCurrency[1.0,"egg"])", "info: "},
        {"10004", R"({"game_order_id":"o1"})", R"(ConfirmCharge["o1"])"},
        {"10005", R"({"b":1,"a":[2.5,null]})", R"(Event["10005",{"b":1,"a":[2.5,null]}])"},
    };
    for (const auto& [id, json, told, line] : cases) {
        // A new log for each case, so that the count below covers this event only.
        const Logged log;
        TallyoMgr::SetEvent(id, json);
        EXPECT_THAT(Told(), ElementsAre(told)) << json;
        // This has to be an ASSERT, since Lines[0] is read next and must exist.
        ASSERT_EQ(log.Lines.size(), line.empty() ? 0 : 1) << json;
        if (!line.empty())
            EXPECT_THAT(log.Lines[0], StartsWith(line)) << json;
    }
}

TEST_F(Analytics, HearsNothingOfAnEventThatCannotBeRead) {
    Logged errors(Log::Level::Error);
    // The text "null" is logged and otherwise ignored, whereas broken JSON throws.
    TallyoMgr::SetEvent("10001", "null");
    EXPECT_THAT(errors.Take(), Contains("error: 自定义打点事件10001数据源异常"));
    EXPECT_THROW(TallyoMgr::SetEvent("10001", "{"), JsonError);
    EXPECT_THROW(TallyoMgr::SetEvent("10005", "[1]"), TypeError);
    // The names, sources and order ids have no substitute, unlike the numbers: a null or missing
    // one throws. The empty recording at the end shows that this happens before the service is
    // called.
    for (const char* const id : {"10001", "10002", "10003", "10004"})
        EXPECT_THROW(TallyoMgr::SetEvent(id, R"({"item_name":null,"source":null})"), KeyError) << id;
    EXPECT_THAT(Told(), IsEmpty());
}
