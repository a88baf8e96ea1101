#include "engine/base/Files.h"
#include "engine/base/Pattern.h"
#include "tests/Folders.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <set>
#include <string>

// Only its description can make a component. Where that was forgotten, the linker leaves the class out without a word, and the
// engine's start, which asks for those that other code uses, knows nothing of it either.
TEST(ClassSources, EveryDeclaredDescriptionIsWritten) {
    const Pattern declaration(R"(\n +static const (?:::)?Class<(\w+)> s_Class;)"), description(R"((\w+)(?:<[^ ]*>)?::s_Class\()");
    std::set<std::string> declared, described;
    for (const char* root : {"/engine", "/client"})
        for (const auto& entry : std::filesystem::recursive_directory_iterator(SourceFolder + root)) {
            if (entry.is_directory())
                continue;
            const std::string text = Files::ReadText(entry.path());
            for (const Pattern::Match& match : declaration.FindAll(text))
                declared.emplace(match[1].Text);
            for (const Pattern::Match& match : description.FindAll(text))
                described.emplace(match[1].Text);
        }
    EXPECT_GT(declared.size(), 100u);
    for (const std::string& name : declared)
        EXPECT_TRUE(described.contains(name)) << name;
}
