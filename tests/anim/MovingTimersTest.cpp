/*
 * Moves timers by hand in steps of 0.25 s and compares the position or material value after each
 * step with a table. Steps runs a timer until it says it is finished, so the number of values is
 * checked along with the values. Further cases take away the goal, the moved object or the
 * renderer while a timer still needs it.
 */
#include "client/anim/LinearMoveTimer.h"
#include "client/anim/MaterialTimer.h"
#include "engine/draw/Shader.h"
#include "engine/model/MeshRenderer.h"
#include "engine/object/Class.h"
#include "engine/object/Errors.h"
#include "engine/object/SceneObject.h"
#include "tests/Print.h"
#include "tests/frame/Witness.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::FloatNear;
using testing::Pointwise;

namespace {

// The first update shows the starting value, so a life of 1 s gives five values: at 0, 0.25, 0.5,
// 0.75 and 1.
std::vector<float> Steps(Timer& timer, const std::function<float()>& look) {
    std::vector<float> seen;
    while (!timer.IsFinish()) {
        timer.Update(0.25f);
        seen.push_back(look());
    }
    return seen;
}

}  // namespace

TEST(LinearMoveTimer, ReachesItsGoalInTime) {
    const FrameLoop loop;
    const struct {
        float Seconds, Power;
        std::vector<float> Way;
    } cases[] = {{1, 0, {0, 0.25f, 0.5f, 0.75f, 1}}, {1, 2, {0, 0.0625f, 0.296875f, 0.736328f, 1}}, {0, 0, {1, 1, 1, 1, 1}}};
    for (const auto& [seconds, power, way] : cases) {
        SceneObject* const ball = SceneObject::Create("Ball");
        LinearMoveTimer timer(0, 1, seconds, ball, nullptr, {1, 2, 3}, power, true, false, true);
        EXPECT_THAT(Steps(timer, [&] { return ball->GetTransform().Position().x; }), Pointwise(FloatNear(1e-5f), way)) << power;
        EXPECT_EQ(ball->GetTransform().Position(), Vector3(1, 2, 3));
        DestroyNow(ball);
    }
}

TEST(LinearMoveTimer, AimsBesideWhatItFollows) {
    const FrameLoop loop;
    SceneObject* const ball = SceneObject::Create("Ball");
    Ref<SceneObject> goal = SceneObject::Create("Goal");
    goal->GetTransform().SetEulerAngles({0, 90, 0});
    goal->GetTransform().SetLocalScale({0, 2, 2});
    const struct {
        bool Follows, IsLocal;
        Vector3 End;
    } cases[] = {{false, true, {1, 0, 0}}, {false, false, {0, 0, 1}}, {true, true, {1, 5, 0}}, {true, false, {0, 5, 1}}};
    for (const auto& [follows, isLocal, end] : cases) {
        goal->GetTransform().SetPosition({});
        LinearMoveTimer timer(0, 1, 0.5f, ball, goal.Get(), {0, 0, 1}, 0, false, follows, isLocal);
        timer.Update(0.25f);
        goal->GetTransform().SetPosition({0, 5, 0});
        Steps(timer, [] { return 0; });
        EXPECT_EQ(ball->GetTransform().Position(), end) << follows << isLocal;
    }
    // With the goal gone before the first update, the offset itself becomes the place to go to.
    // Without the ball there is nothing to move, and the update throws.
    LinearMoveTimer timer(0, 1, 0, ball, goal.Get(), {0, 7, 0}, 0, false, true, false);
    DestroyNow(goal.Get());
    timer.Update(0.25f);
    EXPECT_EQ(ball->GetTransform().Position(), Vector3(0, 7, 0)) << "where there was no goal any more";
    DestroyNow(ball);
    EXPECT_THROW(timer.Update(0.25f), MissingReference);
}

TEST(MaterialTimer, LeavesTheLastValue) {
    const FrameLoop loop;
    SceneObject* const stone = SceneObject::Create("Stone");
    auto* const renderer = stone->AddComponent<MeshRenderer>();
    Material* const shared = new Material(Shader::Find("UI/Transition"));
    renderer->SetSharedMaterial(shared);
    for (const auto& [seconds, values] : {std::pair{1.0f, std::vector{2.0f, 2.5f, 3.0f, 3.5f, 4.0f}}, {0.0f, std::vector(5, 4.0f)}}) {
        MaterialTimer number(0, 1, seconds, stone, "_Progress", 2, 4);
        // Quarters and halves are exact in binary, so these values can be compared without a
        // tolerance.
        EXPECT_EQ(Steps(number, [&] { return renderer->OwnMaterial()->GetFloat("_Progress"); }), values);
        MaterialTimer vector(0, 1, seconds, stone, "_Color", {0, 2, 0, 0}, {0, 4, 0, 0});
        EXPECT_EQ(Steps(vector, [&] { return renderer->OwnMaterial()->GetVector("_Color").y; }), values);
    }
    EXPECT_EQ(shared->GetFloat("_Progress"), 0) << "others that share it keep their look";
    DestroyNow(renderer);
    // A timer can be made for an object without a renderer. The failure comes with the first
    // update.
    MaterialTimer lost(0, 1, 1, stone, "_Progress", 2, 4);
    EXPECT_THROW(lost.Update(0.25f), MissingReference);
    DestroyNow(stone);
}
