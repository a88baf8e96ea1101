#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/picture/Picture.h"
#include "tests/Folders.h"
#include "tests/pack/PackedContent.h"
#include "tests/sample/InstalledGame.h"
#include "tests/tools/ServerProcess.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <cstdlib>
#include <map>
#include <random>
#include <set>
#include <string>
#include <vector>

using testing::ContainsRegex;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

// A player of the sample game over some days: version 1.0.0 is installed, 1.0.1 is on the file server.
class SampleStart : public testing::Test {
protected:
    SampleStart() {
        EXPECT_TRUE(mkdtemp(Folder.data()));
        Files::MakeFolder(Pictures);
        EXPECT_TRUE(PackSampleGame(Folder + "/installed"));
        Run("cp -rL " + Quoted(SourceFolder + "/content") + " " + Folder + "/content && chmod -R u+w " + Folder + "/content");
        Change("lua/Config/client/client.json.bytes", "1.0.0", "1.0.1");
    }
    ~SampleStart() override { Files::DeleteFolder(Folder); }

    static void Run(const std::string& command) { EXPECT_EQ(std::system(command.c_str()), 0) << command; }

    static void Edit(const std::string& path, const std::string& before, const std::string& now) {
        const std::string text = Files::ReadText(path);
        EXPECT_THAT(text, HasSubstr(before));
        Files::Write(path, Replace(text, before, now));
    }
    // Replaces a text in the content of version 1.0.1. Call this before Publish.
    void Change(const std::string& file, const std::string& before, const std::string& now) {
        Edit(Folder + "/content/" + file, before, now);
    }
    void Publish() {
        Run(Quoted(BuildFolder + "/omni-pack") + " " + Folder + "/content " + Folder + "/published 2> /dev/null");
        Serve("server_list.json", "\"version_max\": \"1.0.0\"", "\"version_max\": \"1.0.1\"");
    }
    // Replaces a text in a file that the server gives to clients, such as its list of game servers.
    void Serve(const std::string& file, const std::string& before, const std::string& now) {
        Edit(Folder + "/published/server/meadow/" + file, before, now);
    }

    // Runs the client for 260 frames, and returns its log.
    std::string Play(const std::string& rules, const std::vector<std::string>& taps, const std::map<int, std::string>& pictures,
                     const std::string& more = "") {
        Files::Write(Folder + "/rules", rules);
        std::string player = more, options;
        for (const std::string& tap : taps)
            player += "{" + tap + ", \"touch\": 0, \"up\": true}\n";
        Files::Write(Folder + "/player", player);
        for (const auto& [frame, name] : pictures)
            options += " --picture " + ToText(frame) + "=" + Quoted(Pictures + name);
        ServerProcess server({"--game", "0", "--key", "dewdrops", "--rules", Folder + "/rules", Folder + "/published/server",
                              "meadow/assets=" + Folder + "/published"});
        Files::Write(Folder + "/installed/extra.json", R"({"FileServerUrl": ")" + server.Address() + R"(/"})");
        Run(Quoted(BuildFolder + "/omni") + " --headless --frames 260 --frame-time 0.05 --content " + Folder + "/installed --data " +
            Folder + "/data --input " + Folder + "/player --accounts " + server.Address() + "/accounts" + options + " > " + Folder +
            "/log");
        AskedPacks.clear();
        for (const std::string& path : server.Asked())
            if (const std::size_t end = path.find(".vantor3d"), start = path.rfind('/') + 1; end != path.npos)
                AskedPacks.insert(path.substr(start, end - start));
        const std::string log = Files::ReadText(Folder + "/log");
        ExpectNoError(log);
        return log;
    }

    // Returns a pixel of a picture that Play has taken. The lower left one is (0, 0).
    Color32 ColorAt(const std::string& name, int x, int y) {
        const Picture picture = Picture::Decode(Files::ReadBytes(Pictures + name));
        return picture.Pixels[static_cast<std::size_t>(y * picture.Width + x)];
    }

    // The pictures stay there, so that people can look at them.
    const std::string Pictures = BuildFolder + "/start/";
    std::string Folder = "/tmp/omni-start-XXXXXX";
    std::multiset<std::string> AskedPacks;  // by the latest run; a pack that was asked for twice is in it twice
};

}  // namespace

TEST_F(SampleStart, UpdatesWaitsForTheServersAndIsReplacedInTheEnd) {
    Files::MakeFolder(Folder + "/content/lua/Songs");
    std::mt19937 random;
    std::string song(2'000'000, ' ');  // random, and so hardly compressible: its pack takes seconds to download
    std::ranges::generate(song, [&] { return static_cast<char>('0' + random() % 64); });
    Files::Write(Folder + "/content/lua/Songs/Long.txt", song);
    Publish();

    constexpr Color32 Paper(0xff, 0xfa, 0xf0), Sun(0xff, 0xcf, 0x5c);
    const std::string agree = R"("frame": 90, "down": [667, 183])";
    const std::string first =
        Play("/meadow/assets/Android/lua_songs* rate=600000\n", {agree}, {{45, "connecting.png"}, {85, "size.png"}, {125, "download.png"}});
    EXPECT_THAT(first, HasSubstr("ClientVer(SPathNew)[1.0.0],ServerMinVer[1.0.0],ServerMaxVer[1.0.1]"));
    EXPECT_THAT(first, HasSubstr("Good morning! Day 1 begins."));
    EXPECT_EQ(ColorAt("connecting.png", 300, 34), Sun) << "the bar has begun";
    EXPECT_EQ(ColorAt("size.png", 667, 260), Paper) << "the question is there";
    EXPECT_EQ(ColorAt("download.png", 300, 34), Sun);
    EXPECT_NE(ColorAt("download.png", 1100, 34), Sun) << "the bar is half full";

    // The next day the servers are closed, and open when the player looks again.
    const std::string site = Folder + "/published/server/";
    Files::Copy(site + "meadow/notice.json", site + "open.json");
    Serve("notice.json", R"("type": 1, "show": 0)", R"("type": 1, "show": 1)");
    const std::string lookAgain = R"("frame": 90, "down": [667, 204])";
    const std::string closed =
        Play("/meadow/notice.json times=1\n/meadow/notice.json redirect=/open.json\n", {lookAgain}, {{85, "closed.png"}});
    EXPECT_THAT(closed, HasSubstr("ClientVer(DPathNew)[1.0.1]"));
    EXPECT_THAT(closed, HasSubstr("Good morning! Day 2 begins."));
    EXPECT_EQ(ColorAt("closed.png", 667, 280), Paper);

    Files::Copy(site + "open.json", site + "meadow/notice.json");
    Serve("server_list.json", R"("version_min": "1.0.0", "version_max": "1.0.1")", R"("version_min": "1.1.0", "version_max": "1.1.0")");
    const std::string replaced = Play("", {lookAgain}, {{85, "replaced.png"}});
    EXPECT_THAT(replaced, Not(HasSubstr("Good morning!")));
    EXPECT_EQ(ColorAt("replaced.png", 667, 280), Paper);
}

// The update turns the meadow's green into brown. Some of its downloads fail once, and one is slow.
TEST_F(SampleStart, ShowsWhatTheUpdateHasReplacedAndLoadsItOnce) {
    for (const char* const file : {"scenes/Meadow/Hills.png", "monsters/Egg.png"}) {
        const std::string path = Folder + "/content/" + file;
        Picture picture = Picture::Decode(Files::ReadBytes(path));
        for (Color32& pixel : picture.Pixels)
            std::swap(pixel.r, pixel.g);
        Files::Write(path, Picture::EncodePng(picture.Width, picture.Height, picture.Pixels));
    }
    Change("scenes/Meadow/Meadow.lua", "#86c058", "#c08658");
    Change("lua/Config/client/monsters.json", "Piu piu!", "Brrr!");
    Publish();

    const std::string packs = "/meadow/assets/Android/";
    const std::string rules =
        packs + "meadow* times=1 status=503\n" + packs + "monsters* times=1 cut=500\n" + packs + "lua_config_client* times=1 rate=5000\n";
    for (const std::string name : {"autumn.png", "autumn again.png"}) {
        SCOPED_TRACE(name);
        EXPECT_THAT(Play(rules, {}, {{259, name}}, InstalledGame::EnterAsNew(130)), HasSubstr("has hatched. Brrr!"));
        const Color32 grass = ColorAt(name, 667, 200);
        EXPECT_GT(grass.r, grass.g);
        // The downloads of meadow and monsters failed once. lua_config_client holds the version, so it was also loaded before the update.
        if (name == "autumn.png")
            EXPECT_THAT(AskedPacks, ElementsAre("lua_config_client", "lua_config_client", "meadow", "meadow", "monsters", "monsters"));
        else
            EXPECT_THAT(AskedPacks, IsEmpty());
    }
}

// The scripts run already, but wait until the player agrees to something. If the cache is cleared instead, the game begins anew.
TEST_F(SampleStart, ThatTheScriptsHoldUpBeginsAnewWhenTheCacheIsCleared) {
    Change("lua/Base/Game_C.lua", "Audio.Begin()", "print('Do you agree?') do return end");
    Publish();
    const std::string clear = R"("frame": 110, "down": [1200, 681])", confirm = R"("frame": 130, "down": [861, 183])";
    EXPECT_THAT(Play("", {clear, confirm}, {}),
                ContainsRegex("Day 1 begins.*\n.*Do you agree.*\n.*Good night!(.*\n)+.*Day 2 begins.*\n.*Do you agree"));
}

TEST_F(SampleStart, FetchesTheUpdateAgainForWhoClearsTheCacheAtTheLogin) {
    Change("scenes/Meadow/Meadow.lua", "#86c058", "#c08658");
    Publish();
    const std::string clear = R"("frame": 130, "down": [1195, 570])", confirm = R"("frame": 150, "down": [861, 183])";
    Play("", {clear, confirm}, {{259, "cleared.png"}});
    EXPECT_EQ(AskedPacks.count("meadow"), 2u);
}

// The player is away for more than ten minutes, twice: once at the login screen, and then while the new version is downloaded.
TEST_F(SampleStart, BeginsAnewForWhoWasAwayForLong) {
    Change("scenes/Meadow/Meadow.lua", "#86c058", "#c08658");
    const std::string before = Folder + "/published/server/before.json";
    Publish();
    Files::Copy(Folder + "/installed/server/meadow/server_list.json", before);
    const std::string rules =
        "/meadow/server_list.json times=1 redirect=/before.json\n"
        "/meadow/assets/Android/meadow* times=1 rate=500\n";
    const std::string away = "{\"frame\": 80, \"pause\": 700}\n{\"frame\": 150, \"pause\": 700}\n";
    const std::string log = Play(rules, {}, {}, away);
    EXPECT_THAT(
        log,
        ContainsRegex(
            "Day 1 begins(.*\n)+.*Good night!(.*\n)+.*CheckPatchABFileDiff(.*\n)+.*delta 700(.*\n)+.*CheckPatchABFileDiff(.*\n)+.*Day 2 begins(.*\n)+.*eventType:Login"));
}
