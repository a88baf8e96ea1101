#pragma once

#include "tests/frame/Witness.h"
#include "tests/pack/PackedContent.h"
#include "tests/script/ScriptFixture.h"

#include <map>
#include <string>
#include <vector>

class AssetBundleModule;

// Base of tests with a small installed game whose start packs are loaded. Frames last half a second.
class GameWithPacks : public ScriptFixture {
protected:
    // On a phone of up to 2 GB, packs that are released during a change of scenes are closed at once instead of after a while.
    explicit GameWithPacks(const std::map<std::string, std::string>& files, int memoryMegabytes = 4096);

    void Start();  // called by the constructor; tests call it again after a reset
    AssetBundleModule& Packs();
    template <class F> void RunUntil(F condition) {
        for (int frame = 0; frame < 200 && !condition(); ++frame)
            Loop.Run();
        EXPECT_TRUE(condition());
    }
    void FinishLoads();
    // Releases packs as a change to another scene does. The scene itself stays.
    void ChangeScene();
    static void SetChangingScene(bool is);  // only sets AssetBundleModule::IsGCInThisLoading
    // Calls ChangeScene five times, with 32 frames before each call. This closes the packs that nobody uses. With frames shorter than
    // half a second, some may stay open, since released packs wait for 15 s.
    void ChangeScenesForLong();

    // The names of all open packs except those that were open at the start, sorted and without their endings.
    std::vector<std::string> OpenPacks() const;
    std::vector<std::string> Errors();  // since the last call

    FrameLoop Loop{0.5};
    PackedContent Content;

private:
    std::vector<std::string> m_StartPacks;
};
