#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "tests/Folders.h"
#include "tests/sample/InstalledGame.h"
#include "tests/sample/Sight.h"

#include <gmock/gmock.h>

#include <set>

namespace {

// Returns input: a finger goes down at (x, y), moves to (toX, toY) within two frames, and goes up `frames` after it went down.
std::string Hold(int frame, int frames, int x, int y, int toX, int toY) {
    using Game = InstalledGame;
    return Game::Down(frame, x, y) + Game::Move(frame + 1, (x + toX) / 2, (y + toY) / 2) + Game::Move(frame + 2, toX, toY) +
           Game::Up(frame + frames);
}

// Returns which of the workbench's eight controls look different in the two pictures. They are numbered row by row, from 0.
std::set<int> Changed(const Sight& now, const Sight& before) {
    std::set<int> changed;
    for (int i = 0; i < 8; ++i)
        if (now.Difference(before, {45 + i % 4 * 314, 342 - i / 4 * 288, 300, 176}) > 0)
            changed.insert(i);
    return changed;
}

constexpr Color32 Paper{255, 250, 240, 255}, Ink{84, 70, 58, 255}, Sun{255, 207, 92, 255}, Lively{255, 185, 46, 255};

}  // namespace

// Tries the controls of the workbench before the login, then those of the meadow, the monster book and the pond.
// Meanwhile, a script uploads a text to an FTP server, and downloads it again. A second run has to log and show the same.
TEST(SampleControls, AnswerFingersAndThePondMirrorsItsWorld) {
    InstalledGame game;
    const std::string store = game.Content() + "/store", certificate = game.Content() + "/certificate", device = game.Content() + "/device",
                      script = game.Content() + "/script.lua", folder = BuildFolder + "/controls/";
    Files::MakeFolder(store);
    Files::Write(device, "{\"TrustedCertificate\": \"" + certificate + "\"}");
    const auto tap = InstalledGame::Tap;
    const std::string trace =
        // The workbench: touches its first six controls, then the name of the last one, which shows a text about it
        Hold(100, 4, 196, 430, 196, 430) + tap(110, 500, 430) + tap(120, 824, 430) + tap(130, 1040, 430) +
        Hold(140, 3, 196, 140, 196, 230) + Hold(150, 3, 560, 140, 330, 140) + tap(170, 1120, 272) +
        tap(180, 1254, 670)
        // In the meadow, holds the button "Today", and closes its page. In the monster book, scrolls the colors, and makes Pip livelier
        + InstalledGame::EnterAsNew(200) + Hold(300, 4, 808, 88, 808, 88) + tap(320, 1254, 670) + tap(340, 666, 88) + tap(370, 1234, 358) +
        tap(395, 1180, 580) + Hold(410, 3, 1078, 405, 1250, 405) +
        tap(430, 1254, 670)
        // Goes to the pond, dives, and goes back to the meadow and on to the clearing
        + tap(450, 186, 680) + tap(500, 186, 567) + tap(570, 186, 680) + tap(620, 186, 567);

    constexpr int Pictures[] = {
        90, 98, 103, 116, 126, 136, 148, 165, 178, 298, 303, 318, 368, 393, 408, 420, 445, 480, 495, 508, 565, 615, 660, 715, 770};
    const auto play = [&](const std::string& player) {
        const ServerProcess other({"--ftp", "0", "--store", store, "--login", "ada:dew", "--certificate", certificate, store});
        Files::Write(script, Files::ReadText(SourceFolder + "/tools/Workbench.lua") +
                                 "\nlocal diary = 'ftp://127.0.0.1:" + ToText(other.FtpPort) + R"(/diary.txt'
            FTPTool.SetUsrPwd('ada', 'dew')
            FTPTool.UploadStr(diary, 'Two friends look at the sunset. 晚霞')
            StartCoroutine(function()
                WaitForSeconds(2)
                FTPTool.Download(diary)
            end))");
        std::map<int, std::string> pictures;
        for (const int frame : Pictures)
            pictures[frame] = ToText(frame);
        return game.Play(
            771, trace, player, " --script " + script + " --device " + device + InstalledGame::PicturesOf("controls/" + player, pictures));
    };
    const std::string log = play("one");
    EXPECT_THAT(log, testing::HasSubstr("\tinfo\tTwo friends look at the sunset. 晚霞\n"));
    ExpectNoError(log);
    const auto see = [&](int frame) { return Sight(folder + "one/" + ToText(frame) + ".png"); };

    const std::pair<int, std::set<int>> touched[] = {
        {98, {}},
        {103, {0}},
        {116, {1}},
        {126, {1, 2}},
        {136, {1, 2, 3}},
        {148, {1, 2, 3, 4}},
        {165, {1, 2, 3, 4, 5}},
        {178, {1, 2, 3, 4, 5, 6}}};
    for (const auto& [frame, controls] : touched)
        EXPECT_EQ(Changed(see(frame), see(90)), controls) << frame;

    constexpr Area BesideToday{741, 60, 3, 60}, Colors{906, 322, 294, 180}, Looks{920, 530, 160, 70}, Nature{1118, 530, 160, 70},
        Mood{906, 398, 384, 14}, Air{150, 440, 120, 50}, Words{407, 185, 520, 46};
    EXPECT_GT(see(303).Difference(see(298), BesideToday), 0.5) << "it has grown";
    EXPECT_GT(see(393).Difference(see(368), Colors), 0.3);
    EXPECT_GT(see(393).CountLike(Looks, Sun), 8000);
    EXPECT_LT(see(408).CountLike(Looks, Sun), 100);
    EXPECT_GT(see(408).CountLike(Nature, Sun), 8000);
    EXPECT_EQ(see(408).CountLike(Mood, Lively), 0);
    EXPECT_GT(see(420).CountLike(Mood, Lively), 3000);
    EXPECT_LT(see(495).CountLike(Air, Ink), 10);
    EXPECT_GT(see(508).CountLike(Air, Ink), 100);
    EXPECT_GT(see(565).Difference(see(508), Air), 0);
    EXPECT_LT(see(660).CountLike(Words, Paper), 50) << "the song begins without words";
    for (const int frame : {715, 770})
        EXPECT_GT(see(frame).CountLike(Words, Paper), 200) << frame;

    constexpr Area Mirror{940, 400, 40, 70}, Reflection{395, 90, 100, 100}, Water{620, 210, 120, 60};
    EXPECT_GT(see(495).Difference(see(480), Water), 0.5) << "there are waves";
    EXPECT_GT(see(495).Eyes(Mirror), 10) << "somebody looks into it";
    EXPECT_GT(see(495).CountLike(Reflection, {136, 184, 136, 255}), 500);
    EXPECT_GT(see(565).CountLike({300, 500, 300, 60}, {50, 128, 145, 255}), 10000) << "what is far off goes into the fog";
    EXPECT_LT(see(615).Difference(see(445)), 0.1) << "the meadow has its own light again";

    EXPECT_EQ(play("two"), log);
    for (const int frame : Pictures)
        EXPECT_EQ(Files::ReadBytes(folder + "two/" + ToText(frame) + ".png"), Files::ReadBytes(folder + "one/" + ToText(frame) + ".png"))
            << frame;
}
