/*
 * Feeds small pieces of code to the compiler and checks what it says about coroutines that could
 * use memory after it is gone. Accepted pieces must give no output at all, and refused ones must
 * give the advice that fits their mistake.
 */
#include "tests/Folders.h"

#include <gmock/gmock.h>

#include <cstdio>
#include <string>

namespace {

// What the compiler says to a piece of code in a class with a routine. Empty: it compiles.
std::string Compile(const std::string& code) {
    // The shell gets the code in single quotes, so a piece must not contain one. The line break
    // after the include is needed because a directive ends with its line. Errors are redirected
    // since popen reads only standard output.
    const std::string command = "echo '#include \"engine/object/Behaviour.h\"\n" + code +
                                "' | clang++-19 -std=c++20 -fsyntax-only -I'" + SourceFolder + "' -x c++ - 2>&1";
    std::string output;
    std::FILE* pipe = ::popen(command.c_str(), "r");
    // An int, because EOF must differ from each possible character.
    for (int letter; (letter = std::fgetc(pipe)) != EOF;)
        output += static_cast<char>(letter);
    ::pclose(pipe);
    return output;
}

}  // namespace

TEST(RejectedRoutines, WhatWouldOutliveItsMemoryDoesNotCompile) {
    const std::string wait = " { co_await NextFrame(); }";
    // Even a warning would fail this.
    EXPECT_EQ(Compile("struct A : Behaviour { Routine Run(std::string text, Ref<Object> object, void (*call)())" + wait + "};"
                      "struct B : std::enable_shared_from_this<B> { int X; Routine Run() const" + wait + "};"
                      "auto lambda = [](int x) -> Routine" + wait + ";"), "");

    const std::string maker = "Make it a member function of an Object";
    const std::string argument = "take its arguments by value";
    // A coroutine copies its parameters, but a copied reference, raw pointer or string_view still
    // refers to memory of the caller. Captures of a lambda stay in the lambda, which may be gone
    // when the routine resumes.
    const struct {
        std::string Code, Advice;
    } cases[] = {
        {"struct A { int X; Routine Run()" + wait + "};", maker},
        {"auto Make(int x) { return [x]() -> Routine" + wait + "(); }", maker},
        {"struct A : Behaviour { Routine Run(const std::string& text)" + wait + "};", argument},
        {"struct A : Behaviour { Routine Run(int x, Object* object)" + wait + "};", argument},
        {"struct A : Behaviour { Routine Run(std::string_view text)" + wait + "};", argument},
        {"Routine Run(int& x)" + wait, argument},
    };
    // Each piece is compiled on its own, so the advice found must come from that piece.
    for (const auto& each : cases)
        EXPECT_THAT(Compile(each.Code), testing::HasSubstr(each.Advice)) << each.Code;
}
