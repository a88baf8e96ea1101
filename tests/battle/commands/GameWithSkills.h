#pragma once

#include "client/assets/pools/PoolModule.h"
#include "tests/assets/packs/GameWithPacks.h"

#include <map>
#include <string>

// Scripts have a hero, a foe, and play(name) for the timelines in skills/ of the given files, which are loaded. The game's frames last
// 1/20 s, those of a timeline 1/30 s.
class GameWithSkills : public GameWithPacks {
protected:
    explicit GameWithSkills(std::map<std::string, std::string> files);

    void Prepare();  // loads the timelines and makes both actors; tests that have cleared the battle call it again
    // Calls UpdateFrame this many times for the timeline that was played last. Meanwhile, the game's time stands still.
    void Step(int frames) { Run("for _ = 1, " + std::to_string(frames) + " do line:UpdateFrame() end"); }
    int InUse(const std::string& pool) const;

    PoolModule& Pools = PoolModule::Instance();

private:
    std::string m_Skills;  // their names, as entries of a Lua table
};
