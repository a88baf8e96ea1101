/*
 * Packs a small town written in Lua, loads it into a running scene, and checks where ground is
 * found and how an agent walks on it. The fixture opens the packs, runs a few frames and keeps
 * pointers to the walker and the gate. Tests then give the agent a destination, run frames of 0.05
 * s and read its Transform, while the gate is switched to block or free the way. The expected
 * numbers follow from the town's layout and from a step of 0.2 in each frame. Further tests load
 * altered baked data, search a second scene for ground and pack changed sources again.
 */
#include "engine/base/Files.h"
#include "engine/navigation/NavMesh.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/object/Class.h"
#include "engine/object/FieldJson.h"
#include "engine/object/Scenes.h"
#include "engine/pack/Pack.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/physics/TriggerHandlers.h"
#include "tests/Logged.h"
#include "tests/frame/Witness.h"
#include "tests/pack/PackedContent.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <random>

using testing::HasSubstr;

namespace {

// Ground of 20 x 20 at height 0, with a wall along x = 0 and a closed gate, 4 wide, in the wall's middle. A hill joins the right border
// and rises to 3 at x = 20.
constexpr char Town[] = R"(
return {
    Object "Town" {
        NavMeshSurface,
        Object "Ground" {LocalPosition = {0, -0.5, 0}, BoxCollider {Size = {20, 1, 20}}},
        Object "Wall" {LocalPosition = {0, 1, 6}, LocalScale = {0.4, 2, 8}, BoxCollider},
        Object "Wall" {LocalPosition = {0, 1, -6}, LocalScale = {0.4, 2, 8}, BoxCollider},
        Object "Gate" {LocalPosition = {0, 1, 0}, NavMeshObstacle {Size = {0.4, 2, 4}}},
        Object "Terrace" {LocalPosition = {5, 0.5, -5}, BoxCollider {Size = {4, 1, 4}}},
        Object "Area" {LocalPosition = {5, 0, 5}, SphereCollider {Radius = 3, IsTrigger = true}},
        Object "Hill" {LocalPosition = {20, 0, 0}, MeshCollider {Mesh = "props/Hill"}},
    },
    Object "Walker" {LocalPosition = {-5, 0.3, 0}, NavMeshAgent {Speed = 4, Acceleration = 1000}},
}
)";
// With the object at x = 20, the mesh covers x from 10 to 20 and rises by 0.3 for each unit of x.
// At x = 15 the slope is thus 1.5 high.
constexpr char Hill[] = R"(
return Mesh {Vertices = {{-10, 0, -5}, {-10, 0, 5}, {0, 3, 5}, {0, 3, -5}}, Triangles = {{0, 1, 2, 0, 2, 3}}}
)";

class Walking : public testing::Test {
protected:
    // The scene is in one pack and the hill's mesh in another, so both are open before the scene
    // is loaded. The lookups come after four frames, when the agent has already been put on the
    // ground.
    Walking() : Content({{"scenes/Town.lua", Town}, {"props/Hill.lua", Hill}}) {
        Pack::Open(Content.PackFile("props.vantor3d"));
        Pack::Open(Content.PackFile("town.vantor3d"));
        Scenes::LoadAdditive("Town");
        Loop.Run(4);
        Agent = SceneObject::Find("Walker")->GetComponent<NavMeshAgent>();
        Gate = SceneObject::Find("Gate");
    }
    Vector3 Place() { return Agent->GetTransform().Position(); }
    // Runs frames until the agent has arrived, and returns how many.
    int Arrive() {
        // The limit of 2000 frames, or 100 seconds of game time, lets a walk that never ends fail
        // in the checks that follow, instead of hanging the test.
        int frames = 0;
        for (; Agent->HasPath() && frames < 2000; ++frames)
            Loop.Run();
        return frames;
    }

    // Members are destroyed in reverse order, so the packed content outlives the frame loop. Agent
    // and Gate are plain pointers into the loaded scene and don't own anything.
    PackedContent Content;
    FrameLoop Loop{0.05};
    NavMeshAgent* Agent;
    SceneObject* Gate;
};

TEST_F(Walking, GroundIsFoundNearPointsAndClosedByObstacles) {
    EXPECT_EQ(Content.Messages, "2 of 2 packs written\n");
    // A point 0.9 above the ground is within reach of 1, while one at 1.5 isn't. The nearest
    // ground is straight below, so x stays the same.
    const std::optional<Vector3> ground = NavMesh::Sample({5, 0.9f, 5}, 1);
    ASSERT_TRUE(ground);
    EXPECT_NEAR(ground->y, 0, 0.06);
    EXPECT_FLOAT_EQ(ground->x, 5);
    EXPECT_FALSE(NavMesh::Sample({5, 1.5f, 5}, 1));
    EXPECT_FALSE(NavMesh::Sample({-12, 0, 0}, 1));
    EXPECT_NEAR(NavMesh::Sample({-12, 0, 0}, 10)->x, -9.7, 0.11);  // the ground's border, less the radius of walkers
    // A position that isn't a number finds nothing, but an infinite reach is allowed.
    EXPECT_FALSE(NavMesh::Sample({std::nanf(""), 0, 0}, 10));
    EXPECT_TRUE(NavMesh::Sample({0, 0, 0}, std::numeric_limits<float>::infinity()));
    // The nearest point of a slope isn't straight below. From (15, 2) it is near x = 15.14 at a
    // height of about 1.54, hence the tolerance.
    EXPECT_NEAR(NavMesh::Sample({15, 2, 0}, 1)->y, 1.5, 0.15);  // on the slope
    // Right above the ground, but the edge of the terrace is nearer.
    const std::optional<Vector3> terrace = NavMesh::Sample({2.5f, 1.1f, -5}, 1);
    // The terrace begins at x = 3. Less a walker's radius of 0.3, its top can be stood on from
    // about x = 3.3, which is 0.8 away. The ground below is 1.1 away and out of reach.
    ASSERT_TRUE(terrace);
    EXPECT_NEAR(terrace->y, 1, 0.1);

    // The closed gate takes 0.2 on each side of x = 0, and the walker's radius another 0.3. The
    // nearest ground is then about 0.5 away, beyond the reach of 0.3. Switching the gate has to
    // count at once, as no frame runs in between.
    EXPECT_FALSE(NavMesh::Sample({0, 0, 0}, 0.3f));
    Gate->SetActive(false);
    EXPECT_TRUE(NavMesh::Sample({0, 0, 0}, 0.3f));
    Gate->SetActive(true);
    EXPECT_FALSE(NavMesh::Sample({0, 0, 0}, 0.3f));
}

TEST_F(Walking, AnAgentWalksAtItsSpeedAndArrivesExactly) {
    EXPECT_TRUE(Agent->IsOnNavMesh());
    EXPECT_NEAR(Place().y, 0, 0.06);  // the agent stands on the ground from the beginning
    // Without a path, the destination is the agent's own place and the distance is 0.
    EXPECT_EQ(Agent->RemainingDistance(), 0);
    EXPECT_TRUE(Exactly(Agent->Destination(), Place()));

    ASSERT_TRUE(Agent->SetDestination({-5, 0, 4}));
    EXPECT_NEAR(Agent->RemainingDistance(), 4, 1e-3);
    // An acceleration of 1000 allows a change of speed by 50 within one frame, so the agent has
    // its full speed of 4 from the first frame on. Five frames of 0.05 s then make exactly 1.
    Loop.Run(5);  // a quarter of a second, at a speed of 4
    EXPECT_NEAR(Place().z, 1, 1e-3);
    EXPECT_NEAR(Agent->RemainingDistance(), 3, 1e-3);
    EXPECT_NEAR(Agent->GetTransform().Forward().z, 1, 1e-3);
    // The remaining 3 take 15 steps of 0.2. Rounding may add or save a frame. The last step has to
    // end on the destination and not beyond it.
    EXPECT_NEAR(Arrive(), 15, 1);
    EXPECT_FLOAT_EQ(Place().z, 4);
    EXPECT_EQ(Agent->RemainingDistance(), 0);
    EXPECT_TRUE(Exactly(Agent->Destination(), Vector3{-5, 0, 4}));

    Agent->GetTransform().SetHasChanged(false);
    Loop.Run(5);
    EXPECT_FALSE(Agent->GetTransform().HasChanged());  // an agent that stands doesn't write to its Transform
}

TEST_F(Walking, AnAgentStopsOnceItIsNearerThanItsStoppingDistance) {
    Agent->SetStoppingDistance(1.5f);
    ASSERT_TRUE(Agent->SetDestination({-5, 0, 4}));
    float before = Agent->RemainingDistance();
    // The distance is read before each frame, so `before` ends up as the last one at which the
    // agent still had a path. In steps of 0.2 it goes from 4 down to 1.6 and then to 1.4, where
    // the agent stops. An agent that stops at once can't get nearer than about 1.3.
    for (; Agent->HasPath(); Loop.Run())
        before = Agent->RemainingDistance();
    EXPECT_GE(before, 1.5f);
    EXPECT_LT(4 - Place().z, 1.5f);
    EXPECT_GT(4 - Place().z, 1.29f);
    EXPECT_EQ(Agent->RemainingDistance(), 0);  // so that scripts can compare it with the stopping distance by < or by <=
}

TEST_F(Walking, AGateThatOpensOrClosesChangesTheWay) {
    NavMeshPath path;
    // The result is false when the way doesn't reach the target, but the path is still filled with
    // the part that can be walked. It ends 0.5 before the middle of the gate: half its thickness
    // of 0.4 plus the radius of 0.3.
    EXPECT_FALSE(Agent->CalculatePath({5, 0, 0}, path));
    ASSERT_FALSE(path.Corners.empty());
    EXPECT_NEAR(path.Corners.back().x, -0.5, 0.11);  // as near as it gets
    EXPECT_NEAR(path.Corners.back().z, 0, 0.01);
    Gate->SetActive(false);
    // The same path object is used again, so the new corners have to replace the old ones.
    EXPECT_TRUE(Agent->CalculatePath({5, 0, 0}, path));
    EXPECT_TRUE(Exactly(path.Corners.front(), Place()));
    EXPECT_FLOAT_EQ(path.Corners.back().x, 5);

    ASSERT_TRUE(Agent->SetDestination({5, 0, 0}));
    // Ten frames bring the agent to about x = -3. The gate then closes ahead of it, and the way it
    // already has must be cut short.
    Loop.Run(10);
    Gate->SetActive(true);
    Arrive();
    EXPECT_NEAR(Place().x, -0.5, 0.11);  // in front of the gate
    EXPECT_NEAR(Place().z, 0, 0.01);
    Gate->SetActive(false);
    ASSERT_TRUE(Agent->SetDestination({5, 0, 0}));
    // With steps of 0.2, the loop ends with the agent between x = 0 and 0.2, where the closing
    // gate takes the ground from under it.
    while (Place().x < 0)
        Loop.Run();
    Gate->SetActive(true);  // the agent stands right in the gate, and walks out
    Arrive();
    EXPECT_FLOAT_EQ(Place().x, 5);
}

TEST_F(Walking, WhoAsksForTheSameWayInEveryFrameGetsWhatIsTrueNow) {
    // Asking again in each frame must neither hold up the agent nor keep an outdated way alive.
    // SetDestination returns true even while the gate is closed, as the agent can still go part of
    // the way, whereas CalculatePath returns false for it.
    const auto ask = [&](int frames) {
        for (int i = 0; i < frames; ++i, Loop.Run())
            ASSERT_TRUE(Agent->SetDestination({5, 0, 0}));
    };
    // 40 frames allow for a walk of 8, more than the 4.5 to the gate. The walk of 10 after the
    // warp takes 50 of its 60 frames.
    ask(40);
    EXPECT_NEAR(Place().x, -0.5, 0.11);  // in front of the gate
    Gate->SetActive(false);
    ask(60);
    EXPECT_FLOAT_EQ(Place().x, 5);
    Agent->Warp({-5, 0, 0});
    ask(60);
    EXPECT_FLOAT_EQ(Place().x, 5);
}

TEST_F(Walking, AnAgentGoesUpTheHill) {
    // The start is on the flat ground, 1 before the hill begins, so the way has to cross from the
    // box onto the mesh.
    Agent->Warp({9, 0, 2});
    ASSERT_TRUE(Agent->SetDestination({18, 2.4f, 0}));
    while (Place().x < 15)
        Loop.Run();
    EXPECT_NEAR(Place().y, (Place().x - 10) * 0.3f, 0.2);
    Arrive();
    EXPECT_NEAR(Place().x, 18, 0.01);
    EXPECT_NEAR(Place().y, 2.4, 0.2);
}

TEST_F(Walking, WhoMovesTheObjectTakesTheAgentAlong) {
    // Writing to the Transform directly is allowed. The agent goes on from the new place instead
    // of pulling the object back.
    Agent->GetTransform().SetPosition({-5, 0, -5});
    Loop.Run(3);
    EXPECT_TRUE(Exactly(Place(), Vector3{-5, 0, -5}));
    EXPECT_TRUE(Agent->IsOnNavMesh());
    ASSERT_TRUE(Agent->SetDestination({-5, 0, 0}));
    Agent->GetTransform().SetPosition({-5, 0, 5});
    // The distance follows the new place at once, without a frame in between: from z = 5 to z = 0.
    EXPECT_NEAR(Agent->RemainingDistance(), 5, 0.01);
    Agent->GetTransform().SetPosition({-5, 50, 5});
    EXPECT_FALSE(Agent->IsOnNavMesh());
    // Away from the ground the distance is infinite rather than 0, so a comparison with the
    // stopping distance doesn't look like an arrival.
    EXPECT_EQ(Agent->RemainingDistance(), std::numeric_limits<float>::infinity());
    EXPECT_FALSE(Agent->SetDestination({-5, 0, 0}));
    Loop.Run(3);
    EXPECT_FLOAT_EQ(Place().y, 50);
}

TEST_F(Walking, WarpsStepsAndStops) {
    ASSERT_TRUE(Agent->SetDestination({-5, 0, 5}));
    // Stop holds the agent but doesn't drop its destination. A new destination doesn't lift the
    // stop either.
    Agent->Stop();
    Loop.Run(3);
    EXPECT_NEAR(Place().z, 0, 1e-3);
    EXPECT_TRUE(Agent->SetDestination({-5, 0, -5}));  // also waits for Resume
    Loop.Run(3);
    EXPECT_NEAR(Place().z, 0, 1e-3);
    Agent->Resume();
    // Three steps of 0.2 lead to z = -0.6, towards the destination that was set last.
    Loop.Run(3);
    EXPECT_LT(Place().z, -0.5f);

    Agent->Stop();
    // A warp sets the agent down on the ground below the point, and ends both its path and its
    // stop.
    EXPECT_TRUE(Agent->Warp({-3, 0.8f, 3}));
    EXPECT_NEAR(Place().y, 0, 0.06);
    EXPECT_FALSE(Agent->HasPath());
    EXPECT_FALSE(Agent->IsStopped());
    EXPECT_TRUE(Exactly(Agent->Destination(), Place()));

    // Move stays on the ground: the step of 100 ends 0.5 before the middle of the wall.
    Agent->Move({100, 0, 0});
    EXPECT_NEAR(Place().x, -0.5, 0.11);  // up to the wall
    Agent->Move({-1, 0, 0});
    EXPECT_NEAR(Place().x, -1.5, 0.11);

    // Without ground nearby, Warp returns false but still puts the object at the given place.
    EXPECT_FALSE(Agent->Warp({-3, 7, 3}));
    EXPECT_TRUE(Exactly(Place(), Vector3{-3, 7, 3}));
    EXPECT_FALSE(Agent->IsOnNavMesh());

    Agent->SetEnabled(false);
    Agent->GetTransform().SetPosition({-3, 0, 3});
    // While it is disabled, the agent leaves the object where the Transform put it. Enabling it
    // finds the ground again without a frame.
    EXPECT_FALSE(Agent->Warp({0, 0, 0}));
    EXPECT_FALSE(Agent->SetDestination({-3, 0, 0}));
    Agent->Move({1, 0, 0});
    EXPECT_TRUE(Exactly(Place(), Vector3{-3, 0, 3}));
    Agent->SetEnabled(true);
    EXPECT_TRUE(Agent->IsOnNavMesh());
}

// Notes which areas it walks into and out of.
class Visitor : public Behaviour, public TriggerEnterHandler, public TriggerExitHandler {
public:
    void OnTriggerEnter(Collider& other) override { See("enters " + other.Name()); }
    void OnTriggerExit(Collider& other) override { See("leaves " + other.Name()); }

private:
    static const Class<Visitor> s_Class;
};
const Class<Visitor> Visitor::s_Class("TestVisitor", [](Builder<Visitor>& c) { c.Base<Behaviour>(); });

TEST_F(Walking, AWalkerEntersAndLeavesAreas) {
    SceneObject& walker = Agent->GetSceneObject();
    walker.AddComponent<Visitor>();
    // The walker is moved by its agent, and its body is there to touch the area. The body is
    // therefore frozen, and the capsule is a trigger that pushes nothing.
    walker.AddComponent<Rigidbody>()->SetFrozen(true);
    auto* const body = walker.AddComponent<CapsuleCollider>();
    body->SetIsTrigger(true);
    body->SetCenter({0, 1.2f, 0});
    Agent->Warp({1, 0, 5});
    Loop.Run(2);
    // Drops what was noted during the set-up, so that the list below holds the events of the walk
    // alone.
    Seen();
    ASSERT_TRUE(Agent->SetDestination({9, 0, 5}));
    const int start = Clock::FrameCount();
    Arrive();
    // The agent moves by 0.2 in each frame. Its capsule touches the area within 3.5 of the area's middle, or a little less, as the
    // capsule is above the ground.
    const std::vector<std::string> seen = Seen();
    ASSERT_EQ(seen.size(), 2u);
    EXPECT_THAT(seen[0], HasSubstr("enters Area"));
    EXPECT_THAT(seen[1], HasSubstr("leaves Area"));
    // The walk begins 4 before the area's middle. Touching at 3.5 takes about 3 steps of 0.2, and
    // leaving 3.5 behind the middle, after 7.5, takes about 38. Each note begins with the number
    // of its frame.
    EXPECT_NEAR(std::stoi(seen[0]) - start, 4, 2);
    EXPECT_NEAR(std::stoi(seen[1]) - start, 38, 2);
}

TEST_F(Walking, DamagedGroundIsNoDanger) {
    auto* const sound = SceneObject::Find("Town")->GetComponent<NavMeshSurface>();
    const Json whole = FieldJson::Write(*sound);
    // Without the sound surface there is no ground left, so what the agent finds below comes from
    // the damaged copy.
    sound->SetEnabled(false);
    EXPECT_FALSE(NavMesh::Sample({5, 0, 5}, 1));

    // The fixed seed gives the same damage in each run.
    std::mt19937 random(7);
    constexpr std::int64_t Odd[] = {-1, 0, 1, 3, 7, 62, 63, 200, 255, 256, 0x7FFF, 0x8000, 0xFFFF, 0x10000, 0x7FFFFFFF, -0x80000000LL};
    const Logged logged;
    for (int round = 0; round < 1500; ++round) {
        const std::span<const JsonMember> fields = whole["Baked"].Members();
        const JsonMember& field = fields[random() % fields.size()];
        // Empty arrays are ruled out before the first element is read. A skipped field still uses
        // up its round.
        if (!field.Value.IsArray() || field.Name == "Obstacles" || !field.Value.Count() || field.Value[0].IsObject())
            continue;
        Json changed = Json::Array();
        // One time in ten the array is cut off at `place`. Otherwise it keeps its length and gets
        // an odd value there. Of 8 values with place 5, either the first 5 remain, or all 8 with
        // the one at index 5 replaced.
        const std::size_t place = random() % field.Value.Count(), cut = random() % 10 ? field.Value.Count() : place;
        for (std::size_t i = 0; i < cut; ++i)
            changed.Add(i == place ? Json(Odd[random() % std::size(Odd)]) : field.Value[i]);
        SceneObject* const object = SceneObject::Create("Damaged");
        auto* const surface = object->AddComponent<NavMeshSurface>();
        // The whole data is read first, and then one changed field over it, so the other fields
        // stay sound and the damage is in one array.
        FieldJson::Read(whole, *surface);
        FieldJson::Read(Json::Object().Set("Baked", Json::Object().Set(field.Name, changed)), *surface);
        surface->SetEnabled(true);
        NavMeshPath path;
        // The results don't matter here. These calls just have to search and cross the damaged
        // ground without a crash.
        Agent->Warp({-5, 0, 0});
        Agent->CalculatePath({18, 2, 0}, path);
        Agent->Move({3, 0, 3});
        DestroyNow(object);
    }
    // Harmless changes may go unreported, but many have to be noticed. The object's name has a
    // capital D and doesn't match the search.
    EXPECT_GT(std::ranges::count_if(logged.Lines, [](const std::string& line) { return line.find("damaged") != line.npos; }), 100);
}

// Solid things can have ground on top, but none inside, however large they are. The floor of a house with walls and a roof is ground.
TEST(Ground, IsNowhereInsideOfSolidThings) {
    const PackedContent content({{"scenes/Yard.lua", R"(
        local function box(at, size, turn) return Object "Box" {LocalPosition = at, LocalRotation = {0, turn or 0, 0}, BoxCollider {Size = size}} end
        return {Object "Yard" {
            NavMeshSurface, box({0, -0.5, 0}, {40, 1, 40}), box({-10, 1.5, 0}, {6, 3, 4}, 30),
            Object "Ball" {LocalScale = {-1, 1, 1}, SphereCollider {Radius = 4}},
            box({8, 1.5, 0}, {0.2, 3, 6}), box({14, 1.5, 0}, {0.2, 3, 6}), box({11, 3, 0}, {6, 0.2, 6}),
        }})"}});
    Pack::Open(content.PackFile("yard.vantor3d"));
    FrameLoop loop(0.05);
    Scenes::LoadAdditive("Yard");
    loop.Run(2);
    // The box's sides are at least 2 away from its middle and its top is 3 above, so a reach of 1
    // could find nothing but ground inside of it.
    EXPECT_FALSE(NavMesh::Sample({-10, 0, 0}, 1));
    EXPECT_FALSE(NavMesh::Sample({-12, 0, 1}, 0.5f)) << "it is turned";
    // The ball is mirrored by a negative scale, which must not turn its inside out. Its surface is
    // 4 away.
    EXPECT_FALSE(NavMesh::Sample({0, 0, 0}, 2));
    EXPECT_TRUE(NavMesh::Sample({-10, 3, 0}, 0.5f));
    EXPECT_TRUE(NavMesh::Sample({-7, 0, 3}, 0.5f));
    // The house consists of separate boxes with air between them. Its floor is under a roof, yet
    // not inside of anything solid.
    EXPECT_TRUE(NavMesh::Sample({11, 0, 0}, 0.5f));
}

TEST_F(Walking, PackingIsRepeatableAndTellsWhatIsWrong) {
    const std::string file = Content.PackFile("town.vantor3d"), before = Files::ReadBytes(file);
    // Without this file the packs are made anew, and the same sources have to give the same bytes.
    // The run after that finds nothing to write.
    Files::Delete(Content.Out() + "/.omni-pack");
    EXPECT_TRUE(Content.Pack());
    EXPECT_EQ(Files::ReadBytes(file), before);
    EXPECT_TRUE(Content.Pack());
    EXPECT_EQ(Content.Messages, "0 of 2 packs written\n");
    // The hill's mesh is in another pack, but belongs to the town's ground: so both packs are written again.
    Content.Write("props/Hill.lua", "return Mesh {Vertices = {{-10, 0, -5}, {-10, 0, 5}, {0, 1, 5}}, Triangles = {{0, 1, 2}}}");
    EXPECT_TRUE(Content.Pack());
    EXPECT_EQ(Content.Messages, "2 of 2 packs written\n");
    // The town's pack changes although its own source is the same, as the ground is baked from the
    // hill's mesh too.
    EXPECT_NE(Files::ReadBytes(file), before);

    // The line breaks matter: the errors have to name the line of the surface here, and the line
    // of the collider's Size in the next source.
    Content.Write("scenes/Town.lua", "return {\n  Object 'Town' {\n    NavMeshSurface {}}}");
    EXPECT_FALSE(Content.Pack());
    EXPECT_THAT(Content.Messages, HasSubstr("scenes/Town.lua:3: there is no ground"));
    Content.Write("scenes/Town.lua", "return {Object 'Town' {NavMeshSurface,\n BoxCollider {Size = 'x'}}}");
    EXPECT_FALSE(Content.Pack());
    EXPECT_THAT(Content.Messages, HasSubstr("scenes/Town.lua:2: Size is 3 numbers"));
}

}  // namespace
