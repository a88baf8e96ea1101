/*
 * Checks that the drawing size follows the measured frame rate, by playing seconds of slow or fast
 * frames and comparing the size of the screen. The fixture owns a frame loop and one
 * DynamicResolution component. Play supplies the frames it measures, and SceneChange is the moment
 * at which the default mode applies a new size.
 */
#include "client/config/device/DynamicResolution.h"

#include "engine/device/Screen.h"
#include "engine/object/Class.h"
#include "engine/ui/Text.h"
#include "tests/frame/Witness.h"

#include <gmock/gmock.h>

using testing::HasSubstr;
using testing::StartsWith;

namespace {

// Frames as slow or fast as a test wants them, on a screen of 1334 x 750.
class DynamicResolutions : public testing::Test {
protected:
    // The loop is a member and so exists before this body runs. The largest size is set before the
    // component is created, so that it starts from 1334 x 750.
    DynamicResolutions() : m_Loop(Slow) {
        DynamicResolution::SetMaxSize(1334, 750);
        Tool = SceneObject::Create("Resolution")->AddComponent<DynamicResolution>();
    }
    void Play(double frameSeconds, double seconds) {
        Clock::SetFixedFrameTime(frameSeconds);
        // Adding 0.5 rounds to the nearest whole frame, since the division may land just below it:
        // 10 seconds of Slow are 200 frames.
        m_Loop.Run(static_cast<int>(seconds / frameSeconds + 0.5));
    }
    static std::string Size() { return ToText(Screen::Width()) + "x" + ToText(Screen::Height()); }

    // Seconds per frame, so 20 and 80 frames per second.
    static constexpr double Slow = 1.0 / 20, Fast = 1.0 / 80;
    DynamicResolution* Tool;

private:
    FrameLoop m_Loop;
};

}  // namespace

TEST_F(DynamicResolutions, ASlowSceneGivesTheNextOneFewerPixels) {
    Play(Slow, 10);
    EXPECT_EQ(Size(), "1334x750") << "not in the middle of a scene";
    EXPECT_TRUE(DynamicResolution::IsResized());
    Tool->SceneChange();
    // The first step takes the width to about 0.82 of the full size, and the second to about 0.75.
    EXPECT_EQ(Size(), "1093x615") << "one step, however long the scene was";
    Play(Slow, 10);
    Tool->SceneChange();
    EXPECT_EQ(Size(), "1005x565") << "later steps are smaller";
    Play(Fast, 10);
    Tool->SceneChange();
    EXPECT_EQ(Size(), "1105x621") << "and back";
}

TEST_F(DynamicResolutions, StepsGoOnWithinTheirBoundsWhenAllowed) {
    // These three settings let the size change repeatedly within a scene, judged by something
    // other than the average of the whole scene.
    Tool->InvokeRecursively = -1;
    Tool->OnlyOnSceneChange = false;
    Tool->BasedOnSceneAvg = false;
    Play(Slow, 2.5);
    EXPECT_EQ(Size(), "1093x615");
    Play(Slow, 20);
    // The lower bound is about 0.69 of the full size, and twenty more slow seconds don't go below
    // it.
    EXPECT_EQ(Size(), "920x517");
    Play(1.0 / 40, 10);
    EXPECT_EQ(Size(), "920x517") << "fast enough, but not for more";
    // Once stopped, even fast frames change nothing until SceneChange sets the component going
    // again.
    Tool->Stop();
    Play(Fast, 10);
    EXPECT_EQ(Size(), "920x517");
    Tool->SceneChange();
    Play(Fast, 20);
    EXPECT_EQ(Size(), "1334x750");
}

TEST_F(DynamicResolutions, AStaticOneOnlyBeginsSmaller) {
    Tool->StaticResolution = true;
    // 1334 * 0.8 = 1067.2, cut to 1067, and 750 * 0.8 = 600. The slow frames have no further
    // effect.
    Tool->StartingRatioOverride = 0.8f;
    Play(Slow, 10);
    EXPECT_EQ(Size(), "1067x600");
    Tool->SceneChange();
    EXPECT_EQ(Size(), "1334x750") << "the smaller size was for the start";
}

TEST_F(DynamicResolutions, ShowsWhatItDoesAndGoesWithItsObject) {
    SceneObject* const above = SceneObject::Create("Above");
    Tool->GetSceneObject().SetParent(above);
    Text* const text = Tool->GetSceneObject().AddComponent<Text>();
    Tool->EnableText = true;
    Play(Slow, 0.1);
    EXPECT_THAT(text->GetText(), StartsWith("0 FPS - 0 Avg FPS\nResolution at next refresh: 1334x750\nOriginal resolution: 1334x750\n"
                                            "Current res and modifier: 1334x750 * 1\nMode: only at scene change "));
    Play(Slow, 1);
    EXPECT_THAT(text->GetText(), HasSubstr(" 1 times\n      based on scene average"));
    EXPECT_EQ(DynamicResolution::Inst(), Tool);
    // A Ref turns false once its object is destroyed, whereas the plain pointer would dangle.
    const Ref<SceneObject> object = above;
    Tool->Destroy();
    EXPECT_EQ(DynamicResolution::Inst(), nullptr);
    // Inst is cleared at once, but the objects go while frames run. The parent goes too, not just
    // the object that holds the component.
    Play(Slow, 0.1);
    EXPECT_FALSE(object);
}
