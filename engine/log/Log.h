#pragma once

#include <functional>
#include <string>
#include <string_view>

// The one log of the program. Lines go to standard output as "frame<TAB>level<TAB>text"; texts are written as
// they are, never used as patterns. May be called from any thread.
namespace Log {

enum class Level { Info, Warning, Error, Exception };

struct Entry {
    int Frame;
    Level Kind;
    std::string Text;
};

// How it is written, line end included.
std::string LineOf(const Entry& entry);

void Info(std::string_view text);
void Warning(std::string_view text);
void Error(std::string_view text);
// For errors that ended a callback: what it said, and a stack if there is one.
void Exception(std::string_view text, std::string_view stack = {});

// Frame number written in front of each line; the main loop sets it.
void SetFrame(int frame);

// Sees every entry before it is written, on the thread that logs. Returns a number for RemoveListener.
using Listener = std::function<void(const Entry&)>;
int AddListener(Listener listener);
void RemoveListener(int number);

}  // namespace Log
