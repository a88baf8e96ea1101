#include "engine/base/Files.h"
#include "tests/Folders.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <map>
#include <regex>

// Only its description can make a component. Where that was forgotten, the linker leaves the class out without a word, and the
// engine's start, which asks for those that other code uses, knows nothing of it either.
TEST(ClassSources, EveryDeclaredDescriptionIsWritten) {
    const std::regex declared(R"(static const Class<(\w+)> s_Class;)"), written(R"((\w+)::s_Class\()");
    std::map<std::string, int> missing;
    for (const char* root : {"/engine", "/client"})
        for (const auto& entry : std::filesystem::recursive_directory_iterator(SourceFolder + root)) {
            if (entry.is_directory())
                continue;
            const std::string text = Files::ReadText(entry.path());
            for (std::sregex_iterator found(text.begin(), text.end(), declared), end; found != end; ++found)
                ++missing[found->str(1)];
            for (std::sregex_iterator found(text.begin(), text.end(), written), end; found != end; ++found)
                --missing[found->str(1)];
        }
    EXPECT_GT(missing.size(), 100u);
    for (const auto& [name, count] : missing)
        EXPECT_EQ(count, 0) << name;
}
