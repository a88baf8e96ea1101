/*
 * Checks the JSON records that SDKManager hands to the platform about the player's role and
 * payments. The fixture fills in the account, the zone and the player, the tests change values as
 * a server message would, and a RecordingService keeps the calls. Calls and Pay turn these into
 * short texts to compare, and both use up what they return. The role has to log in through
 * OnRoleLogin before anything is reported or paid.
 */
#include "client/config/DebugConfig.h"
#include "client/framework/Client.h"
#include "client/net/messages/Packet.pb.h"
#include "client/role/Guild.h"
#include "client/role/Player.h"
#include "client/sdk/ProductConfig.h"
#include "client/sdk/SDKManager.h"
#include "engine/base/Files.h"
#include "engine/device/Folders.h"
#include "engine/frame/WallClock.h"
#include "engine/platform/RecordingService.h"
#include "tests/Logged.h"
#include "tests/script/ScriptFixture.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

class SDKManagerReports : public ScriptFixture {
protected:
    // In the records, value 1 comes out as saved_balance, 6 as role_power and 17 as vip_level.
    // Value 5, the role_level, is left to the tests because a change of it can cause a report.
    SDKManagerReports() {
        Client::Zone = 4;
        Client::ZoneName = "Brook";
        SDKManager::currentUser = {"70", "ann", "secret"};
        Me.Id = 7;
        Me.NickName = "Ann";
        Set(1, 500);
        Set(6, 66);
        Set(17, 2);
    }

    void Set(std::uint32_t key, std::int64_t value) {
        Packet::PlayerValuesSync sync;
        auto& entry = *sync.add_values();
        entry.set_key(key);
        entry.set_value(value);
        Me.GetValues().OnValuesSync(sync);
    }

    // Returns which methods of the platform were called since the last time, each with the JSON record that it got. Leaves out the record's
    // data_ins_key, a number that is different each time.
    std::vector<std::string> Calls() {
        std::vector<std::string> news;
        for (; m_Seen < Platform.Calls().size(); ++m_Seen) {
            const std::string& call = Platform.Calls()[m_Seen];
            // A call is kept as the method's name and a JSON array, whose first element is a text
            // that holds JSON again, hence the two calls of Parse. This works only for methods
            // that get such a record.
            const std::size_t start = call.find('[');
            Json record = Json::Parse(Json::Parse(call.substr(start))[0].Text());
            record.Remove("data_ins_key");
            news.push_back(call.substr(0, start) + record.Write());
        }
        return news;
    }
    // Returns the script error, if there was one, followed by the last platform call. An empty
    // result therefore means that the order was dropped without either. The order stands in a Lua
    // long string, so its quotes need no escapes, but it must not contain two closing square
    // brackets in a row.
    std::string Pay(const std::string& order) {
        const std::string error = Run("local ok, error = pcall(LuaHelper.PayItem, [[" + order + "]], print) return error or ''");
        const std::vector<std::string> calls = Calls();
        return error + (calls.empty() ? "" : calls.back());
    }
    // DebugConfig is a single object that keeps its switches, so a test that sets some loads "{}"
    // afterwards.
    static void Switch(const char* switches) {
        const std::string file = Folders::Persistent() + "/debug.json";
        Files::Write(file, switches);
        EXPECT_TRUE(DebugConfig::Instance().Load(file));
    }

    RecordingService& Platform = RecordingService::Of(PlatformService::Activity());
    SDKManager& Manager = SDKManager::Instance();
    Player& Me = Player::Self();

private:
    std::size_t m_Seen = 0;
};

// Mixes numbers with texts, and has a zero too many in the amount and a nested value that no
// record needs. The records have texts throughout, with the price as "0.99".
constexpr auto Gems = R"({"pay_type": "1", "item_local_id": 12, "id": "gems.60", "amount": "0.990", "desc": "Shiny", "ratio": 10,
                          "type": 1, "count": 60, "name": "Gems", "cp_order": "B1", "more": {"a": []}})";

}  // namespace

TEST_F(SDKManagerReports, ThePlatformHearsOfEachStepOfARole) {
    Set(5, 3);
    Manager.OnTutorialComplete();
    EXPECT_THAT(Calls(), IsEmpty()) << "there is no role yet";
    Manager.OnPlyerLogin(1234);
    EXPECT_THAT(Calls(), IsEmpty());
    Manager.OnRoleLogin();
    EXPECT_THAT(
        Calls(),
        ElementsAre(
            R"(SubmitGameData{"data_type":"1","user_id":"70","user_name":"ann","session_id":"secret","server_id":"4","server_name":"Brook",)"
            R"("role_id":"7","role_name":"Ann","role_level":"3","role_levelup_time":"","role_create_time":"1234","role_power":"66",)"
            R"("vip_level":"2","party_name":"","saved_balance":"500"})"));

    Me.GuildId = 5;
    Guild::Self().name = "Moles";
    // Neither a change of power nor a falling level is reported, only the rise to 4.
    Set(6, 67);
    Set(5, 2);
    EXPECT_THAT(Calls(), IsEmpty());
    Set(5, 4);
    // Drops the last two of the ten digits of the time in seconds, so that a few seconds between
    // the report and this line rarely matter.
    const std::string now = std::to_string(WallClock::UnixMilliseconds() / 1000).substr(0, 8);
    EXPECT_THAT(Calls(), ElementsAre(AllOf(HasSubstr(R"("data_type":"3")"), HasSubstr(R"("role_level":"4","role_levelup_time":")" + now),
                                           HasSubstr(R"("party_name":"Moles")"), HasSubstr(R"("role_create_time":"1234")"))));
    Run("LuaHelper.CompleteTutorial()");
    Manager.OnPaySuccess("B1");
    // The record takes id, name and creation time from the arguments and starts at level 1,
    // although the player is still Ann at level 4.
    Manager.OnRoleCreate(8, "Bea", 99);
    EXPECT_THAT(
        Calls(),
        ElementsAre(HasSubstr(R"("data_type":"6")"), HasSubstr(R"({"bill_number":"B1","data_type":"7")"),
                    HasSubstr(R"("role_id":"8","role_name":"Bea","role_level":"1","role_levelup_time":"","role_create_time":"99")")));
}

TEST_F(SDKManagerReports, AnOrderGoesOutWholeOrNotAtAll) {
    EXPECT_THAT(Pay(Gems), HasSubstr("before a role"));
    Set(5, 3);
    Manager.OnRoleLogin();
    Calls();
    const std::string start = R"(PayItem{"pay_type":"1","server_id":"4","server_name":"Brook","user_id":"70","session_id":"secret",)"
                              R"("role_id":"7","role_name":"Ann","role_level":"3","saved_balance":"500")";
    EXPECT_EQ(Pay(Gems), start + R"(,"item_id":"gems.60","item_local_id":"12","real_price":"0.99","item_desc":"Shiny","ratio":"10",)"
                                 R"("item_count":"60","coin_num":"60","item_name":"60Gems","vip_level":"2","bill_number":"B1",)"
                                 R"("cp_callback_url":"","gift_id":""})");
    const auto changed = [](const char* key, Json value) { return Json::Parse(Gems).Set(key, std::move(value)).Write(); };
    // With type 1, the 60 pieces are the item_count and part of the name, "60Gems". With another
    // type, one item is sold, and the 60 appears only as coin_num.
    EXPECT_THAT(Pay(changed("type", 2)), HasSubstr(R"("item_count":"1","coin_num":"60","item_name":"Gems")"));
    // Large prices are written out in full, without an exponent.
    EXPECT_THAT(Pay(changed("amount", 25000000)), HasSubstr(R"("real_price":"25000000")"));
    // Here the order number is a JSON number of 30 digits, more than an integer of 64 bits or a
    // double can hold, and it has to arrive digit for digit.
    EXPECT_THAT(
        Pay(Replace(Gems, R"("B1")", "123456789012345678901234567890")), HasSubstr(R"("bill_number":"123456789012345678901234567890")"));
    // An order with pay_type 3 needs no item, and its record ends after the role's data.
    EXPECT_EQ(Pay(R"({"pay_type": 3})"), Replace(start, R"("1")", R"("3")") + "}");

    EXPECT_EQ(Pay("null"), "");
    EXPECT_THAT(Pay("{"), Not(IsEmpty()));
    EXPECT_THAT(Pay("7"), HasSubstr("JSON object"));
    EXPECT_THAT(Pay(R"({"pay_type": "1", "item_local_id": 12})"), HasSubstr("\"id\""));
    for (const char* price : {"cheap", "", "1e99"}) {
        // The word struct is needed because the fixture has a member named Logged, which hides the
        // type.
        const struct Logged log(Log::Level::Error);
        EXPECT_EQ(Pay(changed("amount", price)), "");
        EXPECT_THAT(log.Lines, ElementsAre(HasSubstr("商品价格获取失败，无法支付：")));
    }

    Switch(R"({"pay_debug_flag": "", "channels": [{"sdk_id": "tw", "channel_id": 1}]})");
    EXPECT_THAT(Pay(Gems), HasSubstr(R"("real_price":"0.99")")) << "whatever else the servers say";
    Switch("{}");

    const std::string products = Folders::Persistent() + "/products.json";
    // The table is searched for the item_local_id, 12, and its entry replaces the order's own id,
    // "gems.60".
    Files::Write(products, R"({"12": "store.gems"})");
    ProductConfig::hasSeverConfig = ProductConfig::Instance().Load(products);
    EXPECT_THAT(Pay(Gems), HasSubstr(R"("item_id":"store.gems")"));
}
