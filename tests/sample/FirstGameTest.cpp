/*
 * Turns chapters of the documentation into a shell script that writes and packs a small game, then
 * plays that game headlessly and looks for expected lines in its log. Each test gives
 * InstalledGame a packing function that calls PackGameOfTheDocument with chapter titles. In all
 * but the first test, a last command then edits or replaces the game's Lua files, so that entering
 * leads to the chapter under test or meets a mistake. The packing runs once, in InstalledGame's
 * constructor; Play then starts the servers and feeds in the trace of touches.
 */
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "tests/Folders.h"
#include "tests/sample/InstalledGame.h"
#include "tests/sample/Sight.h"

#include <gmock/gmock.h>

#include <cstdlib>
#include <set>
#include <string>
#include <utility>

namespace {

// Packs the game that these chapters of the documents for makers of games describe: runs their commands word for word, except for ./play,
// and writes their files. Runs the command `last` before it packs.
bool PackGameOfTheDocument(const std::string& packed, const std::set<std::string>& chapters, const std::string& last = "") {
    const std::string folder = Files::FolderOf(packed) + "/tree";
    Files::MakeFolder(folder);
    // With set -e the first command that fails ends the script with its status, so a broken
    // command in a document makes this function return false.
    std::string commands = "set -e; cd " + folder + "; ln -s " + Quoted(SourceFolder + "/content") + " content\n";
    const std::string documents =
        Files::ReadText(SourceFolder + "/docs/making-a-game.md") + Files::ReadText(SourceFolder + "/docs/places-fights-and-stories.md");
    bool isInChapter = false, isCode = false, isInFile = false;
    // Closes an open here-document exactly once: exchange clears the flag, so a second call adds
    // nothing.
    const auto endFile = [&] { commands += std::exchange(isInFile, false) ? "END\n" : ""; };
    for (const std::string& line : Split(documents, '\n')) {
        if (line.starts_with("## "))
            isInChapter = chapters.contains(line.substr(3));
        if (!isInChapter)
            continue;
        if (line.starts_with("```")) {
            isCode = !isCode;
            endFile();
        } else if (!isCode && line.starts_with("    ") && line.find("./play") == line.npos) {
            commands += line + "\n";
        } else if (isCode && line.starts_with("-- ") && line.ends_with(".lua")) {
            // One fenced block can hold several files, so a new name first ends the file before
            // it. For example, "-- lua/Town.lua" becomes mkdir -p mygame/lua and cat >
            // mygame/lua/Town.lua.
            endFile();
            const std::string file = line.substr(3);
            // The quotes around END stop the shell from expanding dollar signs, backticks and
            // backslashes in the Lua code.
            commands += "mkdir -p mygame/" + Files::FolderOf(file) + "\ncat > mygame/" + file + " <<'END'\n";
            isInFile = true;
        } else if (isInFile) {
            commands += line + "\n";
        }
    }
    // The last command sees the finished files and can still change them. omni-pack comes at the
    // end, so its status becomes that of the script.
    commands += last + "\n" + Quoted(BuildFolder + "/omni-pack") + " mygame " + packed;
    Files::Write(folder + "/commands", commands);
    return std::system(("bash " + folder + "/commands 2> " + folder + "/messages").c_str()) == 0;
}

}  // namespace

// Each picture is taken 90 frames after a press on the enter button: 90 + 90 = 180 and 330 + 90 =
// 420. Play gets 421 frames so that frame 420 is still reached.
TEST(FirstGame, OfTheDocumentCanBePlayedAndBeginsAnewAfterAnAbsence) {
    InstalledGame game("", [](const std::string& packed) { return PackGameOfTheDocument(packed, {"Begin"}); });
    const std::string trace = InstalledGame::Enter(90) + InstalledGame::Away(200, 700) + InstalledGame::Enter(330);
    const std::string pictures = InstalledGame::PicturesOf("first-game", {{180, "first"}, {420, "second"}});
    ExpectInOrder(game.Play(421, trace, "one", pictures), {"创建角色成功", "Here we are.", "Here we are."});
    const Sight first(BuildFolder + "/first-game/first.png"), second(BuildFolder + "/first-game/second.png");
    EXPECT_GT(first.CountLike({0, 0, 1334, 750}, {159, 212, 232, 255}), 900'000);  // the sky
    EXPECT_EQ(first.Difference(second), 0);                                      // after the absence, all looks the same
}

// Before agreeing, the player is away for so long that the game begins anew.
TEST(FirstGame, AsksForConsentAgainAfterAnAbsence) {
    InstalledGame game("", [](const std::string& packed) {
        return PackGameOfTheDocument(packed, {"Begin"}, R"(cat > mygame/lua/Base/Game_C.lua <<'END'
            Game = {Clear = function() SceneSchedulerNative.ClearScene() end}
            function Game.OnInitOK()
                print('May we?')
                StartCoroutine(function()
                    WaitForSeconds(3)
                    VantorFramework.GameManager.IsPrivacyOk = true
                end)
            end
END)");
    });
    // The script agrees 3 s after it asks, which is 60 frames of 0.05 s. The pause at frame 90
    // cuts that wait short, so the question must appear twice before the one press on enter, at
    // frame 280, can succeed.
    ExpectInOrder(game.Play(400, InstalledGame::Away(90, 700) + InstalledGame::Enter(280), "one"),
                  {"May we?", "May we?", "创建角色成功", "Here we are."});
}

TEST(FirstGame, TheLogSaysWhatKeepsItFromBeginning) {
    // Each pair is a shell command that spoils one thing and the text that the log must then
    // contain. The dots in IsPrivacyOk.=.true match the spaces, so the sed expression needs no
    // quotes.
    const std::pair<const char*, const char*> cases[] = {
        {"sed -i s/OnInitOK/OnInitOk/ mygame/lua/Base/Game_C.lua",
         "lua/Base/Game_C.lua has no function Game.OnInitOK, with which the game begins."},
        {"sed -i s/EnterGame.Enter/EnterGame.enter/ mygame/lua/EnterGame.lua",
         "lua/EnterGame.lua has no function EnterGame.Enter, with which the game begins."},
        {"echo > mygame/lua/PreLoad.lua", "lua/EnterGame.lua hasn't made it, or no script requires that file."},
        {"sed -i s/IsPrivacyOk.=.true/IsPrivacyOk=false/ mygame/lua/Base/Game_C.lua",
         "The login screen comes when a script has set VantorFramework.GameManager.IsPrivacyOk."}};
    for (const auto& [mistake, text] : cases) {
        InstalledGame game("", [mistake](const std::string& packed) { return PackGameOfTheDocument(packed, {"Begin"}, mistake); });
        EXPECT_THAT(game.Play(150, InstalledGame::Enter(90), "one"), testing::HasSubstr(text));
    }
}

TEST(FirstGame, GetsTheScreenOfTheDocument) {
    InstalledGame game("", [](const std::string& packed) {
        // sed succeeds even when its pattern matches nothing, so a changed document shows up here
        // as a missing log line rather than as a failed packing.
        return PackGameOfTheDocument(
            packed, {"Begin", "Screens"}, R"(sed -i "s/print('Here we are.')/require('Shop').Open()/" mygame/lua/EnterGame.lua)");
    });
    ExpectInOrder(game.Play(200, InstalledGame::Enter(90) + InstalledGame::Tap(180, 667, 375), "one"), {"创建角色成功", "Thank you!"});
}

TEST(FirstGame, GetsTheTownOfTheDocument) {
    InstalledGame game("", [](const std::string& packed) {
        // Lua reads require 'Town'() as require('Town')(), so this calls the function that the
        // module returns.
        return PackGameOfTheDocument(
            packed, {"Begin", "A town"}, R"(sed -i "s/print('Here we are.')/require 'Town'()/" mygame/lua/EnterGame.lua)");
    });
    const std::string trace =
        InstalledGame::Enter(90) + InstalledGame::Drag(300, {{548, 410}, {551, 412}}) + InstalledGame::Tap(420, 900, 150);
    ExpectInOrder(
        game.Play(500, trace, "one", InstalledGame::PicturesOf("first-game", {{200, "town"}})), {"创建角色成功", "Here is PF_Arena"});
}

TEST(FirstGame, GetsTheIsleOfTheDocument) {
    InstalledGame game("", [](const std::string& packed) {
        return PackGameOfTheDocument(
            packed, {"Begin", "An isle"},
            R"(sed -i "s/1, 'Town'/1, 'Isle'/; s/print('Here we are.')/require 'Isle'()/" mygame/lua/EnterGame.lua)");
    });
    const std::string trace = InstalledGame::Enter(90) + InstalledGame::Drag(220, {{667, 500}, {670, 502}});
    ExpectInOrder(game.Play(400, trace, "one", InstalledGame::PicturesOf("first-game", {{210, "isle"}, {390, "pointer"}})),
                  {"创建角色成功", "Cave: 40", "The traveller is there."});
}

TEST(FirstGame, GetsTheAdventureOfTheDocument) {
    InstalledGame game("", [](const std::string& packed) {
        return PackGameOfTheDocument(
            packed, {"Begin", "An adventure"},
            R"(sed -i "s/1, 'Town'/1, 'Woods'/; s/print('Here we are.')/require 'Woods'()/" mygame/lua/EnterGame.lua)");
    });
    const std::string trace = InstalledGame::Enter(90) + InstalledGame::Drag(220, {{1000, 250}, {1003, 252}});
    ExpectInOrder(game.Play(340, trace, "one", InstalledGame::PicturesOf("first-game", {{210, "woods"}, {300, "monster"}})),
                  {"创建角色成功", "The monster has met the player."});
}

TEST(FirstGame, GetsTheWorldOfTheDocument) {
    InstalledGame game("", [](const std::string& packed) {
        return PackGameOfTheDocument(
            packed, {"Begin", "Maps"},
            R"(sed -i "s/1, 'Town'/1, 'World'/; s/print('Here we are.')/require 'World'()/" mygame/lua/EnterGame.lua)");
    });
    const std::string trace =
        InstalledGame::Enter(90) + InstalledGame::Drag(200, {{660, 360}, {663, 362}}) + InstalledGame::Tap(290, 660, 360);
    // The second picture is taken one frame before the tap, so it shows the world as the tap finds
    // it.
    ExpectInOrder(game.Play(300, trace, "one", InstalledGame::PicturesOf("first-game", {{199, "world"}, {289, "boss"}})),
                  {"创建角色成功", "boss_1 wants to fight."});
}
