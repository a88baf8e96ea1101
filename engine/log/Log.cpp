/*
 * Turns a text from any thread into an entry with the current frame number, hands it to the
 * listeners and then writes it to standard output. The list of listeners is never changed in
 * place: adding or removing one replaces it with a changed copy, so Add can walk through the list
 * it fetched without holding the mutex.
 */
#include "engine/log/Log.h"

#include <atomic>
#include <cerrno>
#include <memory>
#include <mutex>
#include <poll.h>
#include <unistd.h>
#include <utility>

namespace Log {
namespace {

using Listeners = std::vector<std::pair<int, Listener>>;

struct State {
    std::atomic<int> Frame = 0;
    std::mutex Mutex;  // guards what follows, and keeps entries apart on standard output
    std::shared_ptr<const Listeners> Listeners = std::make_shared<Log::Listeners>();
    int LastNumber = 0;
};

// Never destroyed: the constructors and destructors of statics log too.
State& Get() {
    static State* state = new State;
    return *state;
}

std::string_view NameOf(Level level) {
    switch (level) {
    case Level::Info: return "info";
    case Level::Warning: return "warning";
    case Level::Error: return "error";
    case Level::Exception: return "exception";
    }
    return "?";
}

// Writes each entry at once, with a system call of its own. That takes a microsecond, and no line is lost if the program crashes.
void Write(std::string_view line) {
    // Held for the whole loop, since one line may take several writes and another thread's line
    // could get between them.
    std::lock_guard lock(Get().Mutex);
    while (!line.empty()) {
        const ssize_t written = ::write(STDOUT_FILENO, line.data(), line.size());
        if (written >= 0) {
            line.remove_prefix(written);
        } else if (errno == EAGAIN) {  // somebody made the terminal or pipe non-blocking
            // Waits without a time limit until the output accepts data again; other threads that
            // log wait for the mutex meanwhile.
            pollfd output{STDOUT_FILENO, POLLOUT, 0};
            ::poll(&output, 1, -1);
        } else if (errno != EINTR) {
            // Any other error gives up the rest of the line, while EINTR just tries again.
            return;
        }
    }
}

void Add(Level level, std::string text) {
    const Entry entry{Get().Frame, level, std::move(text)};
    std::shared_ptr<const Listeners> listeners;
    {
        std::lock_guard lock(Get().Mutex);
        listeners = Get().Listeners;
    }
    // Called without the mutex, so a listener may itself add or remove listeners without a
    // deadlock. One that is removed meanwhile can still get this entry.
    for (const auto& [number, listener] : *listeners)
        listener(entry);
    Write(LineOf(entry));
}

}  // namespace

// For frame 12 and the info "a\nb", the result is "12\tinfo\ta\n\tb\n": the tab after each inner
// line end marks a continued entry.
std::string LineOf(const Entry& entry) {
    std::string line = std::to_string(entry.Frame);
    line.reserve(line.size() + entry.Text.size() + 16);
    line += '\t';
    line += NameOf(entry.Kind);
    line += '\t';
    std::string_view rest = entry.Text;
    for (auto end = rest.find('\n'); end != rest.npos; end = rest.find('\n')) {
        line += rest.substr(0, end + 1);
        line += '\t';
        rest.remove_prefix(end + 1);
    }
    line += rest;
    line += '\n';
    return line;
}

void Info(std::string_view text) { Add(Level::Info, std::string(text)); }
void Warning(std::string_view text) { Add(Level::Warning, std::string(text)); }
void Error(std::string_view text) { Add(Level::Error, std::string(text)); }

void Exception(std::string_view text, std::string_view stack) {
    std::string whole(text);
    if (!stack.empty())
        whole.append("\n").append(stack);
    Add(Level::Exception, std::move(whole));
}

void SetFrame(int frame) { Get().Frame = frame; }

// Numbers start at 1 and aren't reused after a removal.
int AddListener(Listener listener) {
    State& state = Get();
    std::lock_guard lock(state.Mutex);
    auto listeners = std::make_shared<Listeners>(*state.Listeners);
    listeners->emplace_back(++state.LastNumber, std::move(listener));
    state.Listeners = std::move(listeners);
    return state.LastNumber;
}

void RemoveListener(int number) {
    State& state = Get();
    std::lock_guard lock(state.Mutex);
    auto listeners = std::make_shared<Listeners>(*state.Listeners);
    // An unknown number removes nothing.
    std::erase_if(*listeners, [number](const auto& entry) { return entry.first == number; });
    state.Listeners = std::move(listeners);
}

}  // namespace Log
