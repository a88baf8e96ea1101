/*
 * Starts the real program as a process of its own and judges it by its log and exit status. Most
 * tests play the installed sample game with a Lua script of their own, which prints lines marked
 * with "> "; Play picks these out of the log, and the complete log stays in the fixture for
 * further checks. The test without a game calls the program directly through RunOmni.
 */
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/device/Folders.h"
#include "tests/Folders.h"
#include "tests/sample/InstalledGame.h"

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
    // The shell joins stderr to stdout, so that the log holds both.
    std::FILE* pipe = ::popen((Quoted(BuildFolder + "/omni") + " --headless " + options + " 2>&1").c_str(), "r");
    char part[4096];
    // The output is read to its end before pclose. Otherwise the program could block on a full
    // pipe, or be cut off while it still writes.
    while (const std::size_t length = std::fread(part, 1, sizeof part, pipe))
        outcome.Log.append(part, length);
    outcome.Status = WEXITSTATUS(::pclose(pipe));
    return outcome;
}

// The sample game, whose scripts begin in frame 64, with a script of the test's own.
class ProgramTest : public testing::Test {
protected:
    // Plays with this script, and returns the lines that it prints behind "> ", each with its frame.
    std::string Play(int frames, const std::string& script, const std::string& trace = "") {
        const std::string file = Game.Content() + "/own.lua";
        Files::Write(file, script);
        Log = Game.Play(frames, trace, ToText(++m_Runs), " --script " + file);
        std::string printed;
        // The mark is 8 characters long, tabs included. "65\tinfo\t> later" becomes "65 later",
        // and lines without the mark are skipped.
        for (const std::string& line : Split(Log, '\n'))
            if (const std::size_t mark = line.find("\tinfo\t> "); mark != line.npos)
                printed += line.substr(0, mark) + " " + line.substr(mark + 8) + "\n";
        return printed;
    }

    InstalledGame Game;
    std::string Log;

private:
    int m_Runs = 0;
};

}  // namespace

TEST_F(ProgramTest, RunsTheStartScriptsAndThenTheOneThatWasAskedFor) {
    const std::string script =
        "print('> own script', UpdateBeat ~= nil) StartCoroutine(function() WaitForSeconds(0.1) print('> later') end)";
    EXPECT_EQ(Play(75, script), "65 own script\ttrue\n66 later\n");
    EXPECT_THAT(Log, HasSubstr("64\tinfo\tGood morning! Day 1 begins.\n"));
    // The run ends after 50 frames, before the start scripts begin, so the script never gets its
    // turn and the log has to say so.
    EXPECT_EQ(Play(50, script), "");
    EXPECT_THAT(Log, HasSubstr("50\twarning\t" + Game.Content() + "/own.lua has not run"));
}

TEST_F(ProgramTest, ErrorsOfScriptsAreLoggedAndTheGameGoesOn) {
    // Level 0 keeps Lua from putting the script's name and line in front of the message, so the
    // log holds just "wrong".
    EXPECT_EQ(Play(90, "print('> before') error('wrong', 0)"), "65 before\n");
    EXPECT_THAT(Log, HasSubstr("65\texception\twrong\n\tstack traceback:\n"));
    EXPECT_THAT(Log, HasSubstr("67\tinfo\tmIsNeedPrivacy False\n"));
}

TEST(Program, EndsWithStatusOneWhenThereIsNoGame) {
    const std::string folder = Folders::Persistent();
    const Outcome outcome = RunOmni("--content " + folder + " --data " + folder + "/data");
    EXPECT_EQ(outcome.Status, 1);
    EXPECT_THAT(outcome.Log, HasSubstr("There is no packed content in " + folder));
}

TEST_F(ProgramTest, PlaysInputFromAFileTheSameWayEveryTime) {
    const std::string script = R"(
        UpdateBeat:Add(function()
            for i = 0, Input.Touches.Count - 1 do
                local touch = Input.Touches[i]
                print('> ' .. touch.FingerId, touch.Phase, tostring(touch.Position), EventSystem.Current:IsPointerOverElement(touch.FingerId))
                LoginManager.Instance:CloseLogin()  -- this screen covers everything: once it is closed, no touch is over an element
            end
            if Keyboard.WasPressed(KeyCode.Escape) then print('> back', Input.Axis("Horizontal"), Input.Acceleration.z) end
        end))";
    // The lines needn't be in the order of their frames. Finger 4 reaches the script as finger 0,
    // and so does the mouse. A touch prints phase 0 when it goes down, 2 while it rests and 3 when
    // it goes up. The mouse goes down and up in one line, yet the script sees the release a frame
    // later, in 109.
    const std::string trace = R"(
{"frame": 109, "key": "Escape"}
{"frame": 109, "axes": {"Horizontal": -0.5}}
{"frame": 109, "acceleration": [0, 0, -1]}
{"frame": 105, "touch": 4, "down": [667, 190]}
{"frame": 107, "touch": 4, "up": [900, 60]}
{"frame": 108, "mouse": "left", "down": [2.5, 0], "up": true}
)";
    // Each round is a new process, and both have to print exactly the same.
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(Play(112, script, trace),
                  "105 0\t0\t(667.0, 190.0)\ttrue\n"
                  "106 0\t2\t(667.0, 190.0)\tfalse\n"
                  "107 0\t3\t(900.0, 60.0)\tfalse\n"
                  "108 0\t0\t(2.5, 0.0)\tfalse\n"
                  "109 0\t3\t(2.5, 0.0)\tfalse\n"
                  "109 back\t-0.5\t-1\n");
}

TEST_F(ProgramTest, WithASeedTablesHaveTheSameOrderInEveryRun) {
    const std::string script = R"(
        local t, s = {}, ''
        for i = 1, 50 do t['key' .. i] = true end
        for key in pairs(t) do s = s .. ' ' .. key end
        print('> ' .. s .. ' '))";
    const std::string first = Play(72, script);
    EXPECT_THAT(first, HasSubstr(" key1 "));
    EXPECT_EQ(Play(72, script), first);
}
