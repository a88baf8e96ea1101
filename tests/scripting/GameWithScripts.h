#pragma once

#include "tests/assets/packs/GameWithPacks.h"

#include <map>
#include <string>
#include <vector>

// An installed game with the scripts that a test gives it. Begin starts them, as the client does after its update. The scripts
// run in ScriptState::Current(): the fixture's own State is null, so Run can't be called.
class GameWithScripts : public GameWithPacks {
protected:
    // `scripts` has texts by path below the content's folder "lua", `files` by path below the content folder. The start scripts are empty
    // unless given.
    explicit GameWithScripts(const std::map<std::string, std::string>& scripts, std::map<std::string, std::string> files = {});
    ~GameWithScripts() override;

    void Begin();  // makes the managers, and runs two frames, in which the scripts start
    void AddMessageBox();  // without this, the game has none to show
    static std::string Asked();  // what the open message box says; empty without one
    // Returns the texts that scripts have printed since the last call: only those that begin with "> ", and without that mark.
    std::vector<std::string> Printed();
};
