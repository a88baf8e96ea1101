#pragma once

#include "tests/tools/ServerProcess.h"

#include <memory>
#include <string>

// The sample game as ./play runs it, with its servers.
class InstalledGame {
public:
    // The rules are omni-server's.
    explicit InstalledGame(std::string rules = "");
    ~InstalledGame();

    std::string Content() const { return m_Folder + "/content"; }

    bool HasAccounts = true;  // the phone's platform knows its player; otherwise he has to say who he is
    bool IsRemembered = false;  // by the servers: from now on, they stay as they are

    // Starts them anew. Nobody has an account yet.
    void Serve();
    // Serves, and plays so many frames of 0.05 s with this trace of input, and gives the log. The data folder is named anew by each player.
    std::string Play(int frames, const std::string& trace, const std::string& player, const std::string& options = "");

    // Input of a new player, who presses "enter" in this frame, says his name, and is in the meadow 49 frames later.
    static std::string EnterAsNew(int frame);
    static std::string Tap(int frame, int x, int y);
    static std::string Type(int frame, const std::string& text);
    static std::string Enter(int frame) { return Tap(frame, 667, 190); }

    // Those of the latest run. In the log, SERVER and GAMESERVER stand for their addresses.
    ServerProcess& Server() { return *m_Server; }

private:
    std::string m_Folder = "/tmp/omni-sample-XXXXXX";
    std::string m_Rules;
    std::unique_ptr<ServerProcess> m_Server;
};
