#pragma once

#include "client/scenes/hub/PlayerMoveController.h"
#include "client/scenes/hub/SceneDollBase.h"
#include "tests/Print.h"
#include "tests/assets/packs/GameWithPacks.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Lets tests call what only scenes may call.
class TestScene final : public SceneDollBase {
public:
    using SceneDollBase::GetSceneDoll;
    using SceneDollBase::m_ReleaseWaitList;
    using SceneDollBase::RemoveDoll;

    DollControl* Add(const std::string& id, const std::string& model = "Hero", const Vector3& position = {});

private:
    static const Class<TestScene> s_Class;
};

// 40 x 40 units of ground with a wall along x = 10. While the model Hero runs, its Body is one unit further forward. The
// model Egg has no animations. Frames last 1/20 s.
class HubTest : public GameWithPacks {
protected:
    explicit HubTest(std::map<std::string, std::string> moreFiles = {});
    static std::map<std::string, std::string> FilesOfBubbles();  // the sample game's templates for names, speech and other bubbles

    // Adds a character as scenes do, and waits until its model is loaded.
    PlayerMoveController* Add(const std::string& id, const Vector3& position = {}, bool isOwn = false, const std::string& model = "Hero");
    static Vector3 Place(PlayerMoveController* who) { return who->GetTransform().Position(); }
    static bool LooksLikeRunning(const DollControl* who);
    static bool LooksLikeRunning(PlayerMoveController* who) { return LooksLikeRunning(who->PlayerDoll()); }
    bool IsStepHeard();
    void ExpectNothingLeft();  // no open packs but those of the start, and no errors
    template <class F> int FramesUntil(F condition) {
        int frames = 0;
        for (; frames < 1000 && !condition(); ++frames)
            Loop.Run();
        EXPECT_LT(frames, 1000);
        return frames;
    }

    TestScene* Scene;
};
