/*
 * Feeds command lines to the options parser and checks the values it returns, the errors it throws
 * and the usage text. The tests go through a small helper that puts the program's name in front,
 * except for the one call that has to end the process.
 */
#include "engine/app/Options.h"

#include "engine/base/Files.h"
#include "engine/device/Folders.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Pair;

namespace {

Options Parse(std::vector<std::string> arguments) {
    arguments.insert(arguments.begin(), "omni");
    return Options::Parse(arguments);
}

}  // namespace

TEST(Options, TakeWhatTheCommandLineSays) {
    const std::string folder = Folders::Persistent(), file = folder + "/file";
    // One file serves as both device and script. As a device it is read, so it has to hold JSON;
    // as a script it is kept as a path.
    Files::Write(file, R"({"Model": "Brick"})");
    Files::Write(folder + "/input", R"({"frame": 1, "key": "Escape"})");
    // The data folder doesn't exist yet and is accepted, while a content folder that doesn't exist
    // is refused in the next test. A picture is split at its first "=", so "17=b=c.png" is frame
    // 17 and the file "b=c.png". The custom argument and all that follows "--" are let through.
    const Options options = Parse(
        {"--content",
         folder,
         "--data",
         folder + "/new",
         "--install",
         "/usr",
         "--directory",
         folder,
         "--headless",
         "--frame-time",
         "0.02",
         "--date",
         "2024-02-29T15:07:42",
         "--seed",
         "0",
         "--frames",
         "600",
         "--input",
         folder + "/input",
         "--device",
         file,
         "--script",
         file,
         "--picture",
         "3=a.png",
         "--picture",
         "17=b=c.png",
         "--classes",
         "classes",
         "-CustomArgs:level=3+mode=fast",
         "--",
         "--anything",
         "else"});
    EXPECT_EQ(options.Content, folder);
    EXPECT_EQ(options.Data, folder + "/new");
    EXPECT_EQ(options.Install, "/usr");
    EXPECT_EQ(options.Directory, folder);
    EXPECT_TRUE(options.Headless);
    EXPECT_EQ(options.FrameTime, 0.02);
    EXPECT_EQ(options.Date, "2024-02-29T15:07:42");
    // Seed 0 is a seed like others. Without the option there is none, as the last check of this
    // test shows.
    EXPECT_EQ(options.Seed, 0u);
    EXPECT_EQ(options.Frames, 600);
    EXPECT_TRUE(options.Input);
    EXPECT_EQ(options.Device->Model, "Brick");
    EXPECT_EQ(options.Script, file);
    EXPECT_THAT(options.Pictures, ElementsAre(Pair(3, "a.png"), Pair(17, "b=c.png")));
    EXPECT_EQ(options.Classes, "classes");
    EXPECT_FALSE(Parse({}).Seed);
}

TEST(Options, RefuseWhatMakesNoSense) {
    // Numbers have to be whole where frames are counted, so "1e3" is refused, and so is
    // 99999999999, which is more than the 2147483647 of a 32-bit int. /etc/passwd exists, but is
    // neither a folder nor JSON. February 30 has the right form and still is no date.
    const std::vector<std::string> cases[] = {
        {"--frams", "10"},
        {"--frames"},
        {"--frames", "0"},
        {"--frames", "ten"},
        {"--frames", "1e3"},
        {"--frames", "99999999999"},
        {"--seed", "-1"},
        {"--frame-time", "0"},
        {"--frame-time", "nan"},
        {"--frame-time", "inf"},
        {"--picture", "a.png"},
        {"--picture", "3="},
        {"--picture", "x=a.png"},
        {"--content", "/none"},
        {"--data", "/etc/passwd"},
        {"--script", "/none"},
        {"--script", "/etc"},
        {"--device", "/etc/passwd"},
        {"--input", "/etc/passwd"},
        {"--date", "yesterday"},
        {"--date", "2024-02-30T00:00:00"},
        {"--date", "2024-13-01T00:00:00"},
        {"--date", "2024-02-03T00:00:00Z"},
        {"-headless"},
        {"word"},
        {""},
    };
    for (const auto& arguments : cases) {
        try {
            Parse(arguments);
            // This is reached only if Parse didn't throw. Other exceptions than OptionError aren't
            // caught and fail the test.
            ADD_FAILURE() << testing::PrintToString(arguments);
        } catch (const OptionError& error) {
            EXPECT_THAT(error.what(), HasSubstr(arguments[0]));
        }
    }
    // The call runs in a child process, as it ends the process that makes it. The text is matched
    // against the child's stderr.
    EXPECT_EXIT(Options::ParseOrExit({"omni", "--frames", "x"}), testing::ExitedWithCode(2), "omni: --frames x: not a whole number");
}

TEST(Options, TheUsageTextNamesEveryOption) {
    // The line break, the indent and the space behind the name make sure that the option has an
    // entry of its own: a mention in another entry's text isn't enough.
    for (const char* name : {"--content", "--data", "--install", "--directory", "--headless", "--frame-time", "--date", "--seed",
                             "--frames", "--input", "--device", "--script", "--picture", "--classes", "--help"})
        EXPECT_THAT(std::string(Options::Usage()), HasSubstr(std::string("\n  ") + name + " "));
}
