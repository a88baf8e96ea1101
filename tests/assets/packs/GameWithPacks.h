#pragma once

#include "tests/frame/Witness.h"
#include "tests/pack/PackedContent.h"
#include "tests/script/ScriptFixture.h"

#include <map>
#include <string>
#include <vector>

class AssetBundleModule;

// A small installed game whose start packs are loaded, as scripts find it. Frames last half a second.
class GameWithPacks : public ScriptFixture {
protected:
    // On a phone of more than 2 GB, packs stay for a while after their last use.
    explicit GameWithPacks(const std::map<std::string, std::string>& files, int memoryMegabytes = 4096);

    void Start();  // again after a reset
    AssetBundleModule& Packs();
    template <class F> void RunUntil(F condition) {
        for (int frame = 0; frame < 200 && !condition(); ++frame)
            Loop.Run();
        EXPECT_TRUE(condition());
    }
    void FinishLoads();
    // Gives back memory as a change to another scene does.
    void ChangeScene();
    static void SetChangingScene(bool is);  // only sets the flag
    // Changes scenes until all packs that nobody uses are closed.
    void ChangeScenesForLong();

    // The packs of the given files that are open now, by name, without their ending.
    std::vector<std::string> OpenPacks() const;
    std::vector<std::string> Errors();  // since the last call

    FrameLoop Loop{0.5};
    PackedContent Content;

private:
    std::vector<std::string> m_StartPacks;
};
