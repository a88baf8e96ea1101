#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "tests/Folders.h"
#include "tests/pack/PackedContent.h"
#include "tests/tools/ServerProcess.h"

#include <gmock/gmock.h>

#include <cstdlib>

// The sample game as ./play runs it: everything it is made of has a part in what it logs.
TEST(SampleGame, SaysTheSameInEveryRun) {
    std::string folder = "/tmp/omni-sample-XXXXXX";
    ASSERT_TRUE(mkdtemp(folder.data()));
    const std::string content = folder + "/content";
    ASSERT_TRUE(PackSampleGame(content));
    const ServerProcess server({content + "/server", "meadow/assets=" + content});
    Files::Write(content + "/extra.json", R"({"FileServerUrl": ")" + server.Address() + R"(/"})");
    // A player nearly leaves at the greeting, but stays and enters; opens the monster book, chooses the second one, gives it
    // another name, thinks of a third and drops it, and closes the book.
    Files::Write(folder + "/player", R"(
{"frame": 96, "touch": 0, "down": [473, 183], "up": true}
{"frame": 99, "key": "Escape"}
{"frame": 102, "touch": 0, "down": [861, 183], "up": true}
{"frame": 133, "touch": 0, "down": [148, 692], "up": true}
{"frame": 148, "touch": 0, "down": [250, 425], "up": true}
{"frame": 150, "touch": 0, "down": [647, 87], "up": true}
{"frame": 152, "key": "A", "with": ["Control"]}
{"frame": 153, "text": "Rosa 小红"}
{"frame": 155, "key": "Return"}
{"frame": 157, "touch": 0, "down": [647, 87], "up": true}
{"frame": 159, "text": "Rosalinde"}
{"frame": 161, "key": "Escape"}
{"frame": 163, "key": "Escape"}
)");
    const auto run = [&](const std::string& data) {
        const std::string command = Quoted(BuildFolder + "/omni") + " --headless --frames 185 --frame-time 0.05 --seed 1 --content " + content +
                                    " --data " + folder + "/" + data + " --input " + folder + "/player > " + folder + "/log";
        EXPECT_EQ(std::system(command.c_str()), 0);
        return Replace(Files::ReadText(folder + "/log"), folder + "/" + data, "");
    };
    const std::string log = run("one");
    for (const char* line : {"Good morning! Day 1 begins.", "The meadow is there, with 6 eggs.",
                             "Pip, a Sproutling, has hatched. Piu piu!", "Boulder, a Pebblet, has hatched. Clonk!",
                             "A Pebblet is called \"Rosa 小红\" now."})
        EXPECT_THAT(log, testing::HasSubstr(std::string("\tinfo\t") + line));
    EXPECT_THAT(log, testing::Not(testing::ContainsRegex("\t(error|exception)\t")));
    EXPECT_EQ(run("two"), log);
    EXPECT_THAT(run("two"), testing::AllOf(testing::HasSubstr("Day 2 begins."), testing::HasSubstr("Rosa 小红, a Pebblet, has hatched.")));
    Files::DeleteFolder(folder);
}
