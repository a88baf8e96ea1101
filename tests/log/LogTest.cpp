/*
 * Checks the log's output format, its wholeness when threads write at once and the process dies,
 * and its listeners. An entry is a line of frame, level and text, separated by tabs; further lines
 * of the same entry begin with a tab.
 */
#include "engine/log/Log.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <set>
#include <sstream>
#include <thread>

using testing::ElementsAre;

namespace {

std::vector<std::string> LinesOf(const std::string& text) {
    std::vector<std::string> lines;
    std::istringstream stream(text);
    for (std::string line; std::getline(stream, line);)
        lines.push_back(line);
    return lines;
}

}  // namespace

TEST(Log, WritesFrameLevelAndTextAsTheyAre) {
    testing::internal::CaptureStdout();
    // Until SetFrame is called, entries carry frame 0.
    Log::Info("before the first frame");
    Log::SetFrame(17);
    // Text must come out byte for byte: percent signs and braces aren't placeholders here.
    Log::Warning("100% {0} %s \xE4\xB8\xAD");
    Log::Error("");
    // Each line feed is followed by a tab, even the last one, so this text ends with a line that
    // holds just a tab.
    Log::Info("one\n\n\ttwo\n");
    Log::Exception("went wrong", "at a\nat b");
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "0\tinfo\tbefore the first frame\n"
              "17\twarning\t100% {0} %s \xE4\xB8\xAD\n"
              "17\terror\t\n"
              "17\tinfo\tone\n\t\n\t\ttwo\n\t\n"
              "17\texception\twent wrong\n\tat a\n\tat b\n");
}

TEST(Log, KeepsEveryLineWholeWhenManyThreadsLogAndTheProgramIsKilled) {
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    const pid_t program = fork();
    if (program == 0) {
        dup2(ends[1], STDOUT_FILENO);
        Log::SetFrame(0);
        std::vector<std::thread> threads;
        for (int thread = 0; thread < 4; ++thread) {
            threads.emplace_back([thread] {
                for (int i = 0; i < 500; ++i)
                    Log::Info(std::to_string(thread) + " " + std::to_string(i) + std::string(i, '.'));
            });
        }
        for (std::thread& thread : threads)
            thread.join();
        // SIGKILL allows no flushing or exit handlers, so entries still in a buffer of the process
        // would be missing from the pipe.
        raise(SIGKILL);
    }
    // The read loop ends only when no writing end is open any more; with this one left open, it
    // would wait forever.
    close(ends[1]);
    std::string output;
    char buffer[65536];
    // Reading has to come before waitpid. The dots alone are 4 * 124750 = 499000 bytes, more than
    // a pipe usually holds, so the child would block in writing while its parent waited for it.
    for (ssize_t count; (count = read(ends[0], buffer, sizeof buffer)) > 0;)
        output.append(buffer, count);
    close(ends[0]);
    waitpid(program, nullptr, 0);

    std::set<std::string> expected;
    for (int thread = 0; thread < 4; ++thread) {
        for (int i = 0; i < 500; ++i)
            expected.insert("0\tinfo\t" + std::to_string(thread) + " " + std::to_string(i) + std::string(i, '.'));
    }
    const auto lines = LinesOf(output);
    // The set below would hide a line that was written twice, so the count is compared as well.
    EXPECT_EQ(lines.size(), expected.size());
    EXPECT_EQ(std::set<std::string>(lines.begin(), lines.end()), expected);
}

TEST(Log, ListenersSeeEntriesAndMayLogAndLeave) {
    std::vector<std::string> seen;
    int number = 0;
    // The listener needs its own number to remove itself, but gets it only when AddListener
    // returns; hence the capture by reference.
    number = Log::AddListener([&](const Log::Entry& entry) {
        seen.push_back(entry.Text);
        if (entry.Kind == Log::Level::Error) {
            // From here on the listener hears nothing, not even the entry that it logs itself in
            // the next line.
            Log::RemoveListener(number);
            Log::Info("after");
        }
    });
    Log::Info("first");
    Log::Error("second");
    Log::Info("third");
    EXPECT_THAT(seen, ElementsAre("first", "second"));
}
