#pragma once

#include "tests/assets/packs/GameWithPacks.h"

#include <map>
#include <string>
#include <vector>

// An installed game that starts its own scripts, as the client does it once it is up to date.
class GameWithScripts : public GameWithPacks {
protected:
    // `scripts` by path below the folder of scripts; the start scripts are empty unless given. `files` by their whole path.
    explicit GameWithScripts(const std::map<std::string, std::string>& scripts, std::map<std::string, std::string> files = {});
    ~GameWithScripts() override;

    void Begin();  // makes the managers; the scripts start in the second frame from now
    void AddMessageBox();        // without this, the game has none to show
    static std::string Asked();  // what the open message box says; empty without one
    // What scripts have printed since the last call.
    std::vector<std::string> Printed();
};
