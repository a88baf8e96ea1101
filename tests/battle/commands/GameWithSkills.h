#pragma once

#include "client/assets/pools/PoolModule.h"
#include "tests/assets/packs/GameWithPacks.h"

#include <map>
#include <string>

// The scripts' hero and foe, and what they can play(): the timelines in the given skills/, which are ready. Frames last 1/20 s.
class GameWithSkills : public GameWithPacks {
protected:
    explicit GameWithSkills(std::map<std::string, std::string> files);

    void Prepare();  // again after a battle was cleared
    // Frames of the timeline played last, without any time going by.
    void Step(int frames) { Run("for _ = 1, " + std::to_string(frames) + " do line:UpdateFrame() end"); }
    int InUse(const std::string& pool) const;

    PoolModule& Pools = PoolModule::Instance();

private:
    std::string m_Skills;  // as a script's table wants them
};
