/*
 * Tests how PlayerMoveController moves characters that are sent somewhere with GotoTarget, steered
 * by the input axes, or following an owner as pets. Listen turns the start and stop callbacks into
 * lines of text, and AddOwn creates the player's own character with them. Happened() hands out the
 * lines gathered since it was last asked, so each expected list holds just the news. A frame lasts
 * 0.05 seconds, so 20 frames make a second of walking. Being sent and being steered compete for
 * the same character, and several tests switch between the two.
 */
#include "client/actors/VantorActorCtrl.h"
#include "client/audio/AudioManager.h"
#include "engine/frame/Clock.h"
#include "engine/input/Input.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/physics/BoxCollider.h"
#include "tests/scenes/hub/HubTest.h"

namespace {

// Records when a character sets out and arrives, and the object to which it was sent.
void Listen(PlayerMoveController* who) {
    // Makes a callback that records, for example, "Own_doll leaves for Stall", or "nowhere" if
    // there is no target object. The place handed over must be where the character stands, not
    // where it is going.
    const auto note = [who](const char* what) {
        return PlayerMoveController::MoveFunc(who, [what](PlayerMoveController* mover, Vector3 place, SceneObject* target) {
            EXPECT_EQ(place, mover->GetTransform().Position());
            See(mover->Name() + what + (target ? target->Name() : "nowhere"));
        });
    };
    who->StartMoveFunc = note(" leaves for ");
    who->StopMoveFunc = note(" is at ");
}

// The axes keep these values until the next Push, so one call steers for all the frames that
// follow.
void Push(float x, float z) {
    Input::SetAxis("Horizontal", x);
    Input::SetAxis("Vertical", z);
}

}  // namespace

class PlayerMoveControllerTest : public HubTest {
protected:
    PlayerMoveController* AddOwn(const Vector3& position = {}) {
        PlayerMoveController* const own = Add("Own", position, true);
        Listen(own);
        // Drops what was recorded while the character was added, so that a test's first list
        // begins with its own events.
        Seen();
        return own;
    }
};

TEST_F(PlayerMoveControllerTest, APlayerWalksToWhereHeIsSentAndIsHeard) {
    PlayerMoveController* const own = AddOwn();
    SceneObject* const stall = SceneObject::Create("Stall");
    stall->GetTransform().SetPosition({0, 5, 9});  // its roof, above the ground
    EXPECT_FALSE(LooksLikeRunning(own));
    ASSERT_TRUE(own->GotoTargetObj(*stall, true));
    Loop.Run(10);
    EXPECT_TRUE(LooksLikeRunning(own));
    EXPECT_GT(own->GetTransform().Forward().z, 0.99f);
    EXPECT_THAT(Happened(), ElementsAre("Own_doll leaves for Stall"));
    // The sound of the steps may still be loading until here, although he already runs.
    FinishLoads();
    EXPECT_TRUE(IsStepHeard());
    Loop.Run(14);
    EXPECT_TRUE(IsStepHeard()) << "and the next ones, too";

    FramesUntil([&] { return !own->IsWalkingAniPlay(); });
    Loop.Run(5);
    // 9 - 3 = 6 along the ground; the stall's height of 5 must not count.
    EXPECT_NEAR(Place(own).z, 6.1, 0.15) << "3 before it";
    EXPECT_FALSE(LooksLikeRunning(own));
    EXPECT_FALSE(IsStepHeard());
    EXPECT_THAT(Happened(), ElementsAre("Own_doll is at Stall"));

    bool isThere = false;
    const Vector3 place = Place(own);
    // Being there is judged more loosely than stopping. 3.4 away, with the height of 9 left out,
    // still counts as there and reports an arrival at once, with the stall as the last target; 3.6
    // away begins a new walk.
    EXPECT_FALSE(own->GotoTarget(place + Vector3(3.4f, 9, 0), false, &isThere));
    EXPECT_TRUE(isThere);
    EXPECT_THAT(Happened(), ElementsAre("Own_doll is at Stall"));
    EXPECT_TRUE(own->GotoTarget(place + Vector3(3.6f, 0, 0), false, &isThere));
    EXPECT_FALSE(isThere);
    // The doll goes while its walk is under way, and nothing of it may remain.
    Destroy(own->PlayerDoll()->DollObj());
    Loop.Run(2);
    ExpectNothingLeft();
}

TEST_F(PlayerMoveControllerTest, SentToWhereHeIsHeForgetsWhereHeWasGoing) {
    PlayerMoveController* const own = AddOwn();
    ASSERT_TRUE(own->GotoTarget({0, 0, 15}, true));
    Loop.Run(20);
    const Vector3 place = Place(own);
    // False says that no new walk begins, but the old one must end all the same, and StopMoveFunc
    // is called for it.
    EXPECT_FALSE(own->GotoTarget(place, true));
    Loop.Run(5);
    EXPECT_FALSE(LooksLikeRunning(own));
    // 3 seconds in which a walk that had not been dropped would carry him on.
    Loop.Run(60);
    EXPECT_NEAR(Place(own).z, place.z, 0.1f);
    EXPECT_THAT(Happened(), ElementsAre("Own_doll leaves for nowhere", "Own_doll is at nowhere"));
    EXPECT_THAT(Errors(), IsEmpty());
}

// The player is sent to the other side of a wall. The way ends where it begins, and StopMoveFunc is called.
TEST_F(PlayerMoveControllerTest, AWayThatLeadsNowhereEndsAtOnce) {
    PlayerMoveController* const own = AddOwn({9, 0, 0});
    // The result is true although no path gets him there, and the stop is reported without a start
    // before it.
    ASSERT_TRUE(own->GotoTarget({15, 0, 0}, true));
    Loop.Run(5);
    EXPECT_THAT(Happened(), ElementsAre("Own_doll is at nowhere"));
    own->IsJoyStickMode = true;
    // If the controller still took him to be on a way, he wouldn't obey the stick now.
    Push(0, 1);
    Loop.Run(5);
    EXPECT_GT(Place(own).z, 0.2f);
}

TEST_F(PlayerMoveControllerTest, WhoIsSteeredAgainstAWallStandsAndWhoGlidesAlongItRuns) {
    PlayerMoveController* const own = AddOwn({5, 0, 0});
    own->IsJoyStickMode = true;
    Push(1, 0);
    Loop.Run(10);
    EXPECT_TRUE(LooksLikeRunning(own));
    // Time to reach the wall and go on pushing: the stick is still held, but without progress the
    // running and its sound must end.
    Loop.Run(100);
    const Vector3 place = Place(own);
    EXPECT_FALSE(LooksLikeRunning(own));
    EXPECT_FALSE(IsStepHeard());
    // The wall blocks the x part of the push and leaves the z part, so there is progress again.
    Push(0.7f, 0.7f);
    Loop.Run(10);
    EXPECT_GT(Place(own).z, place.z + 0.3f);
    EXPECT_TRUE(LooksLikeRunning(own));
    Push(1, 0);
    Loop.Run(10);
    EXPECT_FALSE(LooksLikeRunning(own));
    Push(0, 0);
    Loop.Run(2);
    // Neither the wall nor a change of direction reports a stop; letting go of the stick does,
    // once.
    EXPECT_THAT(Happened(), ElementsAre("Own_doll is at nowhere")) << "as ever when he is let go";
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(PlayerMoveControllerTest, TheJoystickMovesThePlayerUnlessHeIsOnAWay) {
    PlayerMoveController* const own = AddOwn();
    // So slight a pull must count as none.
    Push(0.05f, 0.05f);
    own->IsJoyStickMode = true;
    Loop.Run(5);
    EXPECT_EQ(Place(own), Vector3::Zero + Vector3(0, Place(own).y, 0));

    Push(1, 0);
    // While time stands still, a held stick may not move him.
    Clock::SetTimeScale(0);
    Loop.Run(5);
    EXPECT_NEAR(Place(own).x, 0, 1e-5);
    Clock::SetTimeScale(1);

    // From here he makes 3.5 units a second, so 20 frames of 0.05 seconds take him to x = 3.5.
    own->SetPlayerMoveInfo(true, 0);
    Loop.Run(20);
    EXPECT_NEAR(Place(own).x, 3.5, 0.01) << "in a second";
    EXPECT_GT(own->GetTransform().Forward().x, 0.99f);
    EXPECT_TRUE(LooksLikeRunning(own));
    // Steering doesn't call StartMoveFunc, though letting go calls StopMoveFunc below.
    EXPECT_THAT(Happened(), IsEmpty());
    Push(0, 0);
    Loop.Run(8);
    EXPECT_NEAR(Place(own).x, 3.5, 0.01);
    EXPECT_FALSE(LooksLikeRunning(own));
    EXPECT_THAT(Happened(), ElementsAre("Own_doll is at nowhere"));

    // A player who is sent somewhere while a finger holds the joystick goes there first.
    Push(1, 0);
    Loop.Run(2);
    ASSERT_TRUE(own->GotoTarget({0, 0, -10}, true));
    // Stopping the joystick for a frame must not break off the way on which he was sent.
    own->IsJoyStickStop = true;
    Loop.Run(1);
    own->IsJoyStickStop = false;
    FramesUntil([&] { return !own->IsWalkingAniPlay(); });
    // He stops 3 before z = -10, and then the stick, still held, takes him along x.
    EXPECT_NEAR(Place(own).z, -7, 0.7);
    Loop.Run(20);
    EXPECT_GT(Place(own).x, 3);
    EXPECT_THAT(Happened(), ElementsAre("Own_doll leaves for nowhere", "Own_doll is at nowhere"));

    Push(0, 0);
    Loop.Run(3);
    // With this off, the stick doesn't wait for the way to end: he is sent towards -x, and the
    // push turns him to +x.
    own->IsCanJoyStickUntilAutoGoto = false;
    ASSERT_TRUE(own->GotoTarget({-10, 0, 10}, true));
    Loop.Run(5);
    const float x = Place(own).x;
    Push(1, 0);
    Loop.Run(10);
    EXPECT_GT(Place(own).x, x + 1);
    // The stick takes over four times: at the first full push, at the push after he has stood,
    // when his way is done, and when it breaks off the last way.
    int begins = 0;
    for (const Log::Entry& entry : Logged)
        begins += entry.Text.find("OnJoystickModeBegin") != entry.Text.npos;
    EXPECT_EQ(begins, 4);
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(PlayerMoveControllerTest, APetStaysBehindItsOwner) {
    PlayerMoveController* const own = AddOwn();
    PlayerMoveController* const pet = Add("Pet", {-6, 0, 0}, false, "Hero");
    const auto distance = [&] { return Distance(Place(own), Place(pet)); };
    // Closer than the 3 at which the others stop, so the pet comes right up to its owner.
    pet->SetStopDistance(1.5f);
    Loop.Run(5);
    pet->PetTarget = &own->GetTransform();
    Loop.Run(50);
    EXPECT_LT(distance(), 1.6f) << "it comes, though he stands";
    ASSERT_TRUE(own->GotoTarget({0, 0, 14}, true));
    Loop.Run(40);
    EXPECT_LT(distance(), 3);
    EXPECT_TRUE(LooksLikeRunning(pet));
    FramesUntil([&] { return !pet->IsWalkingAniPlay(); });
    Loop.Run(5);
    EXPECT_FALSE(LooksLikeRunning(pet));
    EXPECT_NEAR(distance(), 1.4, 0.15);

    // The pet follows in a straight line, and then by paths again.
    pet->IsJoyStickMode = true;
    pet->SetPlayerMoveInfo(true, 0);
    own->GetTransform().SetPosition({5, 0, 10});
    Loop.Run(3);
    EXPECT_TRUE(LooksLikeRunning(pet));
    FramesUntil([&] { return !pet->IsWalkingAniPlay(); });
    EXPECT_LE(distance(), 1.5f);
    pet->IsJoyStickMode = false;
    own->GetTransform().SetPosition({-5, 0, 0});
    FramesUntil([&] { return distance() < 1.5f; });

    // Far above the ground the pet can't walk back, so it has to be put beside its owner within a
    // frame.
    pet->GetTransform().SetPosition({0, 50, 0});
    Loop.Run();
    EXPECT_LT(distance(), 0.1f) << "lost, it comes back to him";
    // The pet loses its target while it still follows it, which must not cause errors.
    Destroy(own);
    Loop.Run(3);
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(PlayerMoveControllerTest, HiddenIsAlsoWhoseModelComesLater) {
    DollControl* const doll = Scene->Add("Own");
    auto* const own = doll->GetSceneObject().AddComponent<PlayerMoveController>();
    own->Init();
    // There is no model to hide yet, so the controller must remember this until the model arrives.
    own->SetShowState(false);
    FinishLoads();
    Loop.Run();
    EXPECT_FALSE(doll->ModelObj()->IsActive());
    own->SetShowState(true);
    EXPECT_TRUE(doll->ModelObj()->IsActive());
}

TEST_F(PlayerMoveControllerTest, ThePlayerHearsWhereHeIsUntilHeGoes) {
    Add("Other", {3, 0, 0});
    // A character that isn't the player's own leaves the mode on. Adding his own turns it off, and
    // Release turns it on again before another frame runs.
    EXPECT_TRUE(AudioManager::CameraModuleMode);
    PlayerMoveController* const own = AddOwn();
    EXPECT_FALSE(AudioManager::CameraModuleMode);
    own->Release(true);
    EXPECT_TRUE(AudioManager::CameraModuleMode);
    Loop.Run(3);
    EXPECT_TRUE(AudioManager::CameraModuleMode);
    EXPECT_FALSE(own->PlayerDoll());
}

TEST_F(PlayerMoveControllerTest, ThePlayerKnowsTheAreasThatHeEnters) {
    PlayerMoveController* const own = AddOwn({0, 0, -10});
    PlayerMoveController* const pet = Add("Pet", {0, 0, -10});
    own->PetMoveCtrl = pet;
    own->UpdateCapsuleCollider();
    own->EnterAreaFunc = {own, [](Collider* area) { See("enters " + area->Name()); }};
    own->ExitAreaFunc = {own, [](Collider* area) { See("leaves " + area->Name()); }};
    own->StayAreaFunc = {own, [](Collider* area, bool isInFront) { See((isInFront ? "before " : "behind ") + area->Name()); }};
    // Builds a trigger that reaches 2 units to each side of (x, 0, 0). The parent matters: for the
    // area under EventRootNode the test also expects StayAreaFunc, for the one under Garden just
    // entering and leaving.
    const auto addArea = [](const char* name, const char* parent, float x) {
        SceneObject* const area = SceneObject::Create(name);
        area->GetTransform().SetParent(&SceneObject::Create(parent)->GetTransform());
        area->GetTransform().SetPosition({x, 0, 0});
        auto* const box = area->AddComponent<BoxCollider>();
        box->SetSize({4, 4, 4});
        box->SetIsTrigger(true);
    };
    addArea("Gate", "EventRootNode", 0);
    addArea("Lawn", "Garden", -8);
    own->SetStopDistance(0.5f);
    Loop.Run(2);
    Seen();

    own->GotoTarget({0, 0, 10}, true);
    // The check for z > 5 keeps the wait from ending before he has set out, when he isn't running
    // yet.
    FramesUntil([&] { return !own->IsWalkingAniPlay() && Place(own).z > 5; });
    // Crossing the gate takes many frames, but each side of it is reported once.
    EXPECT_THAT(Happened(), ElementsAre("Own_doll leaves for nowhere", "enters Gate", "behind Gate", "before Gate", "leaves Gate",
                                        "Own_doll is at nowhere"));
    own->GetTransform().SetPosition({-8, 0.1f, 0});
    Loop.Run(5);
    own->GetTransform().SetPosition({-8, 0.1f, 9});
    Loop.Run(5);
    EXPECT_THAT(Happened(), ElementsAre("enters Lawn", "leaves Lawn"));
    // Once he is no longer the player's own, he enters the lawn without a report.
    own->SetIsOwePlayer(false);
    own->GetTransform().SetPosition({-8, 0.1f, 0});
    Loop.Run(5);
    EXPECT_THAT(Happened(), IsEmpty());
    EXPECT_THAT(Errors(), IsEmpty());
}
