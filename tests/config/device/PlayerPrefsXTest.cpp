/*
 * Checks that values go into the preferences as JSON and come back unchanged, from C++ and from
 * scripts, and that a saved time stamp can tell whether a new day has begun. Several tests look
 * past PlayerPrefsX at the raw text in Preferences, or plant a text there to see how reading copes
 * with it. The day tests move WallClock between saving and asking.
 */
#include "client/config/device/PlayerPrefsX.h"

#include "engine/base/DateTime.h"
#include "engine/base/Errors.h"
#include "engine/frame/WallClock.h"
#include "tests/Logged.h"
#include "tests/script/ScriptFixture.h"

using testing::ElementsAre;

TEST(PlayerPrefsX, KeepsAnyValueAsJson) {
    PlayerPrefsX::Set("name", "abc");
    // The quotes belong to the stored text, because a string is written as a JSON value too.
    EXPECT_EQ(Preferences::GetText("name"), "\"abc\"");
    EXPECT_EQ(PlayerPrefsX::Get<std::string>("name"), "abc");
    PlayerPrefsX::Set("zones", std::vector<OrderedMap<std::string, int>>{{{"zone", 3}, {"level", 12}}, {{"zone", 1}}});
    EXPECT_EQ(Preferences::GetText("zones"), R"([{"zone":3,"level":12},{"zone":1}])");

    Logged logged;
    // A missing key and a stored null both read as no value, but just the null is logged.
    EXPECT_FALSE(PlayerPrefsX::Get("missing"));
    EXPECT_THAT(logged.Take(), ElementsAre());
    PlayerPrefsX::Set("none", nullptr);
    EXPECT_EQ(Preferences::GetText("none"), "null");
    EXPECT_FALSE(PlayerPrefsX::Get("none"));
    EXPECT_EQ(logged.Take().size(), 1u);

    // Text that is no JSON throws instead of passing for a missing value.
    Preferences::SetText("torn", "{");
    EXPECT_THROW(PlayerPrefsX::Get("torn"), JsonError);
}

TEST(PlayerPrefsX, ANewDayBeginsAfterMidnight) {
    WallClock::StartAt("2024-03-09T15:07:42");
    PlayerPrefsX::SaveNowTickByKey("seen");
    const auto stamp = PlayerPrefsX::Get<std::int64_t>("seen");
    // The stamp is a full count of ticks, from which the date can be taken.
    EXPECT_EQ(DateTime(*stamp).Date(), DateTime(2024, 3, 9));
    EXPECT_FALSE(PlayerPrefsX::ChecIsNewDayByKey("seen"));
    WallClock::StartAt("2024-03-09T23:59:58");
    EXPECT_FALSE(PlayerPrefsX::ChecIsNewDayByKey("seen"));
    // Calendar days count, not 24 hours: barely nine hours have passed since the stamp.
    WallClock::StartAt("2024-03-10T00:00:01");
    EXPECT_TRUE(PlayerPrefsX::ChecIsNewDayByKey("seen"));
    // A different date isn't enough, it has to be a later one.
    WallClock::StartAt("2024-03-08T23:00:00");
    EXPECT_FALSE(PlayerPrefsX::ChecIsNewDayByKey("seen")) << "the clock was set back";

    EXPECT_TRUE(PlayerPrefsX::ChecIsNewDayByKey("missing"));
    // An unreadable stamp counts as no new day, while a missing one counts as a new day. The
    // largest tick count is read as a number but ends in a RangeError.
    Preferences::SetText("odd", "abc");
    EXPECT_FALSE(PlayerPrefsX::ChecIsNewDayByKey("odd"));
    Preferences::SetText("odd", ToText(DateTime::MaxTicks));
    EXPECT_THROW(PlayerPrefsX::ChecIsNewDayByKey("odd"), RangeError);
}

using PlayerPrefsXScript = ScriptFixture;

TEST_F(PlayerPrefsXScript, ScriptsKeepTheirValues) {
    // A text that looks like JSON comes back as text, not as a table. The stored list is read,
    // stored again under another key and still prints the same. The numbers add up to 12.5, and
    // the deleted key reads as nil.
    EXPECT_EQ(Run(R"(
        PlayerPrefsX.Set('GameSetting', '{"GraphicLevel":1}')
        PlayerPrefsX.Set('level', 12)
        PlayerPrefsX.Set('share', 0.5)
        PlayerPrefsX.Set('on', true)
        PlayerPrefsX.Set('list', {1, 'a', {b = 2}})
        PlayerPrefsX.Set('copy', PlayerPrefsX.Get('list'))
        PlayerPrefsX.DeleteKey('on')
        return PlayerPrefsX.Get('GameSetting') .. (PlayerPrefsX.Get('level') + PlayerPrefsX.Get('share')) ..
            tostring(PlayerPrefsX.Get('copy')) .. tostring(PlayerPrefsX.HasKey('on')) .. tostring(PlayerPrefsX.Get('on')))"),
              R"({"GraphicLevel":1}12.5[1,"a",{"b":2}]falsenil)");
    EXPECT_EQ(Preferences::GetText("level"), "12");
    EXPECT_EQ(Run("PlayerPrefsX.SaveNowTickByKey('seen') return PlayerPrefsX.ChecIsNewDayByKey('seen')"), "False");
    // Run hands back the message of a failed script as its result, so errors are compared like
    // values.
    EXPECT_EQ(Run("return PlayerPrefsX.New(1)"), "invalid arguments to ctor method: PlayerPrefsX.New");
    // The table contains itself, so walking it would not end without the limit on depth.
    EXPECT_EQ(Run("local t = {} t.t = t PlayerPrefsX.Set('t', t)"), "A table with more than 200 levels can't be stored.");
    // A hundred levels pass the limit on depth, but every level holds the one below twice. Written
    // out that doubles each time, to 2^100 copies of the innermost table, so the number of values
    // needs its own limit.
    EXPECT_EQ(Run("local t = {} for i = 1, 100 do t = {t, t} end PlayerPrefsX.Set('t', t)"),
              "A table with more than a million values can't be stored.");
    // Lua turns \255 into the byte 0xFF, which can't occur in UTF-8. It is tried as a value, a
    // nested value, a key in a table and the name of the preference.
    for (const char* text : {"'t', 'a\\255'", "'t', {a = {'\\255'}}", "'t', {['\\255'] = 1}", "'t\\255', 1"})
        EXPECT_EQ(Run(std::string("PlayerPrefsX.Set(") + text + ")"), "A text that isn't UTF-8 can't be stored.") << text;
    // A refused value leaves no partial entry behind.
    EXPECT_FALSE(Preferences::Has("t"));
}
