#pragma once

#include "tests/tools/ServerProcess.h"

#include <memory>
#include <string>

// The sample game as ./play runs it, with its file server.
class InstalledGame {
public:
    InstalledGame();
    ~InstalledGame();

    std::string Content() const { return m_Folder + "/content"; }

    // Plays so many frames of 0.05 s with this trace of input, and gives the log. The data folder is named anew by each player.
    std::string Play(int frames, const std::string& trace, const std::string& player, const std::string& options = "");

private:
    std::string m_Folder = "/tmp/omni-sample-XXXXXX";
    std::unique_ptr<ServerProcess> m_Server;
};
