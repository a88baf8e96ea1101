#include "client/actors/BubbleInfo.h"
#include "client/actors/VantorActorCtrl.h"
#include "client/actors/dolls/DollControl.h"
#include "client/audio/AudioManager.h"
#include "client/scenes/SceneSchedulerNative.h"
#include "client/ui/gestures/Fingrid.h"
#include "engine/draw/Camera.h"
#include "engine/frame/Clock.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Class.h"
#include "tests/Fuzz.h"
#include "tests/Logged.h"
#include "tests/sample/RunningGame.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <random>
#include <utility>

namespace {

// The game's scripts lead the player from place to place.
class SampleRounds : public RunningGame {
protected:
    SampleRounds() {
        Enter();
        Loop.Run(800);  // until the first new letter has come, and the hint about it has gone
    }

    void Go(const std::string& place) {
        RunUntil([] { return !SceneSchedulerNative::IsBusy(); });  // a fight may have begun
        Script("local Places = require 'Places/Places' Places.Go(Places." + place + ")");
        RunUntil([] { return !SceneSchedulerNative::IsBusy(); });
    }
};

}  // namespace

// Each round visits the places in another order. From the third round on, nothing piles up. OMNI_FUZZ_ROUNDS=100 runs a
// hundred rounds instead of eight, and OMNI_FUZZ_SEED=2 chooses other orders.
TEST_F(SampleRounds, PlacesCostNothing) {
    const Logged errors(Log::Level::Error);
    Rest third;
    int recognizers = 0;
    std::mt19937 random(static_cast<unsigned>(FuzzSetting("OMNI_FUZZ_SEED", 1)));
    const char* places[] = {"Town", "Pond", "Town", "Guild", "Level", "Isle", "World", "Chart", "Town"};
    const int rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 8);
    for (int round = 1; round <= rounds; ++round) {
        std::shuffle(std::begin(places) + 1, std::end(places) - 1, random);  // the first and last place stay: so the pools fill up alike
        for (const char* const place : places) {
            Go(place);
            Loop.Run(100);
        }
        Go("Home");
        Loop.Run(40);
        Script("collectgarbage()");
        Loop.Run();
        if (round == 3) {
            third = Count();
            recognizers = Fingrid::RecognizerCount();
        }
    }
    const Rest last = Count();
    EXPECT_THAT(errors.Lines, testing::IsEmpty());
    // The pack of the login's music is closed once it has been idle for long, which may be after the third round.
    EXPECT_THAT(last.Packs, testing::IsSubsetOf(third.Packs));
    EXPECT_LE(last.Assets, third.Assets);
    EXPECT_EQ(last.Objects, third.Objects);
    EXPECT_LE(last.AllObjects, third.AllObjects);
    EXPECT_EQ(Fingrid::RecognizerCount(), recognizers);
    EXPECT_LE(last.Memory, third.Memory + third.Memory / 50);
}

TEST_F(SampleRounds, WhoComesBackQuicklyIsCalledOutToAsBefore) {
    for (int round = 0; round < 3; ++round)
        for (const char* const place : {"Town", "Home"})
            Go(place);
    Go("Town");
    int speaking = 0, words = 0;
    for (int frame = 0; frame < 230; ++frame, Loop.Run()) {
        int now = 0;
        for (Component* const bubble : SceneObject::FindComponents(Class<BubbleInfo>::Info()))
            now += bubble->Name().starts_with("Npc_") &&
                   static_cast<BubbleInfo*>(bubble)->EBubbleType == BubbleInfo::BubbbleTypeEnum::BUBBLE_WORD;
        words += std::max(now - std::exchange(speaking, now), 0);
    }
    EXPECT_EQ(words, 1);
}

// The chat page has an object "View", and so have the scenes Home and Isle. Scripts that place the camera have to find the scene's.
TEST_F(SampleRounds, APageThatIsOpenOnTheWayMisleadsNobody) {
    Script("SceneObject.Find('Things/Chat'):GetComponent(Button).OnClick()");
    RunUntil(IsOpen("Chat"));
    Go("Home");
    Loop.Run(5);
    EXPECT_EQ(Camera::Main()->GetTransform().Position(), SceneObject::Find("/View")->GetTransform().Position());
    Go("Isle");
    Loop.Run(5);
    const Logged errors(Log::Level::Error);
    Script("Object.Destroy(SceneObject.Find('Chat'))");
    Loop.Run(5);
    EXPECT_THAT(errors.Lines, testing::IsEmpty());
}

namespace {

// The names of all dolls, sorted. Some characters have a model, but no doll, such as the monsters in the meadow.
std::vector<std::string> Everybody() {
    std::vector<std::string> names;
    for (Component* const doll : SceneObject::FindComponents(Class<DollControl>::Info()))
        names.push_back(doll->Name());
    std::ranges::sort(names);
    return names;
}

int SeenModels() { return static_cast<int>(SceneObject::FindComponents(Class<VantorActorCtrl>::Info()).size()); }

}  // namespace

// Leaves places at random moments. The next place can be played all the same, and nobody from the last one stands in
// it. OMNI_FUZZ_ROUNDS=1000 runs a thousand rounds instead of 40.
TEST_F(SampleRounds, APlaceCanBeLeftAtAnyMoment) {
    const Logged errors(Log::Level::Error);
    const int monsters = SeenModels();
    struct Place {
        const char* Name;
        std::vector<std::string> People;
        int Models;
        const char* Player;  // who can be steered
    };
    const Place places[] = {
        {"Meadow", {}, monsters, nullptr},
        {"Town",
         {"Npc_1_doll", "Npc_2_doll", "Npc_3_doll", "Npc_4_doll", "OtherPlayer_2_doll", "OtherPlayer_3_doll", "OtherPlayer_4_doll",
          "OtherPlayer_5_doll", "OwnPlayer_doll", "Pet_1_doll", "Pet_2_doll", "Pet_3_doll", "Pet_5_doll"},
         13,
         "OwnPlayer_doll"},
        {"Home", {"OwnPlayer_doll"}, 2, nullptr},
        {"Guild",
         {"OtherPlayer_1_doll", "OtherPlayer_2_doll", "OtherPlayer_3_doll", "OtherPlayer_4_doll", "OtherPlayer_5_doll"},
         5,
         "OtherPlayer_1_doll"},
        {"Level", {"Node_11_doll", "Node_1_doll", "Node_2_doll", "OwnPlayer_doll", "Pet_1_doll"}, 5, "OwnPlayer_doll"},
        {"Isle", {"1_doll", "2_doll", "3_doll", "4_doll", "5_doll"}, 5, nullptr},
    };
    constexpr int Town = 1, Level = 4, Count = static_cast<int>(std::size(places));
    // The thumb pulls the joystick up or down for 20 frames.
    const auto steer = [&](float up) {
        InputFeed::FingerDown(0, {200, 200});
        for (int i = 0; i < 20; ++i) {
            Loop.Run();
            InputFeed::FingerMove(0, {200, 200 + up * (30 + static_cast<float>(i))});
        }
        InputFeed::FingerUp(0);
        Loop.Run(10);
    };
    const char* const doings[] = {"OwnPlayerGoto(Vector3(18, 0, 0))", "TryPlayGoHome(2, nil)", "SetOwnHeadWord('Off I go!', 9, true)"};
    std::mt19937 random(static_cast<unsigned>(FuzzSetting("OMNI_FUZZ_SEED", 1)));
    const auto below = [&](unsigned count) { return static_cast<int>(random() % count); };
    int here = 0;
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 40); round > 0; --round) {
        here = (here + 1 + below(Count - 1)) % Count;
        const Place& place = places[here];
        SCOPED_TRACE(place.Name + (" in round " + std::to_string(round)));
        Clock::SetFixedFrameTime(below(4) ? 0.05 : 0.25);  // 0.25: a slow phone
        Go(place.Name);
        InputFeed::FingerUp(0);
        Loop.Run(below(2) ? below(6) : below(200));
        if (below(4)) {
            if (here == Town)
                Script(std::string("GameTownSceneControl.GetInst():") + doings[below(3)]);
            if (here == Level)  // to the first monster, or through the door
                Script(std::string("local Level = require 'Places/Level' ") +
                       (below(2) ? "Level.Enter(2, SceneObject.Find('Spots/Door 2').Transform)"
                                 : "Level.Controller():LetOwnPlayerAutoGoTo(Vector3(18, 0, 0), nil)"));
            if (below(2))
                InputFeed::FingerDown(0, {200, 200});  // on the joystick, until the player is in the next place
            Loop.Run(below(60));
            continue;
        }
        Loop.Run(300);  // by then, the player can be steered, whatever the way in
        EXPECT_EQ(Everybody(), place.People);
        EXPECT_EQ(SeenModels(), place.Models);
        if (here == Town)
            EXPECT_EQ(SceneObject::Find("Glow 1")->GetTransform().LocalScale().x, 0) << "he isn't at the market";
        EXPECT_EQ(AudioManager::CameraModuleMode, !place.Player);
        if (!place.Player)
            continue;
        const Transform& own = SceneObject::Find(place.Player)->GetTransform();
        const Vector3 before = own.Position();
        const SceneObject* const door = SceneObject::Find("PF_Home");
        steer(door && Distance(door->GetTransform().Position(), before) < 5 ? -1 : 1);  // near the door, up would lead in again
        EXPECT_GT(Distance(own.Position(), before), 0.5f);  // no more, since the player may stand on a narrow pier
        const Vector3 seen = Camera::Main()->WorldToViewportPoint(own.Position());
        EXPECT_TRUE(seen.z > 0 && seen.x > 0 && seen.x < 1 && seen.y > 0 && seen.y < 1) << "the camera has lost him";
    }
    EXPECT_THAT(errors.Lines, testing::IsEmpty());
}
