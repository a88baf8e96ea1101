/*
 * Writes faulty trace lines to a file, one at a time, and checks that reading it fails with a
 * message that names the file, the line and the problem. The faults range from broken JSON to
 * wrong values and fields that don't fit together.
 */
#include "engine/input/InputTrace.h"

#include "engine/base/Files.h"
#include "engine/device/Folders.h"

#include <gmock/gmock.h>

TEST(InputTrace, SaysWhatIsWrongWithALine) {
    const std::string file = Folders::Persistent() + "/trace";
    // Each pair holds a line and a part of the message it must cause. The first case asks for no
    // more than the place, as the parser's own words may differ.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"frame": 1, "key": "Escape"} x)", "2: "},
        {"[]", "not a JSON object"},
        {R"({"key": "Escape"})", R"("frame" must be the number of a frame, from 1 on)"},
        {R"({"frame": 0, "key": "Escape"})", R"("frame" must be the number of a frame, from 1 on)"},
        {R"({"frame": 1e300, "key": "Escape"})", R"("frame" must be a whole number)"},
        {R"({"frame": 1, "key": "Esc"})", R"("key" is unknown: Esc)"},
        {R"({"frame": 1, "key": "A", "with": ["Ctrl"]})", R"("with" takes Shift, Control, Alt and Command)"},
        {R"({"frame": 1, "touch": 0, "down": [1]})", R"("down" must be 2 numbers)"},
        {R"({"frame": 1, "touch": 0, "down": [1, "2"]})", R"("down" must be a number)"},
        {R"({"frame": 1, "touch": 0, "down": [1, 1e300]})", R"("down" is too large)"},
        {R"({"frame": 1, "touch": 0, "press": [1, 2]})", R"("press" doesn't belong here)"},
        {R"({"frame": 1, "down": [1, 2]})", R"("down" doesn't belong here)"},
        {R"({"frame": 1, "mouse": "first", "down": [1, 2]})", R"("mouse" must be left, right or middle)"},
    };
    for (const auto& [line, problem] : cases) {
        Files::Write(file, std::string("\n") + line);
        try {
            InputTrace::Read(file);
            // Reached only when Read accepts the faulty line.
            ADD_FAILURE() << line;
        } catch (const std::runtime_error& error) {
            EXPECT_THAT(error.what(), testing::AllOf(testing::StartsWith(file + ":2: "), testing::HasSubstr(problem)));
        }
    }
}
