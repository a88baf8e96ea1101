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
    std::vector<std::string> Objects;  // active ones
    int AllObjects = 0;                // also those that sleep in a pool, or in a place that was left
    int Assets = 0;
    std::size_t Memory = 0;
    std::ptrdiff_t Threads = 0, Files = 0;  // sockets are among them
};

constexpr int KeptConnections = 2;  // by web requests, for the next ones
constexpr int PackReaders = 4;      // at most; each starts when it is first needed

// Counts what the game has now. The threads and sockets of closed connections end a moment later: with `before`, this waits until no
// more are left than then, but not for ever.
Rest Count(const Rest& before = {});

// The installed sample game with its servers, in this process, at its launcher. Frames last 0.05 s.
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
