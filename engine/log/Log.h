#pragma once

#include <functional>
#include <string>
#include <string_view>

// The one log of the program. Entries go to standard output as "frame<TAB>level<TAB>text"; further lines of a text begin
// with a tab. Texts are never used as format strings. May be called from any thread.
namespace Log {

enum class Level { Info, Warning, Error, Exception };

struct Entry {
    int Frame;
    Level Kind;
    std::string Text;
};

// Returns the entry as it is written, line end included.
std::string LineOf(const Entry& entry);

void Info(std::string_view text);
void Warning(std::string_view text);
void Error(std::string_view text);
// For caught exceptions and other errors that ended some work: the error's text, and its stack if there is one.
void Exception(std::string_view text, std::string_view stack = {});

// Sets the frame number with which entries begin. The main loop calls this.
void SetFrame(int frame);

// Listeners get every entry before it is written, on the thread that logs. AddListener returns a number for RemoveListener.
using Listener = std::function<void(const Entry&)>;
int AddListener(Listener listener);
void RemoveListener(int number);

}  // namespace Log
