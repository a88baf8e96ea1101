/*
 * Covers the records that WenkSDKMgr exchanges with the platform and the calls it makes with them.
 * A record is an ordered map that is written as JSON text, and the tests pin down how values are
 * stored, read back as numbers and replaced by parsing. The bridge tests then read from a
 * RecordingService which platform method was called and with which text. Each new record takes the
 * next number as its data_ins_key, so texts are compared without it or after StringToData has
 * replaced it.
 */
#include "client/sdk/WenkSDKMgr.h"

#include "engine/base/Errors.h"
#include "engine/base/Json.h"
#include "engine/platform/RecordingService.h"
#include "tests/Logged.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::ElementsAre;
using testing::IsEmpty;
using Record = WenkSDKMgr::WenkBaseData;

namespace {

// Returns the record's JSON text behind its first member, data_ins_key, a number that is different in each record.
std::string TextAfterNumber(const Record& record) {
    const std::string text = record.DataToString();
    // A text like {"data_ins_key":...,"a":"b"} becomes "a":"b"}. Without a comma, npos + 1 wraps
    // around to 0 and the whole text comes back.
    return text.substr(std::min(text.find(',') + 1, text.size()));
}

}  // namespace

TEST(WenkBaseData, KeepsOrderAndKinds) {
    Record first, second;
    EXPECT_EQ(second.GetInt("data_ins_key"), first.GetInt("data_ins_key") + 1);

    first.SetData("server_id", 3);
    first.SetData("isVip", true);
    first.SetData("role_name", "A\"\n");
    // Setting a key again changes its value but keeps its place, so server_id still comes first in
    // the text.
    first.SetData("server_id", -5);
    first.SetData("gift_id", std::nullopt);
    // SetData stores numbers and truth values as text, 3 as "3" and true as "1". Only nullopt is
    // written as a bare null.
    EXPECT_EQ(TextAfterNumber(first), R"("server_id":"-5","isVip":"1","role_name":"A\"\n","gift_id":null})");
    EXPECT_EQ(first.GetInt("server_id"), -5);
    EXPECT_TRUE(first.GetBool("isVip"));
    // Keys are case-sensitive, and GetData answers a missing one with an empty text.
    EXPECT_EQ(first.GetData("isvip"), "");

    // The copy includes data_ins_key, so the two texts are equal to the last character.
    second.copyData(first);
    EXPECT_EQ(second.DataToString(), first.DataToString());
    // Copying a record onto itself must not empty it first.
    second.copyData(second);
    EXPECT_EQ(second.DataToString(), first.DataToString());

    const std::string text = R"({"result_code":1,"user_id":"abc","more":{"a":[1.5,true,null]}})";
    // Parsing replaces all members, data_ins_key too, and keeps the kinds of the JSON: result_code
    // stays a number in the text, although GetData returns it as "1".
    second.StringToData(text);
    EXPECT_EQ(second.DataToString(), text);
    EXPECT_EQ(second.GetData("result_code"), "1");
    EXPECT_EQ(second.GetInt("result_code"), 1);
}

TEST(WenkBaseData, NumbersAreWholeAndFit) {
    Record record;
    const struct {
        const char* Text;
        // The lowest int is written as a difference because 2147483648 doesn't fit an int, so its
        // negation would not be one either.
        int Number;
    } good[] = {{" 42 ", 42}, {"+7", 7}, {"-2147483648", -2147483647 - 1}, {"1", 1}};
    for (const auto& [text, number] : good) {
        record.SetData("n", text);
        EXPECT_EQ(record.GetInt("n"), number);
        // GetBool reads a number first and is true for 1 only; 42 and 7 give false.
        EXPECT_EQ(record.GetBool("n"), number == 1);
    }
    for (const char* text : {"", "4.0", "1,000", "true", "0x1"}) {
        record.SetData("n", text);
        EXPECT_THROW(record.GetInt("n"), FormatError) << text;
        EXPECT_THROW(record.GetBool("n"), FormatError) << text;
    }
    // A missing key reads as an empty text, which is no number.
    EXPECT_THROW(record.GetInt("missing"), FormatError);
    // One more than the highest int is well formed, hence a different error from the one for bad
    // text.
    record.SetData("n", "2147483648");
    EXPECT_THROW(record.GetInt("n"), OverflowError);
}

TEST(WenkBaseData, TextsWithoutAnObjectLeaveNothing) {
    Logged errors(Log::Level::Error);
    Record record;
    // Holds on to the map from before, to show that an empty text clears this very map instead of
    // putting a new one in its place.
    const std::shared_ptr<Json> before = record.attMap();
    record.StringToData("");
    EXPECT_EQ(record.DataToString(), "{}");
    EXPECT_EQ(before->Count(), 0u);
    for (const char* text : {"[]", "5", "\"text\"", "{", "nonsense"}) {
        // Gives the record something to lose: a text that fails to parse must still leave it
        // empty, with a map to write into.
        record.SetData("a", "b");
        EXPECT_THROW(record.StringToData(text), std::runtime_error) << text;
        EXPECT_TRUE(record.attMap());
        EXPECT_EQ(record.DataToString(), "{}");
    }
    EXPECT_THAT(errors.Take(), IsEmpty());
    // Blank text and null both parse to null. That is logged instead of thrown and leaves no map,
    // and the next SetData makes one.
    for (const char* text : {"  ", "null"}) {
        record.StringToData(text);
        EXPECT_THAT(errors.Take(), ElementsAre("error: Json.Deserialize出错，得到null，请检查配置格式！！"));
        EXPECT_FALSE(record.attMap());
        record.SetData("a", "b");
        EXPECT_EQ(record.DataToString(), R"({"a":"b"})");
    }
}

TEST(WenkSDKMgr, CallsThePlatformByItsNames) {
    WenkSDKMgr& bridge = WenkSDKMgr::Inst();
    Record record;
    // Replaces the numbered content with a fixed one, so that the expected texts can be written
    // out.
    record.StringToData(R"({"a":"b"})");
    bridge.SwitchAccount();
    bridge.PayItem(record);
    bridge.UploadGameInfo(record);
    bridge.ExitGame();
    bridge.QuitGame();
    bridge.OnExitGame();
    bridge.ShowToolBar(false);
    bridge.GetVipInfo("x");
    // Names can differ between the two sides: UploadGameInfo arrives as SubmitGameData, and
    // GetVipInfo goes through CallAnyFunction. Records travel as one JSON text, which is why their
    // quotes are escaped here.
    EXPECT_THAT(RecordingService::Of(PlatformService::Activity()).Calls(),
                ElementsAre("SwitchAccount[]", R"(PayItem["{\"a\":\"b\"}"])", R"(SubmitGameData["{\"a\":\"b\"}"])", "ExitGame[]",
                            "QuitGame[]", R"(OnExitGame[""])", "ShowToolBar[false]", R"(CallAnyFunction["GetVipInfo","x"])"));
}

TEST(WenkSDKMgr, OfWhatScriptsReportOnlyPurchasesGoOn) {
    const auto& calls = RecordingService::Of(PlatformService::Activity()).Calls();
    WenkSDKMgr& bridge = WenkSDKMgr::Inst();
    // The closing brace is left off so that each use can append further members.
    const std::string purchase = R"({"price":6,"item_name":"Gem","game_order_id":"A1")";
    bridge.LogEvents("10003", purchase + "}");
    // The id is compared as text, so a leading zero makes it another event.
    bridge.LogEvents("010004", purchase + "}");
    bridge.LogEvents("10004", R"({"item_name":"Gem"})");
    bridge.LogEvents("10004", "null");
    for (const char* text : {"{", "[]", R"({"price":6,"item_name":"Gem"})", R"({"price":null,"item_name":"Gem","game_order_id":"A1"})"})
        EXPECT_THROW(bridge.LogEvents("10004", text), std::runtime_error) << text;
    EXPECT_THAT(calls, IsEmpty());
    // Takes number n. LogEvents makes a record with n + 1 even though it sends nothing for want of
    // a price and an order id, and so the next one here has n + 2.
    const int number = Record().GetInt("data_ins_key");
    bridge.LogEvents("10004", R"({"item_name":"Gem"})");
    EXPECT_EQ(Record().GetInt("data_ins_key"), number + 2) << "it had one of its own";

    // Turns the latest call into its name and the record's text after data_ins_key. The part from
    // the bracket on is a JSON array, whose first element is the record as text. There must have
    // been a call.
    const auto sent = [&] {
        const std::string call = calls.back();
        const Json arguments = Json::Parse(call.substr(call.find('[')));
        const std::string text(arguments[0].Text());
        return call.substr(0, call.find('[')) + " " + text.substr(text.find(',') + 1);
    };
    bridge.LogEvents("10004", purchase + "}");
    EXPECT_EQ(sent(), R"(SubmitGameData "data_type":"5","real_price":"6","item_name":"Gem","bill_number":"A1"})");
    // pay_type is passed on only if the script gave one; the purchase above was sent without it.
    bridge.LogEvents("10004", purchase + R"(,"pay_type":2})");
    EXPECT_EQ(sent(), R"(SubmitGameData "data_type":"5","real_price":"6","item_name":"Gem","bill_number":"A1","pay_type":"2"})");
    bridge.LogEventsByDataType("303");
    EXPECT_EQ(sent(), R"(SubmitGameData "data_type":"303"})");
}
