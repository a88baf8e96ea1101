/*
 * Writes small scenes as Lua source, packs and opens them as real resources, runs them at a fixed
 * frame time, and compares what comes out with numbers worked out by hand. A test goes through the
 * fixture's Open, which also runs the first frame, then advances the loop by a known number of
 * frames and looks objects up by name or by component class. Results are read from places,
 * velocities, debug lines and the log. Resources, scenes, the clock and the list of bodies are
 * reached through static members, so what one scene leaves there can reach the next.
 */
#include "client/demos/Body.h"
#include "client/demos/SphereBehaviour.h"
#include "client/demos/Spawner.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/controls/Slider.h"
#include "engine/draw/DebugLines.h"
#include "engine/model/MeshFilter.h"
#include "engine/object/Class.h"
#include "engine/object/Scenes.h"
#include "engine/pack/Resources.h"
#include "engine/physics/Rigidbody.h"
#include "tests/Logged.h"
#include "tests/frame/Witness.h"
#include "tests/pack/PackedContent.h"

#include <gmock/gmock.h>

#include <cmath>
#include <numeric>

using testing::AllOf;
using testing::Each;
using testing::ElementsAre;
using testing::Ge;
using testing::IsEmpty;
using testing::Le;

namespace {

// Packs and opens scenes that the tests write in Lua.
class DemoScripts : public testing::Test {
protected:
    // An ASSERT in here leaves only this function, not the test that called it. A second call in
    // one test packs the same resource anew and replaces the scene. One frame has already run on
    // return, which the counts in the tests include.
    void Open(const std::string& scene) {
        Content.Write("resources/Start.lua", "return {" + scene + "}");
        ASSERT_TRUE(Content.Pack()) << Content.Messages;
        ASSERT_TRUE(Resources::Open(Content.Out()));
        ASSERT_TRUE(Scenes::Replace("Start"));
        Loop.Run();
    }
    static Vector3 Place(const char* name) { return SceneObject::Find(name)->GetTransform().Position(); }
    template <class T> static std::vector<Vector3> PlacesOfAll() {
        std::vector<Vector3> places;
        for (Component* one : SceneObject::FindComponents(Class<T>::Info()))
            places.push_back(one->GetTransform().Position());
        return places;
    }

    // Fifty frames are therefore one second, and the tests' frame counts rest on that.
    FrameLoop Loop{0.02};  // seconds: one physics step in each frame
    PackedContent Content{{{"resources/Start.lua", "return {}"}}};
    Logged Log{Log::Level::Error};
};

}  // namespace

TEST_F(DemoScripts, CellsOfRandomPointsStandStill) {
    // The expected count is max, but at least 2, because the first two markers have fixed places:
    // -3 still gives 2, while 40 gives 40.
    for (const auto& [max, count] : {std::pair(-3, 2u), {2, 2u}, {3, 3u}, {40, 40u}}) {
        Open("Object 'Cells' {TestScript {max = " + ToText(max) + "}}");
        const std::vector<Vector3> markers = PlacesOfAll<MeshFilter>();
        ASSERT_EQ(markers.size(), count);
        EXPECT_EQ(markers[0], Vector3(12, 58));
        EXPECT_EQ(markers[1], Vector3(46, 55));
        for (std::size_t i = 2; i < markers.size(); ++i) {
            EXPECT_LE(std::fabs(markers[i].x), 45.5f);
            EXPECT_LE(std::fabs(markers[i].y), 45.5f);
        }
        const std::vector<DebugLines::Line> lines = DebugLines::OfFrame();
        EXPECT_GE(lines.size(), count);
        Loop.Run(5);
        // Must be an ASSERT, as the loop below indexes both lists by the size of the first.
        ASSERT_EQ(DebugLines::OfFrame().size(), lines.size());
        for (std::size_t i = 0; i < lines.size(); ++i) {
            EXPECT_TRUE(Exactly(DebugLines::OfFrame()[i].From, lines[i].From));
            EXPECT_TRUE(Exactly(DebugLines::OfFrame()[i].To, lines[i].To));
            EXPECT_EQ(lines[i].Look, Color(0, 1, 1));
        }
    }
    EXPECT_THAT(Log.Take(), IsEmpty());
}

TEST_F(DemoScripts, ABallFollowsAPathThatNeverEnds) {
    // The fixture's log is set to errors, so the speeds, which are info lines, need a log of their
    // own.
    Logged all;
    Open("Object 'Ball' {SphereBehaviour}");
    Vector3 last = Place("Ball");
    for (int second = 1; second < 600; ++second) {
        Loop.Run(50);
        const Vector3 now = Place("Ball");
        EXPECT_GT(Distance(now, last), 1) << second;  // on a straight path, it would be 15
        last = now;
    }
    std::vector<double> speeds;
    for (const std::string& line : all.Take())
        if (constexpr std::string_view mark = "info: speed is  "; line.starts_with(mark))
            speeds.push_back(std::atof(line.c_str() + mark.size()));
    // 599 rounds of 50 frames make 29,950 frames, so this asks for about one speed per frame.
    ASSERT_GT(speeds.size(), 29'000u);
    speeds.erase(speeds.begin(), speeds.begin() + 2);  // without the jump from the object's place in the scene to the path
    EXPECT_NEAR(std::accumulate(speeds.begin(), speeds.end(), 0.0) / static_cast<double>(speeds.size()), 15, 0.5);
}

// Two bodies that are thrown sideways circle each other. Once one is destroyed, the other keeps its velocity, and no error is logged.
TEST_F(DemoScripts, BodiesCircleEachOther) {
    const char* const pair = R"(
        Object "Left" {LocalPosition = {-2, 0, 0}, Rigidbody {Mass = 10}, Body, StartForce {force = {0, 0, 38.7}}},
        Object "Right" {LocalPosition = {2, 0, 0}, Rigidbody {Mass = 10}, Body, StartForce {force = {0, 0, -38.7}}},
        Object "In the same place" {LocalPosition = {-2, 0, 0}, Body})";
    Open(pair);
    int turns = 0;
    for (int frame = 0; frame < 50 * 60; ++frame) {
        const bool wasLeft = Place("Left").x < 0;
        Loop.Run();
        ASSERT_NEAR(Distance(Place("Left"), Place("Right")), 4, 0.3) << frame;
        // The comparison with 0 binds tighter than !=, so this adds 1 whenever "Left" has changed
        // sides, which happens once in each half circle. 60 s / 1.6 s gives about 37.
        turns += wasLeft != Place("Left").x < 0;
    }
    EXPECT_NEAR(turns, 37, 3);  // half a circle in 1.6 s

    // Taken from the first scene, to prove below that its body has left the static list once the
    // scene is replaced.
    const int gone = SceneObject::Find("Left")->GetComponent<Body>()->Id();
    Open(pair);  // once more
    Destroy(SceneObject::Find("Right"));
    Loop.Run(2);
    // Three bodies were opened and "Right" is destroyed, so "Left" and the one that began in its
    // place remain.
    EXPECT_EQ(Body::Bodies.size(), 2u);
    for (const Ref<Body>& body : Body::Bodies)
        EXPECT_NE(body.Id(), gone);
    // The third body is still in the list, yet must not change this velocity at all.
    const Vector3 velocity = SceneObject::Find("Left")->GetComponent<Rigidbody>()->Velocity();
    Loop.Run(10);
    EXPECT_TRUE(Exactly(SceneObject::Find("Left")->GetComponent<Rigidbody>()->Velocity(), velocity));
    EXPECT_THAT(Log.Take(), IsEmpty());
}

TEST_F(DemoScripts, BodiesInOnePlaceDontDrawEachOther) {
    Open("Repeat(3, function() return Object 'Body' {Rigidbody, Body} end), Object 'Far' {LocalPosition = {0, 9, 0}, Rigidbody, Body}");
    Loop.Run(2);
    for (const Vector3& place : PlacesOfAll<Body>()) {
        // All bodies lie on the y axis, so nothing may pull them sideways. A direction computed
        // from a distance of 0 would show up here as a NaN, which equals nothing.
        EXPECT_EQ(place.x, 0);
        EXPECT_TRUE(std::isfinite(place.y));
    }
}

TEST_F(DemoScripts, ASpawnerThrowsCopiesFromWhereItIs) {
    Open(R"(
        Object "Seed" {LocalPosition = {0, 0, 50}, Rigidbody {Mass = 2}},
        Object "Spawner" {LocalPosition = {7, 0, 0}, Spawner {obj = "Seed", forceMultiplier = 3}},
        Object "Only once" {Spawner {obj = "Seed", spawnRate = 0, forceMultiplier = 0}})");
    // Leaves out the seed itself, which has a Rigidbody too.
    const auto count = [] { return SceneObject::FindComponents(Class<Rigidbody>::Info()).size() - 1; };
    // Each spawner has made one copy by the end of the first frame, even the one whose rate is 0.
    EXPECT_EQ(count(), 2u);
    Loop.Run(102);  // a little more than 2 s: "Spawner" makes two copies a second
    EXPECT_EQ(count(), 6u);
    SceneObject* const spawner = SceneObject::Find("Spawner");
    spawner->GetComponent<Spawner>()->spawnRate = 10;
    Loop.Run(75);
    // Ten a second for 1.5 s would add 15 to the 6 copies. The bounds ask for only 9 to 12 more,
    // which leaves room for a wait begun at the old rate.
    EXPECT_THAT(count(), AllOf(Ge(15u), Le(18u)));
    int still = 0;
    for (Component* one : SceneObject::FindComponents(Class<Rigidbody>::Info()))
        if (one->Name() == "Seed(Clone)") {
            const float speed = static_cast<Rigidbody*>(one)->Velocity().Length();
            // The copies have the seed's mass of 2, so the limits are 1 / 2 and 3 / 2, the latter
            // from a multiplier of 3, with a little room for rounding. The single copy thrown with
            // a multiplier of 0 stands still.
            if (speed == 0)
                ++still;
            else
                EXPECT_THAT(speed, AllOf(Ge(0.4999f), Le(1.5001f)));
        }
    EXPECT_EQ(still, 1);
    const auto before = count();
    spawner->SetActive(false);
    Loop.Run(100);
    EXPECT_EQ(count(), before);
    EXPECT_THAT(Log.Take(), IsEmpty());
}

TEST_F(DemoScripts, TheGroundGoesOnBeforeThePlayerOnly) {
    // Open puts this text into a table constructor, which takes expressions only, hence the
    // function that is called on the spot.
    Open(R"(
        (function()
            local function ground(tag, z)
                return Object(tag) {LocalPosition = {1, 0, z}, Tag = tag,
                    Object "Trigger" {LocalPosition = {0, 0, -45}, BoxCollider {Size = {5, 5, 2}, IsTrigger = true}, BgTrigger}}
            end
            return {ground("Plane_1", 0), ground("Plane_2", 100),
                Object "Stone" {LocalPosition = {0, 0, 40}, Rigidbody {Velocity = {0, 0, 100}}, SphereCollider},
                Object "Player" {Tag = "Player", LocalPosition = {0, 0, 0}, Rigidbody {Velocity = {0, 0, 50}}, SphereCollider}}
        end)())");
    // The second trigger is at 100 - 45 = 55. The stone covers the 15 units to it in 0.15 s, while
    // the player is only at about 21 after these frames.
    Loop.Run(20);  // the stone has met the second trigger
    EXPECT_EQ(Place("Plane_1").z, 0);
    Loop.Run(50);
    // The player has now passed 55, so the first plane has jumped 200 ahead, beyond the second.
    EXPECT_EQ(Place("Plane_1"), Vector3(1, 0, 200));
    EXPECT_EQ(Place("Plane_2"), Vector3(1, 0, 100));
    for (int i = 0; i < 40; ++i) {
        Loop.Run(50);
        const float z = Place("Player").z, one = Place("Plane_1").z, two = Place("Plane_2").z;
        // Between two planes 100 apart, the nearer one is at most 50 away. If the ground stopped
        // moving on, this distance would grow by 50 in each round.
        EXPECT_LT(std::min(std::fabs(z - one), std::fabs(z - two)), 51) << "there is ground";
        EXPECT_EQ(std::fabs(one - two), 100);
    }
}

TEST_F(DemoScripts, ASliderChangesTime) {
    Open(R"(
        Object "World" {World, Object "Slider" {RectTransform, Slider {Value = 1, OnValueChanged = {{Target = "World", Method = "ChangeTime"}}}}},
        Object "Turning" {LocalRotation = {10, 20, 30}, Rotate})");
    // A plain difference is enough, as the angle starts at 20 and stays below 180 in this test, so
    // it never wraps around.
    const auto turn = [&](int frames) {
        const float before = SceneObject::Find("Turning")->GetTransform().EulerAngles().y;
        Loop.Run(frames);
        return SceneObject::Find("Turning")->GetTransform().EulerAngles().y - before;
    };
    EXPECT_NEAR(turn(50), 100, 0.1);
    SceneObject::Find("Slider")->GetComponent<Slider>()->SetValue(0.25f);
    // Lets the new time scale take hold before the turn is measured.
    Loop.Run();
    EXPECT_NEAR(turn(50), 25, 0.1);
    SceneObject::Find("Slider")->GetComponent<Slider>()->SetValue(0);
    Loop.Run();
    SceneObject::Find("Turning")->GetTransform().SetEulerAngles({});
    // Time stands still here, yet the tilt of 10 degrees must come back: the whole rotation is set
    // again, not just its change.
    Loop.Run();
    EXPECT_NEAR(SceneObject::Find("Turning")->GetTransform().EulerAngles().x, 10, 0.01) << "no other turn lasts";
    // The scale belongs to the static clock and would otherwise outlast this test.
    Clock::SetTimeScale(1);
}

TEST_F(DemoScripts, ThingsForMakersAreSwitchedOffAtTheStart) {
    // The list also names an object that is inactive from the start and the very object that
    // carries the list.
    Open(R"(
        Object "Rules" {DisableGo {ObjectList = {"Sign", "Hidden", "Rules"}}, Object "Sign", Object "Hidden" {Active = false}},
        Object "Stone")");
    EXPECT_EQ(SceneObject::Find("Sign"), nullptr);
    EXPECT_EQ(SceneObject::Find("Rules"), nullptr);
    EXPECT_NE(SceneObject::Find("Stone"), nullptr);
}
