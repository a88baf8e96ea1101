#include "tests/Folders.h"

#include <gmock/gmock.h>

#include <cstdio>
#include <string>
#include <utility>
#include <vector>

namespace {

// Compiles pieces of code that may use routines, and returns what the compiler says: nothing if all compile. In its messages, each
// piece has a file name of its own. One run does for all pieces, since reading the headers takes a second.
std::string Compile(const std::vector<std::string>& pieces) {
    std::string code = "#include \"engine/object/Behaviour.h\"\n";
    for (std::size_t i = 0; i < pieces.size(); ++i)
        code += "#line 1 \"piece" + std::to_string(i) + "\"\nnamespace N" + std::to_string(i) + " { " + pieces[i] + " }\n";
    const std::string command =
        "echo '" + code + "' | clang++-19 -std=c++20 -fsyntax-only -ferror-limit=0 -I " + Quoted(SourceFolder) + " -x c++ - 2>&1";
    std::string output;
    std::FILE* pipe = ::popen(command.c_str(), "r");
    for (int letter; (letter = std::fgetc(pipe)) != EOF;)
        output += static_cast<char>(letter);
    ::pclose(pipe);
    return output;
}

}  // namespace

TEST(RejectedRoutines, WhatWouldOutliveItsMemoryDoesNotCompile) {
    const std::string wait = " { co_await NextFrame(); }";
    EXPECT_EQ(Compile({"struct A : Behaviour { Routine Run(std::string text, Ref<Object> object, void (*call)())" + wait + "};",
                       "struct B : std::enable_shared_from_this<B> { int X; Routine Run() const" + wait + "};",
                       "auto lambda = [](int x) -> Routine" + wait + ";"}),
              "");

    const std::string maker = "Make it a member function of an Object";
    const std::string argument = "take its arguments by value";
    const std::vector<std::pair<std::string, std::string>> cases = {
        {"struct A { int X; Routine Run()" + wait + "};", maker},
        {"auto Make(int x) { return [x]() -> Routine" + wait + "(); }", maker},
        {"struct A : Behaviour { Routine Run(const std::string& text)" + wait + "};", argument},
        {"struct A : Behaviour { Routine Run(int x, Object* object)" + wait + "};", argument},
        {"struct A : Behaviour { Routine Run(std::string_view text)" + wait + "};", argument},
        {"Routine Run(int& x)" + wait, argument},
    };
    std::vector<std::string> pieces;
    for (const auto& [code, advice] : cases)
        pieces.push_back(code);
    const std::string output = Compile(pieces);
    for (std::size_t i = 0; i < cases.size(); ++i) {
        // The compiler's notes about an error stand between it and the next error.
        std::string advice;
        for (std::size_t at = output.find("error:"), next; at != std::string::npos; at = next) {
            next = output.find("error:", at + 1);
            const std::string error = output.substr(at, next - at);
            if (error.find("piece" + std::to_string(i) + ":") != std::string::npos)
                advice += error;
        }
        EXPECT_THAT(advice, testing::HasSubstr(cases[i].second)) << cases[i].first;
    }
}
