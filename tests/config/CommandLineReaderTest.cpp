#include "client/config/CommandLineReader.h"

#include "engine/base/Errors.h"
#include "engine/device/Folders.h"
#include "tests/Logged.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

using Values = std::map<std::string, std::string>;

TEST(CommandLineReader, ReadsTheGamesOwnValues) {
    const std::string malformed = "warning: CommandLineReader - GetCustomArguments() - The custom argument [";
    const struct {
        const char* Argument;
        Values Expected;
        std::vector<std::string> Lines;
    } cases[] = {
        {"-CustomArgs:level=3+mode=fast", {{"level", "3"}, {"mode", "fast"}}, {}},
        {"\"\"-CustomArgs:level=3+mode=fast\"", {{"level", "3"}, {"mode", "fast"}}, {}},
        {"my-CustomArgs:level=-CustomArgs:3", {{"mylevel", "3"}}, {}},
        {"-CustomArgs: a = b +=empty+none=", {{" a ", " b "}, {"", "empty"}, {"none", ""}}, {}},
        {"-CustomArgs:", {}, {malformed + "] seem to be malformed."}},
        {"-CustomArgs:a=1++a=b=c+b=2",
         {{"a", "1"}, {"b", "2"}},
         {malformed + "] seem to be malformed.", malformed + "a=b=c] seem to be malformed."}},
    };
    for (const auto& [argument, expected, lines] : cases) {
        Folders::SetArguments({"/game/omni", "--headless", argument});
        const Logged log;
        EXPECT_EQ(CommandLineReader::GetCustomArguments(), expected) << argument;
        EXPECT_EQ(log.Lines, lines) << argument;
    }
    Folders::SetArguments({"-CustomArgs:a=1+A=2+a=1"});
    EXPECT_THROW(CommandLineReader::GetCustomArguments(), KeyError);
    EXPECT_THROW(CommandLineReader::GetCustomArgument("A", ""), KeyError);
}

TEST(CommandLineReader, SaysWhatIsMissing) {
    Folders::SetArguments({"omni", "-CustomArgs:level=3"});
    Logged log;
    EXPECT_EQ(CommandLineReader::GetCommandLine(), "omni -CustomArgs:level=3");
    EXPECT_EQ(CommandLineReader::GetCustomArgument("level", "1"), "3");
    EXPECT_THAT(log.Take(), IsEmpty());
    EXPECT_EQ(CommandLineReader::GetCustomArgument("Level", "1"), "1");
    const std::string missing = "warning: CommandLineReader - GetCustomArgument() - Can't retrieve any custom argument named ";
    EXPECT_THAT(log.Take(), ElementsAre(missing + "[Level] in the command line [omni -CustomArgs:level=3], use defaultVal:[1]"));

    const std::string nothing =
        "error: CommandLineReader - GetCustomArguments() - Can't retrieve any custom arguments in the command line [";
    for (const std::vector<std::string>& arguments :
         {std::vector<std::string>{"omni", "-customargs:a=1"}, std::vector<std::string>{"omni", "-CustomArgs:a=1", "-CustomArgs:b=1"}}) {
        Folders::SetArguments(arguments);
        EXPECT_EQ(CommandLineReader::GetCustomArguments(), Values());
        EXPECT_THAT(log.Take(), ElementsAre(HasSubstr(nothing + CommandLineReader::GetCommandLine() + "]. Exception: ")));
    }

    Folders::SetArguments({});
    EXPECT_EQ(CommandLineReader::GetCustomArgument("level", "1"), "1");
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr(nothing + "]. Exception: "),
                                        "error: CommandLineReader - GetCommandLine() - Can't find any command line arguments!",
                                        missing + "[level] , use defaultVal:[1]"));
}
