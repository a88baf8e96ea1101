#pragma once

#include "tests/assets/packs/GameWithPacks.h"

#include <map>
#include <string>
#include <vector>

// An installed game that starts its own scripts, as the client does it once it is up to date.
class GameWithScripts : public GameWithPacks {
protected:
    // By path below the folder of scripts; the start scripts are empty unless they are given. Other files by their whole path.
    explicit GameWithScripts(const std::map<std::string, std::string>& scripts, std::map<std::string, std::string> files = {});
    ~GameWithScripts() override;

    void Begin();  // makes the managers; the scripts start in the second frame from now
    void AddMessageBox();        // or else there is none to show
    static std::string Asked();  // what the open one says
    // What scripts have printed since the last call.
    std::vector<std::string> Printed();
};
