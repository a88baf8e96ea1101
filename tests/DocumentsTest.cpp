#include "engine/base/Files.h"
#include "tests/Folders.h"

#include <gtest/gtest.h>

// C++ examples in docs/ that begin with the name of a source file have to occur in that file, word for word.
TEST(Documents, ShowCodeAsItIs) {
    constexpr std::string_view Start = "```cpp\n// ", End = "```";
    int examples = 0;
    for (const std::string& document : Files::List(SourceFolder + "/docs")) {
        const std::string text = Files::ReadText(document);
        for (std::size_t at = text.find(Start); at != text.npos; at = text.find(Start, at)) {
            at += Start.size();
            const std::size_t code = text.find('\n', at) + 1, end = text.find(End, code);
            const std::string file = text.substr(at, code - 1 - at), example = text.substr(code, end - code);
            EXPECT_NE(Files::ReadText(SourceFolder + "/" + file).find(example), std::string::npos)
                << document << " shows what isn't in " << file << " any more:\n"
                << example;
            ++examples;
            at = end;
        }
    }
    EXPECT_GT(examples, 0);
}
