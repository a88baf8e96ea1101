#include "engine/base/Files.h"
#include "tests/Folders.h"
#include "tests/pack/PackedContent.h"

#include <gmock/gmock.h>

#include <cstdio>
#include <sys/wait.h>

using testing::HasSubstr;

namespace {

struct Outcome {
    int Status;
    std::string Log;
};

Outcome RunOmni(const std::string& options) {
    Outcome outcome;
    std::FILE* pipe = ::popen((Quoted(BuildFolder + "/omni") + " --headless " + options + " 2>&1").c_str(), "r");
    char part[4096];
    while (const std::size_t length = std::fread(part, 1, sizeof part, pipe))
        outcome.Log.append(part, length);
    outcome.Status = WEXITSTATUS(::pclose(pipe));
    return outcome;
}

class ProgramTest : public testing::Test {
protected:
    // A game whose first scene runs one script.
    static std::map<std::string, std::string> Game() {
        std::map<std::string, std::string> files = {
            {"resources/Scenes_Launcher.lua", R"(return {Object "Scripts" {GameScripts {
                Packs = {"Android/lua_64.vantor3d", "Android/lua_bridge_64.vantor3d"}, Start = {"Main"}}}})"},
            {"lua/Main.lua", R"(
                local log = require("Words").log
                log("start")
                coroutine.start(function()
                    WaitForSeconds(0.1)
                    log("after 0.1 s")
                end))"},
            {"lua/Words.lua", "return {log = print}"}};
        for (const std::string& script : Files::List(SourceFolder + "/engine/script/lua/Bridge"))
            files["lua/Bridge" + script.substr(script.rfind('/'))] = Files::ReadText(script);
        return files;
    }

    PackedContent Content{Game()};
    std::string Options = "--content " + Content.Out() + " --data " + Content.Folder + "/data --frame-time 0.02 ";
};

}  // namespace

TEST_F(ProgramTest, RunsTheStartScriptsAndThenTheOneThatWasAskedFor) {
    ASSERT_THAT(Content.Messages, HasSubstr("3 of 3 packs written"));
    Files::Write(Content.Folder + "/own.lua", "print('own script', UpdateBeat ~= nil)");
    const Outcome outcome = RunOmni(Options + "--frames 10 --script " + Content.Folder + "/own.lua");
    EXPECT_EQ(outcome.Status, 0);
    EXPECT_EQ(outcome.Log, "1\tinfo\tstart\n2\tinfo\town script\ttrue\n6\tinfo\tafter 0.1 s\n");
    EXPECT_THAT(RunOmni(Options + "--frames 1 --script " + Content.Folder + "/own.lua").Log,
                HasSubstr("1\twarning\t" + Content.Folder + "/own.lua has not run"));
}

TEST_F(ProgramTest, ErrorsOfScriptsAreLoggedAndTheGameGoesOn) {
    Files::Write(Content.Folder + "/own.lua", "print('before') error('wrong', 0)");
    const Outcome outcome = RunOmni(Options + "--frames 6 --script " + Content.Folder + "/own.lua");
    EXPECT_EQ(outcome.Status, 0);
    EXPECT_THAT(outcome.Log, HasSubstr("2\tinfo\tbefore\n2\texception\twrong\n\tstack traceback:\n"));
    EXPECT_THAT(outcome.Log, HasSubstr("6\tinfo\tafter 0.1 s\n"));
}

TEST_F(ProgramTest, EndsWithStatusOneWhenThereIsNoGame) {
    const Outcome outcome = RunOmni("--content " + Content.Folder + " --data " + Content.Folder + "/data");
    EXPECT_EQ(outcome.Status, 1);
    EXPECT_THAT(outcome.Log, HasSubstr("There is no packed content in " + Content.Folder));
}

TEST_F(ProgramTest, PlaysInputFromAFileTheSameWayEveryTime) {
    Content.Write("resources/Scenes_Launcher.lua", R"(return {
        Object "Scripts" {GameScripts {Packs = {"Android/lua_64.vantor3d", "Android/lua_bridge_64.vantor3d"}, Start = {"Main"}}},
        Object "Events" {EventSystem},
        Object "Canvas" {RectTransform, Canvas, CanvasCaster,
            Object "Button" {RectTransform {AnchorMin = {0, 0}, AnchorMax = {0, 0}, AnchoredPosition = {50, 50}}, Image}}})");
    ASSERT_TRUE(Content.Pack()) << Content.Messages;
    Files::Write(Content.Folder + "/own.lua", R"(
        UpdateBeat:Add(function()
            for i = 0, Input.Touches.Count - 1 do
                local touch = Input.Touches[i]
                print(touch.FingerId, touch.Phase, tostring(touch.Position), EventSystem.Current:IsPointerOverElement(touch.FingerId))
            end
            if Input.WasKeyPressed(KeyCode.Escape) then print("back", Input.Axis("Horizontal"), Input.Acceleration.z) end
        end))");
    Files::Write(Content.Folder + "/input", R"(
{"frame": 9, "key": "Escape"}
{"frame": 9, "axes": {"Horizontal": -0.5}}
{"frame": 9, "acceleration": [0, 0, -1]}
{"frame": 5, "touch": 4, "down": [50, 60]}
{"frame": 7, "touch": 4, "up": [500, 60]}
{"frame": 8, "mouse": "left", "down": [2.5, 0], "up": true}
)");
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(RunOmni(Options + "--frames 12 --script " + Content.Folder + "/own.lua --input " + Content.Folder + "/input").Log,
                  "1\tinfo\tstart\n"
                  "5\tinfo\t0\t0\t(50.0, 60.0)\ttrue\n"
                  "6\tinfo\t0\t2\t(50.0, 60.0)\ttrue\n"
                  "6\tinfo\tafter 0.1 s\n"
                  "7\tinfo\t0\t3\t(500.0, 60.0)\tfalse\n"
                  "8\tinfo\t0\t0\t(2.5, 0.0)\ttrue\n"
                  "9\tinfo\t0\t3\t(2.5, 0.0)\ttrue\n"
                  "9\tinfo\tback\t-0.5\t-1\n");
}

TEST_F(ProgramTest, WithASeedTablesHaveTheSameOrderInEveryRun) {
    Files::Write(Content.Folder + "/own.lua", R"(
        local t, s = {}, ''
        for i = 1, 50 do t['key' .. i] = true end
        for key in pairs(t) do s = s .. ' ' .. key end
        print(s .. ' '))");
    const std::string options = Options + "--frames 3 --script " + Content.Folder + "/own.lua";
    const std::string first = RunOmni(options + " --seed 1").Log;
    EXPECT_THAT(first, HasSubstr(" key1 "));
    EXPECT_EQ(RunOmni(options + " --seed 1").Log, first);
}
