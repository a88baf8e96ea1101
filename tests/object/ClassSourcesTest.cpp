#include "engine/base/Files.h"
#include "engine/base/Pattern.h"
#include "tests/Folders.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <set>
#include <string>

// Scripts and content can only make components whose class has its description, s_Class. If a declared one is never defined, the linker
// doesn't complain, and the check at the engine's start finds only classes that other code uses.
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
