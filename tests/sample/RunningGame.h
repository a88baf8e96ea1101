#pragma once

#include "engine/object/SceneObject.h"
#include "tests/frame/Witness.h"
#include "tests/tools/ServerProcess.h"

#include <gtest/gtest.h>

#include <cstddef>
#include <optional>
#include <string>
#include <vector>

// What a game has at one moment.
struct Rest {
    std::vector<std::string> Packs;
    std::vector<std::string> Objects;  // active ones, without sounds
    int AllObjects = 0;                // also inactive ones, as in pools, and templates
    int Assets = 0;
    std::size_t Memory = 0;
    std::ptrdiff_t Threads = 0, Files = 0;  // Files also counts sockets
};

constexpr int KeptConnections = 2;  // that web requests leave open for the next ones
constexpr int PackReaders = 4;      // at most; each starts when it is first needed

// Counts what the game has now. The threads and sockets of closed connections end a moment later. With `before`, this waits up to 10
// seconds until there are no more of them than in `before`, except for KeptConnections and PackReaders.
Rest Count(const Rest& before = {});

// Runs the installed sample game in this process, from its launcher on, and its servers in another process. Frames last 0.05 s.
class RunningGame : public testing::Test {
protected:
    RunningGame();
    ~RunningGame() override;

    template <class Condition> void RunUntil(Condition condition) {
        for (int frame = 0; frame < 400 && !condition(); ++frame)
            Loop.Run();
        ASSERT_TRUE(condition());
    }
    static auto IsOpen(const char* name) {
        return [name] { return SceneObject::Find(name) != nullptr; };
    }
    void Enter();  // up to the meadow
    void AwaitLauncher();
    static void Script(const std::string& text);

    std::string Folder = "/tmp/omni-running-XXXXXX";
    std::optional<ServerProcess> Server;
    FrameLoop Loop{0.05};
    bool IsNew = true;
};
