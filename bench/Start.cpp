#include "bench/Measure.h"

#include "engine/device/Folders.h"
#include "tests/Folders.h"

#include <csignal>
#include <cstdlib>
#include <stdexcept>
#include <string>

#include <fcntl.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

void Run(const std::string& command) {
    if (std::system((command + " > /dev/null 2>&1").c_str()) != 0)
        throw std::runtime_error("failed: " + command);
}

// Measures the whole program: it starts, runs one frame and ends.
void StartGame(benchmark::State& state, const std::string& options) {
    const std::string content = Quoted(Folders::Persistent() + "/content"), data = Quoted(Folders::Persistent() + "/data");
    Run(Quoted(BuildFolder + "/omni-pack") + " " + Quoted(SourceFolder + "/content") + " " + content);
    for (auto _ : state)
        Run(Quoted(BuildFolder + "/omni") + " --frames 1 --content " + content + " --data " + data + options);
}

// A virtual display, for the windows of the programs that are measured.
class VirtualScreen {
public:
    VirtualScreen() {
        int number[2];
        if (pipe(number) != 0)
            throw std::runtime_error("no pipe");
        m_Server = fork();
        if (m_Server == 0) {
            dup2(number[1], STDOUT_FILENO);
            dup2(open("/dev/null", O_WRONLY), STDERR_FILENO);  // Xvfb complains about display numbers that are taken
            prctl(PR_SET_PDEATHSIG, SIGTERM);
            execlp("Xvfb", "Xvfb", "-displayfd", "1", "-screen", "0", "1400x800x24", nullptr);
            _exit(1);
        }
        close(number[1]);
        std::string display = ":";
        for (char digit; read(number[0], &digit, 1) == 1 && digit != '\n';)
            display += digit;
        close(number[0]);
        setenv("DISPLAY", display.c_str(), 1);
    }
    ~VirtualScreen() {
        kill(m_Server, SIGTERM);
        waitpid(m_Server, nullptr, 0);
    }

private:
    pid_t m_Server;
};

const Whole s_Start("Start of the sample game, to the end of its first frame", 150, [](benchmark::State& state) {
    StartGame(state, " --headless");
});

// Most of this time is needed to connect to the window system and to start the graphics driver.
const Whole s_Window("The same in a window, with its first picture", 400, [](benchmark::State& state) {
    const VirtualScreen screen;
    StartGame(state, "");
});

}  // namespace
