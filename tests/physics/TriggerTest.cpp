/*
 * Checks which trigger handlers are called when colliders begin to overlap, go on overlapping and
 * part. Guards write what they meet and leave to a shared log through See, and Happened returns
 * that log and empties it, so each check covers only what came after the one before. The Triggers
 * fixture supplies a player with a body, and tests move it or add areas, run some frames and read
 * the log. The last test leaves triggers aside and checks how a Rigidbody moves.
 */
#include "engine/object/Class.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/physics/SphereCollider.h"
#include "engine/physics/TriggerHandlers.h"
#include "tests/frame/Witness.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Notes which colliders its object meets and leaves, and counts the calls of OnTriggerStay.
class Guard : public Behaviour, public TriggerEnterHandler, public TriggerStayHandler, public TriggerExitHandler {
public:
    // Starts as a function that does nothing, because calling an empty std::function throws.
    std::function<void()> Entered = [] {};

    void OnTriggerEnter(Collider& other) override {
        // The note must come first: Entered may destroy either object, and both names are read
        // here.
        See(Name() + " meets " + other.Name());
        Entered();
    }
    void OnTriggerStay(Collider& other) override { ++Stays; }
    void OnTriggerExit(Collider& other) override { See(Name() + " leaves " + other.Name()); }

    int Stays = 0;

private:
    static const Class<Guard> s_Class;
};
const Class<Guard> Guard::s_Class("TestGuard", [](Builder<Guard>& c) { c.Base<Behaviour>(); });

class Triggers : public testing::Test {
protected:
    Triggers() {
        Player = SceneObject::Create("Player");
        Watch = Player->AddComponent<Guard>();
        // Frozen, so the player's place changes only when a test moves it.
        Player->AddComponent<Rigidbody>()->SetFrozen(true);
        auto* const capsule = Player->AddComponent<CapsuleCollider>();
        capsule->SetHeight(1.7f);
        // Half the height, so the capsule stands on its object's position and reaches from y = 0
        // to 1.7.
        capsule->SetCenter({0, 0.85f, 0});
        capsule->SetIsTrigger(true);
    }
    static SphereCollider* AddArea(const char* name, const Vector3& position) {
        SceneObject* const area = SceneObject::Create(name);
        area->GetTransform().SetPosition(position);
        area->AddComponent<Guard>();
        auto* const sphere = area->AddComponent<SphereCollider>();
        sphere->SetRadius(2);
        sphere->SetIsTrigger(true);
        return sphere;
    }
    void MoveTo(float x) { Player->GetTransform().SetPosition({x, 0, 0}); }

    // One frame is as long as one physics step, so Run(50) gives 50 steps.
    FrameLoop Loop{0.02};
    SceneObject* Player;
    Guard* Watch;
};

TEST_F(Triggers, TellWhoEntersStaysAndLeavesWhenSomebodyMovesTheObject) {
    SphereCollider* const area = AddArea("Area", {10, 0, 0});
    Loop.Run(3);
    EXPECT_THAT(Happened(), IsEmpty());
    // The capsule's axis begins at y = 0.5, so it is about 2.45 from the area's centre, less than
    // the radii's sum of 2.5. At 12.6 the gap is about 2.65.
    MoveTo(7.6f);  // just inside
    Loop.Run(1);
    EXPECT_THAT(Happened(), ElementsAre("Player meets Area", "Area meets Player"));
    MoveTo(10);  // right in the middle
    Loop.Run(50);
    EXPECT_THAT(Happened(), IsEmpty());
    // The step that reported the meeting made no stay call, or this would be 51.
    EXPECT_EQ(Watch->Stays, 50);  // one call in every physics step, although nothing moves
    EXPECT_EQ(area->GetSceneObject().GetComponent<Guard>()->Stays, 50);
    MoveTo(12.6f);
    Loop.Run(2);
    EXPECT_THAT(Happened(), ElementsAre("Player leaves Area", "Area leaves Player"));
}

TEST_F(Triggers, NeedABodyAndATrigger) {
    AddArea("Area", {10, 0, 0});
    AddArea("Second area", {10, 0, 1});  // without a Rigidbody, the areas don't meet each other
    SceneObject* const wall = SceneObject::Create("Wall");
    wall->AddComponent<Guard>();
    wall->AddComponent<BoxCollider>();
    Loop.Run(2);
    // The wall is no trigger and has no Rigidbody, so only the player's handlers are called.
    EXPECT_THAT(Happened(), ElementsAre("Player meets Wall"));

    // Now neither collider is a trigger, which ends the meeting with the wall although both stay
    // where they are.
    Player->GetComponent<CapsuleCollider>()->SetIsTrigger(false);
    Loop.Run(2);
    EXPECT_THAT(Happened(), ElementsAre("Player leaves Wall"));
    MoveTo(10);
    Loop.Run(2);
    // The areas are triggers themselves, so the player's body is enough for both sides to be told.
    // The order of the pairs is left open.
    EXPECT_THAT(Happened(), testing::UnorderedElementsAre(
                                "Player meets Area", "Area meets Player", "Player meets Second area", "Second area meets Player"));
}

TEST_F(Triggers, TheBodysObjectHearsOfCollidersBelowItAndNotOfItsOwn) {
    SceneObject* const hand = SceneObject::Create("Hand");
    hand->SetParent(Player, false);
    hand->AddComponent<SphereCollider>();
    // The hand overlaps the player's own capsule, which is a trigger, yet nothing is reported
    // because both belong to the same body.
    hand->GetTransform().SetLocalPosition({0, 0, 0.5f});
    Loop.Run(2);
    EXPECT_THAT(Happened(), IsEmpty());
    // The hand's centre is exactly 0.5 + 2 = 2.5 from the area's, so touching already counts as
    // meeting. The area is told of the hand's collider, while the handler called on the other side
    // is the one beside the Rigidbody.
    AddArea("Area", {0, 0, 3});  // only the hand reaches it
    Loop.Run(2);
    EXPECT_THAT(Happened(), ElementsAre("Player meets Area", "Area meets Hand"));
}

TEST_F(Triggers, ForgetWhatIsSwitchedOffOrDestroyed) {
    SphereCollider* const area = AddArea("Area", {0, 0, 0});
    Loop.Run(2);
    // Empties the log of the first meeting.
    Happened();
    area->SetEnabled(false);
    Loop.Run(2);
    // Switching a collider off ends the meeting without a leave call, and switching it on again
    // starts a new one.
    EXPECT_THAT(Happened(), IsEmpty());
    area->SetEnabled(true);
    Loop.Run(2);
    EXPECT_THAT(Happened(), ElementsAre("Player meets Area", "Area meets Player"));
    DestroyNow(area);
    Loop.Run(2);
    EXPECT_THAT(Happened(), IsEmpty());
}

TEST_F(Triggers, AHandlerMayDestroyWhatItMeetsAndItself) {
    SphereCollider* const area = AddArea("Area", {0, 0, 0});
    // The player's handler runs first. Once it has destroyed the area, the area's own handler is
    // not called.
    Watch->Entered = [area] { DestroyNow(&area->GetSceneObject()); };
    Loop.Run(2);
    EXPECT_THAT(Happened(), ElementsAre("Player meets Area"));
    AddArea("Next", {0, 0, 0});
    // Player and Watch dangle after this has run, so nothing below may use them.
    Watch->Entered = [this] { DestroyNow(Player); };
    Loop.Run(2);
    EXPECT_THAT(Happened(), ElementsAre("Player meets Next"));
}

TEST_F(Triggers, OddSizesAndPlacesMeetNothing) {
    const float infinite = std::numeric_limits<float>::infinity();
    AddArea("Infinite", {0, 0, 0})->SetRadius(infinite);
    AddArea("Nowhere", {infinite, 0, 0});
    AddArea("Lost", {0, 0, 0})->GetTransform().SetLocalScale({std::nanf(""), 1, 1});
    SceneObject* const plate = SceneObject::Create("Plate");
    // No thickness, but finite: unlike the three areas above, the plate is met.
    plate->AddComponent<BoxCollider>()->SetSize({3, 3, 0});
    Loop.Run(3);
    EXPECT_THAT(Happened(), ElementsAre("Player meets Plate"));
}

TEST(Bodies, MoveByTheirImpulsesAndForces) {
    FrameLoop loop(0.02);
    SceneObject* const ball = SceneObject::Create("Ball");
    auto* const body = ball->AddComponent<Rigidbody>();
    body->SetMass(4);
    loop.Run(2);
    EXPECT_FLOAT_EQ(ball->GetTransform().Position().x, 0);
    body->AddForce({8, 0, 0}, ForceMode::Impulse);
    // An impulse changes the velocity at once, 8 / 4 = 2, before any step has run. The 50 steps of
    // 0.02 then cover 2 units.
    EXPECT_FLOAT_EQ(body->Velocity().x, 2);
    loop.Run(50);
    EXPECT_NEAR(ball->GetTransform().Position().x, 2, 1e-4);
    body->AddForce({0, 100, 0});  // over one step: 100 x 0.02 / 4
    loop.Run(10);
    // The force counts for one step only, so the nine steps after it add nothing.
    EXPECT_FLOAT_EQ(body->Velocity().y, 0.5f);
    body->SetFrozen(true);
    const Vector3 place = ball->GetTransform().Position();
    loop.Run(10);
    EXPECT_TRUE(Exactly(ball->GetTransform().Position(), place));
}

}  // namespace
