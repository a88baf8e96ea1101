#pragma once

#include <chrono>
#include <functional>
#include <string_view>
#include <vector>

// For developers: logs how long a piece of code takes. The first use gives the thread the highest priority for good, where the
// system allows that.
class CodeTimer {
public:
    using ActionDelegate = std::function<void()>;
    class IAction {
    public:
        virtual ~IAction() = default;
        virtual void Action() = 0;
    };
    struct Watch {
        int Handle;
        std::chrono::steady_clock::time_point Start;
    };

    // Runs the action so many times, and logs how long that takes. Does nothing without a name or an action.
    static void Time(std::string_view name, int iterations, const ActionDelegate& action);
    static void Time(std::string_view name, int iterations, IAction* action);

    // StartTime and StopTime log nothing: they keep the list of running watches, for a debugger.
    static int StartTime(std::string_view name);
    static void StopTime(int handle, std::string_view name);
    static const std::vector<Watch>& RunningWatches() { return Watches(); }

private:
    static std::vector<Watch>& Watches();
};
