/*
 * Runs a text label through frames of a quarter second and checks that what it draws follows the
 * scaled game time and disappears with its object.
 */
#include "engine/controls/ImmediateGui.h"
#include "engine/object/Class.h"
#include "tests/frame/Witness.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

TEST(ClockLabel, ShowsTheGamesTime) {
    FrameLoop loop(0.25);
    SceneObject* const object = SceneObject::Create("Clock");
    object->AddComponent(*ClassInfo::Find("Clock"));
    loop.RunTo(4);
    EXPECT_THAT(ImmediateGui::Texts(), ElementsAre("0.75"));
    Clock::SetTimeScale(2);
    loop.Run(2);
    // Two frames of 0.25 seconds at double speed add 1 to 0.75.
    EXPECT_THAT(ImmediateGui::Texts(), ElementsAre("1.75"));
    Clock::SetTimeScale(0);
    loop.Run(2);
    EXPECT_THAT(ImmediateGui::Texts(), ElementsAre("1.75"));
    object->SetActive(false);
    loop.Run();
    EXPECT_THAT(ImmediateGui::Texts(), IsEmpty());
}
