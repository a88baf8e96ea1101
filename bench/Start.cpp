#include "bench/Measure.h"

#include "engine/device/Folders.h"

#include <cstdlib>
#include <stdexcept>

namespace {

void Run(const std::string& command) {
    if (std::system((command + " > /dev/null 2>&1").c_str()) != 0)
        throw std::runtime_error("failed: " + command);
}

// The whole program, from its start to its end.
void StartGame(benchmark::State& state) {
    const std::string programs = Folders::Data(), content = Folders::Persistent() + "/content";
    Run(programs + "/omni-pack " + programs + "/../content " + content);
    for (auto _ : state)
        Run(programs + "/omni --headless --frames 1 --content " + content + " --data " + Folders::Persistent() + "/data");
}

const Whole s_Start("Start of the sample game, to the end of its first frame", 150, StartGame);

}  // namespace
