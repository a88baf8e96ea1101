#include "client/demos/TestScript2.h"
#include "engine/base/Random.h"
#include "engine/device/Memory.h"
#include "engine/draw/DebugLines.h"
#include "engine/object/Class.h"
#include "tests/Fuzz.h"
#include "tests/Logged.h"
#include "tests/frame/Witness.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>

namespace {

// Makes 60 objects that wander about. They start on a spiral: if four of them were on one circle, Voronoi cells might be missing in the
// first frame.
SceneObject* MakeWanderers() {
    SceneObject* const scene = SceneObject::Create("Wanderers");
    auto* const script = scene->AddComponent<TestScript2>();
    for (int i = 0; i < 60; ++i) {
        SceneObject* const one = SceneObject::Create("Wanderer");
        one->SetParent(scene);
        const float angle = static_cast<float>(i) * 2.4f, way = 5 * std::sqrt(static_cast<float>(i));
        one->GetTransform().SetPosition({std::sin(angle) * way, std::cos(angle) * way});
        script->movingObjects.push_back(one);
    }
    return scene;
}

std::vector<Vector3> Places(const SceneObject& scene) {
    std::vector<Vector3> places;
    for (int i = 0; i < scene.ChildCount(); ++i)
        places.push_back(scene.Child(i)->GetTransform().Position());
    return places;
}

// Whether the two places that are nearest to the middle of the line are equally far from it.
bool IsBetweenTwo(const DebugLines::Line& line, const std::vector<Vector3>& places) {
    const Vector3 middle = (line.From + line.To) * 0.5f;
    std::vector<float> ways;
    for (const Vector3& place : places)
        ways.push_back(Distance(place, middle));
    std::ranges::partial_sort(ways, ways.begin() + 2);
    return ways[1] - ways[0] < 0.1f;
}

}  // namespace

// OMNI_FUZZ_ROUNDS is the number of frames: 200000 are almost an hour of game time.
TEST(MovingSites, LinesFollowThemForEver) {
    FrameLoop loop(1.0 / 60);
    Random::Seed(static_cast<std::uint64_t>(FuzzSetting("OMNI_FUZZ_SEED", 1)));
    Logged errors(Log::Level::Warning);
    SceneObject* scene = MakeWanderers();
    loop.Run();
    std::vector<Vector3> before = Places(*scene);
    std::uint64_t memory = 0;
    int all = 0, wrong = 0;
    for (int frame = 1, last = FuzzSetting("OMNI_FUZZ_ROUNDS", 4000); frame <= last; ++frame) {
        if (frame % 3000 == 0) {  // about now, the first object reaches the end of its path
            DestroyNow(scene);
            scene = MakeWanderers();
            loop.Run();
            before = Places(*scene);
        }
        loop.Run();
        const std::vector<DebugLines::Line>& lines = DebugLines::OfFrame();
        int seen = 0;
        for (std::size_t i = static_cast<std::size_t>(frame) % 7; i < lines.size(); i += 7) {
            if (lines[i].From.Length() + lines[i].To.Length() > 300)
                continue;  // so far out, floats are too inexact for IsBetweenTwo
            ++seen;
            ++all;
            wrong += !IsBetweenTwo(lines[i], before);
        }
        ASSERT_GE(seen, 10) << "in frame " << frame;
        before = Places(*scene);
        if (frame == 1000)
            memory = Memory::HeapUsed();
    }
    EXPECT_LT(wrong, all / 200) << "only beside the highest one, where all that are nearly as high count as a row";
    EXPECT_LT(Memory::HeapUsed(), memory + 300'000);
    EXPECT_THAT(errors.Take(), testing::IsEmpty());
}

// The objects' paths end at whole coordinates, where four objects may stay on one circle. Their cells have to be drawn all the same.
TEST(MovingSites, KeepTheirCellsWhereTheyStopAtLast) {
    FrameLoop loop(0.3);  // at this time scale, each frame leads to the next point of a path
    Clock::SetTimeScale(100);
    Logged errors(Log::Level::Warning);
    for (int seed = 1; seed <= 20; ++seed) {
        Random::Seed(static_cast<std::uint64_t>(seed));
        SceneObject* const scene = MakeWanderers();
        loop.Run(12);
        const std::vector<Vector3> places = Places(*scene);
        loop.Run();
        ASSERT_EQ(Places(*scene), places);
        EXPECT_GT(DebugLines::OfFrame().size(), 250u) << "with seed " << seed;
        DestroyNow(scene);
    }
    EXPECT_THAT(errors.Take(), testing::IsEmpty());
}

TEST(MovingSites, ThoseThatMeetOrGoLeaveTheOthersTheirCells) {
    FrameLoop loop(1.0 / 60);
    Random::Seed(3);
    Logged errors(Log::Level::Warning);
    SceneObject* const scene = MakeWanderers();
    for (int i = 0; i < 60; ++i)
        scene->Child(i)->GetTransform().SetPosition({static_cast<float>(i / 2), static_cast<float>(i / 2 * 7 % 11)});  // two at a place
    loop.Run();
    EXPECT_LT(DebugLines::OfFrame().size(), 200u);
    loop.Run();
    const std::size_t all = DebugLines::OfFrame().size();
    EXPECT_GT(all, 250u) << "now they are apart";
    for (int left = 59; left >= 0; --left) {
        DestroyNow(scene->Child(left / 2));
        loop.Run(2);
        EXPECT_LE(DebugLines::OfFrame().size(), static_cast<std::size_t>(6 * left));
    }
    EXPECT_THAT(errors.Take(), testing::IsEmpty());
}
