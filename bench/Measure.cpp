/*
 * Turns the static objects of the benchmarks into registered bodies and lines of a table, runs
 * them and prints the result. The constructors fill Lines and Alone before main begins. Without
 * arguments, main starts the program again for each line and passes on the row which that process
 * prints. With the option for a single round, it prints the seconds that RunAlone reads in the
 * parent process. With other arguments it runs the benchmarks itself, and Table makes the rows.
 */
#include "bench/Measure.h"

#include "engine/app/MainLoop.h"
#include "tests/SecondsOfWork.h"

#include <algorithm>
#include <cctype>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <stdexcept>
#include <string_view>
#include <vector>

#include <unistd.h>

namespace {

struct Line {
    std::string Title;
    double AtMost;
    const char* Unit;
    double PerUnit;  // the measured nanoseconds are divided by this; 0 for a ratio: they are divided by those of its body `plain`
};

// The vector is made on the first call. Static constructors of other .cpp files use it, and their
// order is not fixed, so a plain global might not exist yet.
std::vector<Line>& Lines() {
    static std::vector<Line> lines;
    return lines;
}

constexpr char Plain[] = ": plain";  // no std::string, since static constructors use it before main
double s_Longest = 0;                // frame of this round, in seconds

// Rounds by the title of their line. The process started by RunAlone fills this map again through
// the same constructors and finds its round there.
std::map<std::string, double (*)()>& Alone() {
    static std::map<std::string, double (*)()> rounds;
    return rounds;
}

constexpr char AloneOption[] = "--alone";
constexpr char ResultMark[] = "seconds: ";  // stands before the result that a run with AloneOption prints

// Runs this program once more. Returns its last line of output that begins with `beginning`; empty without such a line or when it fails.
std::string RunAgain(const std::string& option, const std::string& value, const std::string& beginning) {
    // The process number is written out, because /proc/self would mean the shell that popen
    // starts. Single quotes keep the shell from reading signs like ( or | in the value, which
    // therefore can't contain a single quote itself.
    FILE* const output = popen(("/proc/" + std::to_string(getpid()) + "/exe " + option + "'" + value + "'").c_str(), "r");
    std::string found;
    for (char line[4096]; fgets(line, sizeof line, output);)
        if (std::string_view(line).starts_with(beginning))
            found = line;
    // A line that was found still counts as a failure if the process ended with another status
    // than 0. The line keeps its line break.
    return pclose(output) == 0 ? found : "";
}

double RunAlone(const std::string& title) {
    const std::string result = RunAgain(std::string(AloneOption) + " ", title, ResultMark);
    if (result.empty())
        throw std::runtime_error("failed: " + title);
    // sizeof counts the closing zero byte, so 1 is taken off: the number starts after the 9
    // characters of the mark.
    return std::atof(result.c_str() + sizeof ResultMark - 1);
}

void PrintHead() { std::printf("%-72s %12s %12s\n", "", "measured", "at most"); }

// Measures a line in a process of its own, so that nothing is left of the one before.
bool RunLine(const std::string& title) {
    std::string pattern = title;
    // Signs that could mean something in a regular expression become dots, which match any
    // character: "10,000 updates" turns into "10.000 updates". The letter is unsigned because
    // isalnum must not get a negative value.
    std::ranges::replace_if(pattern, [](unsigned char letter) { return !std::isalnum(letter) && letter != ' '; }, '.');
    // The filter lets both bodies of a ratio through, and the name may go on with a slash, as the
    // library appends settings such as the repetitions. The head that the process prints is
    // dropped, as it doesn't begin with the title.
    const std::string row = RunAgain("--benchmark_filter=", "^" + pattern + "(" + Plain + ")?(/|$)", title);
    std::printf("%s", row.empty() ? (title + ": failed\n").c_str() : row.c_str());
    std::fflush(stdout);
    return !row.empty();
}

// Keeps the fastest repetition of each body, and prints the table when all are through.
class Table final : public benchmark::BenchmarkReporter {
public:
    bool ReportContext(const Context&) override { return true; }

    void ReportRuns(const std::vector<Run>& runs) override {
        for (const Run& run : runs) {
            // With repetitions, the library also reports their mean, median and deviation as runs.
            // These are no measurements.
            if (run.run_type != Run::RT_Iteration)
                continue;
            // The huge start value loses to the first real time. For a body that is already known,
            // try_emplace leaves the time as it is.
            double& fastest = m_Fastest.try_emplace(run.run_name.function_name, 1e300).first->second;
            // The constructors choose the clock, and the library names it here. Real and manual
            // time both arrive as the adjusted real time.
            const bool isProcessorTime = run.run_name.time_type.empty() || run.run_name.time_type == "process_time";
            fastest = std::min(fastest, isProcessorTime ? run.GetAdjustedCPUTime() : run.GetAdjustedRealTime());
        }
    }

    void Finalize() override {
        PrintHead();
        for (const Line& line : Lines()) {
            const auto ours = m_Fastest.find(line.Title);
            if (ours == m_Fastest.end())
                continue;  // left out by a filter
            // 12,000 ns for a pass over 100 things give 120 ns. For a ratio, 3,000 ns against
            // 1,500 ns of the plain body give 2, so both bodies must have run.
            const double value = ours->second / (line.PerUnit ? line.PerUnit : m_Fastest[line.Title + Plain]);
            std::printf("%-72s %9.2f %s %9.2f %s%s\n", line.Title.c_str(), value, line.Unit, line.AtMost, line.Unit,
                        value > line.AtMost ? "  <-- too slow" : "");
        }
    }

private:
    std::map<std::string, double> m_Fastest;
};

benchmark::internal::Benchmark* Register(const std::string& name, Body body) {
    return benchmark::RegisterBenchmark(name.c_str(), body)->Unit(benchmark::kNanosecond)->Repetitions(9)->MinTime(0.05);
}

}  // namespace

Ratio::Ratio(std::string title, double atMost, Body ours, Body plain) {
    Register(title, ours);
    // Both names are registered before the title is moved into its line.
    Register(title + Plain, plain);
    Lines().push_back({std::move(title), atMost, "x ", 0});
}

PictureRatio::PictureRatio(std::string title, double atMost, Body ours, Body plain) {
    Register(title, ours)->MeasureProcessCPUTime();
    Register(title + Plain, plain)->MeasureProcessCPUTime();
    Lines().push_back({std::move(title), atMost, "x ", 0});
}

ClockRatio::ClockRatio(std::string title, double atMost, Body ours, Body plain) {
    Register(title, ours)->UseRealTime();
    Register(title + Plain, plain)->UseRealTime();
    Lines().push_back({std::move(title), atMost, "x ", 0});
}

Each::Each(std::string title, double nanosecondsAtMost, double count, Body body) {
    Register(title, body);
    // The count becomes PerUnit, so it must not be 0, which would mark a ratio.
    Lines().push_back({std::move(title), nanosecondsAtMost, "ns", count});
}

LongestFrame::LongestFrame(std::string title, double millisecondsAtMost, void (*round)()) {
    const auto body = [round](benchmark::State& state) {
        for (auto _ : state) {
            // A repetition is one round, so the longest frame starts from 0 each time. Of five
            // rounds, Table keeps the one whose longest frame was shortest.
            s_Longest = 0;
            round();
            state.SetIterationTime(s_Longest);
        }
    };
    benchmark::RegisterBenchmark(title.c_str(), body)->Unit(benchmark::kNanosecond)->Repetitions(5)->Iterations(1)->UseManualTime();
    Lines().push_back({std::move(title), millisecondsAtMost, "ms", 1e6});
}

void LongestFrame::Frame() { s_Longest = std::max(s_Longest, SecondsOfWork(MainLoop::RunFrame)); }

FirstTime::FirstTime(std::string title, double millisecondsAtMost, double (*round)()) {
    const auto body = [title](benchmark::State& state) {
        // The round doesn't run in this process: RunAlone starts another one for each repetition
        // and hands back its seconds.
        for (auto _ : state)
            state.SetIterationTime(RunAlone(title));
    };
    Alone()[title] = round;
    benchmark::RegisterBenchmark(title.c_str(), body)->Unit(benchmark::kNanosecond)->Repetitions(3)->Iterations(1)->UseManualTime();
    Lines().push_back({std::move(title), millisecondsAtMost, "ms", 1e6});
}

Whole::Whole(std::string title, double millisecondsAtMost, Body body) {
    Register(title, body)->UseRealTime();
    Lines().push_back({std::move(title), millisecondsAtMost, "ms", 1e6});
}

int main(int argc, char** argv) {
    if (argc == 3 && std::string_view(argv[1]) == AloneOption) {
        std::printf("%s%f\n", ResultMark, Alone().at(argv[2])());
        return 0;
    }
    if (argc == 1) {
        PrintHead();
        // The exit status is 1 if a line gave no row. A line that is too slow still has one and
        // doesn't change the status.
        return std::ranges::count_if(Lines(), [](const Line& line) { return !RunLine(line.Title); }) > 0;
    }
    std::vector<char*> arguments(argv, argv + argc);
    std::string interleaved = "--benchmark_enable_random_interleaving=true";
    // Goes in right behind the program's name, so that an option given by the user comes later and
    // can replace it.
    arguments.insert(arguments.begin() + 1, interleaved.data());
    int count = static_cast<int>(arguments.size());
    benchmark::Initialize(&count, arguments.data());
    if (benchmark::ReportUnrecognizedArguments(count, arguments.data()))
        return 2;
    Table table;
    benchmark::RunSpecifiedBenchmarks(&table);
    return 0;
}
