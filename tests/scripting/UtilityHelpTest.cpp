/*
 * Covers helpers for object trees, durations, dates, texts, files and web forms. Where they report
 * trouble by logging instead of throwing, Logged collects the entries and Take empties it, so an
 * expectation covers what came since the last one. The form test needs a running server process,
 * and frames that drive the request.
 */
#include "client/scripting/UtilityHelp.h"

#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "engine/device/Folders.h"
#include "engine/frame/WallClock.h"
#include "engine/object/Class.h"
#include "engine/web/WebRequest.h"
#include "tests/Logged.h"
#include "tests/frame/Witness.h"
#include "tests/tools/ServerProcess.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::StartsWith;

TEST(UtilityHelp, WalksTheTreeFromAboveAndFirstChildrenFirst) {
    FrameLoop loop(0.1);
    SceneObject* const root = SceneObject::Create("Door");
    const auto add = [](SceneObject* parent, const char* name) {
        SceneObject* const child = SceneObject::Create(name);
        child->SetParent(parent);
        return child;
    };
    SceneObject* const hall = add(root, "Hall");
    // Deeper than the Lamp made next, but in the branch of the first child, so a depth-first
    // search meets it first.
    SceneObject* const inner = add(add(hall, "Room"), "Lamp");
    add(root, "Lamp");
    EXPECT_EQ(UtilityHelp::FindObjectInChildren(&root->GetTransform(), "Lamp"), inner);
    EXPECT_EQ(UtilityHelp::FindInChildren(&root->GetTransform(), "Door"), nullptr) << "only what is below it";
    EXPECT_EQ(UtilityHelp::FindObjectInChildren(nullptr, "Lamp"), nullptr);

    std::string names;
    UtilityHelp::ForeachChildDo(root, [&](SceneObject* object) {
        names += object->Name() + " ";
        if (object == inner)
            add(hall, "Late");
    });
    // Late was added below Hall while Hall's child Room was being walked, and still comes up, so
    // children must be read as the walk goes, not copied before it.
    EXPECT_EQ(names, "Door Hall Room Lamp Late Lamp ");
    UtilityHelp::SetChildrenActive(root, false);
    EXPECT_FALSE(inner->IsActive());

    Logged logged;
    UtilityHelp::ForeachChildDo(nullptr, nullptr);
    UtilityHelp::SetChildrenActive(nullptr, true);
    EXPECT_THAT(logged.Take(), ElementsAre("error: ForeachChildDo", "error: SetChildrenActive"));
    EXPECT_EQ(UtilityHelp::GetOrAddComponent<Witness>(nullptr), nullptr);
    EXPECT_EQ(UtilityHelp::GetOrAddComponent<Witness>(root), UtilityHelp::GetOrAddComponent<Witness>(root));
}

TEST(UtilityHelp, TellsHowLongSomethingTakes) {
    const struct {
        int Seconds;
        // 180184 s is 2 days, 2 h, 3 min and 4 s. The first three forms keep minutes and seconds
        // even at zero, but not hours: 86400 gives 1d00m00s. NonZero drops parts that are zero,
        // and negative minutes and seconds. The last two stop after two units; without units the m
        // still stays, so 3661 gives 1h1m and 11m.
        const char *ColonUnits, *Colon, *Letters, *NonZero, *LeadingUnits, *Leading;
    } cases[] = {
        {0, "00m00s", "00:00", "0m0s", "", "0", "0"},
        {5, "00m05s", "00:05", "0m5s", "5s", "5s", "5"},
        {60, "01m00s", "01:00", "1m0s", "1m", "1m0s", "1m0"},
        {3600, "01h00m00s", "01:00:00", "1h0m0s", "1h", "1h0m", "10m"},
        {3661, "01h01m01s", "01:01:01", "1h1m1s", "1h1m1s", "1h1m", "11m"},
        {86399, "23h59m59s", "23:59:59", "23h59m59s", "23h59m59s", "23h59m", "2359m"},
        {86400, "1d00m00s", "1:00:00", "1d0m0s", "1d", "1d", "1"},
        {180184, "2d02h03m04s", "2:02:03:04", "2d2h3m4s", "2d2h3m4s", "2d2h", "22"},
        {-61, "-01m-01s", "-01:-01", "-1m-1s", "", "0", "0"},
        {-3661, "-01h-01m-01s", "-01:-01:-01", "-1h-1m-1s", "-1h", "0", "0"},
    };
    for (const auto& [seconds, colonUnits, colon, letters, nonZero, leadingUnits, leading] : cases) {
        EXPECT_EQ(UtilityHelp::GetDetailTimeSringWithDHMS_colon(seconds, true), colonUnits);
        EXPECT_EQ(UtilityHelp::GetDetailTimeSringWithDHMS_colon(seconds, false), colon);
        EXPECT_EQ(UtilityHelp::GetDetailTimeSringWithDHMS(seconds), letters);
        EXPECT_EQ(UtilityHelp::GetDetailTimeSringWithChineseDHMS(seconds), nonZero);
        EXPECT_EQ(UtilityHelp::GetDetailTimeSringWithHMS(seconds, true), leadingUnits);
        EXPECT_EQ(UtilityHelp::GetDetailTimeSringWithHMS(seconds, false), leading);
    }

    Logged logged;
    const std::pair<const char*, int> periods[] = {{"3d", 259200}, {"2H", 7200}, {"15m", 900}, {"45", 45}, {"--", 0}, {"", 0}};
    for (const auto& [text, seconds] : periods)
        EXPECT_EQ(UtilityHelp::GetPeriodSeconds(text), seconds) << text;
    // Take empties the list, so the entry expected below is from 90s alone, whose ending is no
    // known unit.
    EXPECT_THAT(logged.Take(), ElementsAre());
    EXPECT_EQ(UtilityHelp::GetPeriodSeconds("90s"), 0);
    EXPECT_THAT(logged.Take(), ElementsAre(StartsWith("error: GetPeriodSeconds:")));
}

TEST(UtilityHelp, MakesDatesOfTexts) {
    WallClock::StartAt("2024-03-09T15:07:42");
    Logged logged;
    EXPECT_EQ(UtilityHelp::ConvertDateTime("2019-03-05", "7:08:09"), DateTime(2019, 3, 5, 7, 8, 9));
    EXPECT_EQ(UtilityHelp::ConvertDateTime(DateTime(2019, 3, 5, 1), "7:08:09"), DateTime(2019, 3, 5, 7, 8, 9));
    // A time needs three parts; with 7:08 the date comes back as it was, 1:00 included, and an
    // entry is logged.
    EXPECT_EQ(UtilityHelp::ConvertDateTime(DateTime(2019, 3, 5, 1), "7:08"), DateTime(2019, 3, 5, 1));
    // A date in the wrong form falls back on the clock set above, of which just the day is
    // compared.
    EXPECT_EQ(UtilityHelp::ConvertDateTime("2019/03/05", "7:08:09").Date(), DateTime(2024, 3, 9));
    EXPECT_THAT(logged.Take(), ElementsAre("error: ConvertDateTime : 7:08", "error: ConvertDateTime : 2019/03/05  7:08:09"));
    // Text with its parts split by dashes is taken as a date, so bad numbers in it throw instead
    // of falling back.
    EXPECT_THROW(UtilityHelp::ConvertDateTime("2019-13-05", "7:08:09"), RangeError);
    EXPECT_THROW(UtilityHelp::ConvertDateTime("2019-x-05", "7:08:09"), FormatError);
    // The expected value goes through ToLocal, so the test doesn't depend on the time zone.
    EXPECT_EQ(UtilityHelp::GetLocalDTBySec(1.5), WallClock::ToLocal(DateTime(1970, 1, 1, 0, 0, 1, 500)));
}

TEST(UtilityHelp, ShortensAndMeasures) {
    EXPECT_EQ(UtilityHelp::GetMd5Hash(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(UtilityHelp::RGB16Str(255, 0, 16), "FF010");
    EXPECT_EQ(UtilityHelp::RGBColor(510, 0, 0).r, 2);
    // The results fit three bytes for a character, whatever its real size: 10 / 3 gives 3 of the 4
    // characters, 9 / 3 gives abc whole, and 2 / 3 gives none.
    EXPECT_EQ(UtilityHelp::GetStringByteLenWithMaxLen("火龙火龙", 10), "火龙火");
    EXPECT_EQ(UtilityHelp::GetStringByteLenWithMaxLen("abc", 9), "abc");
    EXPECT_EQ(UtilityHelp::GetStringByteLenWithMaxLen("abc", 2), "");
    EXPECT_EQ(UtilityHelp::GetStringByteLenWithMaxLen("abc", -9), "");
    EXPECT_EQ(UtilityHelp::GetPercent(3, 4), 0.75f);
    // The share is held at 1, and a whole of zero or less gives 0, though -1 / -2 would be 0.5.
    EXPECT_EQ(UtilityHelp::GetPercent(7, 4), 1);
    EXPECT_EQ(UtilityHelp::GetPercent(5, 0), 0);
    EXPECT_EQ(UtilityHelp::GetPercent(-1.0f, -2.0f), 0);
    EXPECT_THROW(UtilityHelp::Assert(false), std::exception);

    const std::string path = Folders::Persistent() + "/marked.txt";
    Files::Write(path, "\xef\xbb\xbftext");
    EXPECT_EQ(UtilityHelp::ReadAllBytes(path), "text");
    EXPECT_EQ(UtilityHelp::ReadAllBytes2(path), "\xef\xbb\xbftext");
    EXPECT_TRUE(UtilityHelp::CheckFileExists(path));
    // The last name has a zero character at its end; a C function would stop there and find the
    // file.
    for (const std::string& none : {std::string(), Folders::Persistent(), path + "/", path + '\0'})
        EXPECT_FALSE(UtilityHelp::CheckFileExists(none)) << none;
}

TEST(UtilityHelp, SendsFormsAndCallsBackEitherWay) {
    const ServerProcess server({Folders::Persistent()});
    FrameLoop loop(0.1);
    Witness* const sender = Witness::Create("Sender");
    Logged logged;
    std::vector<std::string> answers;
    const auto send = [&](const std::string& address) {
        sender->StartRoutine(UtilityHelp::PostWWW(address, {{"level", 12}, {"name", "a b"}}, [&](const WebRequest& request) {
            answers.push_back(request.Error() + "|" + request.Text());
        }));
        // Gives up after 100 frames, so a request without an answer fails the expectation instead
        // of hanging.
        for (int i = 0; i < 100 && answers.empty(); ++i)
            loop.Run();
        // Leaves the list empty, or the next send would not wait for its answer.
        return std::exchange(answers, {});
    };
    EXPECT_THAT(send(server.Address() + "/form"), ElementsAre("|level=12&name=a+b"));
    EXPECT_THAT(logged.Take(), ElementsAre("info: request result :level=12&name=a+b"));
    // A failed request calls back as well, with no text after the bar, and is logged as info, not
    // as an error.
    EXPECT_THAT(send("file:///none"), ElementsAre(testing::EndsWith("|")));
    EXPECT_THAT(logged.Take(), ElementsAre(StartsWith("info: error is :")));
}
