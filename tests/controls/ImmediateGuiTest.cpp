/*
 * Checks a GUI that is made anew by calls in OnGui instead of by objects. Panel makes a label and
 * some buttons and passes the name of a pressed button to See. The tests feed a finger, run frames
 * so that OnGui is called again, and then look at the record, at the texts shown, or at the pixels
 * of the screen.
 */
#include "engine/controls/ImmediateGui.h"
#include "engine/device/Screen.h"
#include "engine/draw/Texture2D.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Class.h"
#include "tests/frame/Witness.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

namespace {

// Next covers x from 100 to 300 and y from 60 to 140, counted from the top left. Behind lies
// wholly inside it and comes later, so it shows which of two overlapping buttons gets the finger.
class Panel : public Behaviour, public ImmediateGuiHook {
public:
    int Count = 0;

    void OnGui(ImmediateGui& gui) override {
        // The label comes before the button that raises Count, so a press shows in the label when
        // OnGui is called the next time.
        gui.Label({10, 200, 300, 50}, "count " + std::to_string(Count), 30, {0, 1, 1, 1});
        if (gui.Button({100, 60, 200, 80}, "Next"))
            ++Count, See("next");
        if (gui.Button({150, 60, 50, 50}, "Behind"))
            See("behind");
        for (const char* name : {"Normal", "Smile"})
            if (gui.Button(name))
                See(name);
    }

private:
    static const Class<Panel> s_Class;
};
const Class<Panel> Panel::s_Class("Test.Panel", [](Builder<Panel>& c) { c.Base<Behaviour>(); });

class ImmediateGuiTest : public testing::Test {
protected:
    // Members are initialized before this body runs, so Panel exists already and takes part in
    // this frame.
    ImmediateGuiTest() { Loop.Run(); }

    // Converts a position from the top left of the screen to one from the bottom left, which InputFeed needs.
    static Vector2 At(float x, float y) { return {x, static_cast<float>(Screen::Height()) - y}; }
    std::vector<std::string> Tap(Vector2 from, Vector2 to) {
        InputFeed::FingerDown(1, from);
        Loop.Run(2);
        InputFeed::FingerUp(1, to);
        Loop.Run(2);
        return Happened();
    }

    FrameLoop Loop;
    Panel* Shown = SceneObject::Create("Panel")->AddComponent<Panel>();
};

}  // namespace

TEST_F(ImmediateGuiTest, ButtonsArePressedOnceByAFingerThatStaysOnThem) {
    EXPECT_THAT(ImmediateGui::Texts(), ElementsAre("count 0", "Next", "Behind", "Normal", "Smile"));
    // Two opposite corners of Next, one unit inside. The finger may move as long as it is lifted
    // on the button where it went down.
    EXPECT_THAT(Tap(At(101, 61), At(299, 139)), ElementsAre("next"));
    EXPECT_EQ(ImmediateGui::Texts()[0], "count 1");
    EXPECT_THAT(Tap(At(160, 70), At(160, 70)), ElementsAre("next"));  // where buttons overlap, only the first one is pressed
    // Next ends at 140. First the finger leaves the button before it is lifted, then it comes onto
    // it from outside, and neither is a press.
    EXPECT_THAT(Tap(At(120, 70), At(120, 150)), IsEmpty());
    EXPECT_THAT(Tap(At(120, 150), At(120, 70)), IsEmpty());
    EXPECT_THAT(Tap(At(20, 20), At(20, 20)), ElementsAre("Normal"));  // buttons without a place are in a column at the top left
    EXPECT_THAT(Tap(At(20, 80), At(20, 80)), ElementsAre("Smile"));
    InputFeed::FingerDown(1, At(120, 70));
    Loop.Run();
    // A cancelled touch is not a press, although the finger was on the button.
    InputFeed::FingerCancel(1);
    Loop.Run(2);
    EXPECT_THAT(Seen(), IsEmpty());
    Shown->SetEnabled(false);
    EXPECT_THAT(Tap(At(120, 70), At(120, 70)), IsEmpty());
    EXPECT_THAT(ImmediateGui::Texts(), IsEmpty());
}

TEST_F(ImmediateGuiTest, LiesOnTheFinishedScreen) {
    Texture2D picture(Screen::Width(), Screen::Height());
    // Reads what the frame run by the fixture left on the screen. The rectangle is larger than the
    // screen, and the picture has the size of the screen.
    picture.ReadPixels({0, 0, 1e4f, 1e4f}, 0, 0);
    const auto has = [&](const Rect& place, auto&& isWanted) {
        for (int y = 0; y < static_cast<int>(place.height); ++y)
            for (int x = 0; x < static_cast<int>(place.width); ++x) {
                // The 1 leads to the right row: y = 0 becomes Height - 1, which is the top row
                // when counted from the bottom.
                const Vector2 at = At(place.x + static_cast<float>(x), place.y + static_cast<float>(y) + 1);
                if (isWanted(Color(picture.GetPixel(static_cast<int>(at.x), static_cast<int>(at.y)))))
                    return true;
            }
        return false;
    };
    const auto isCyan = [](const Color& c) { return c.r < 0.1f && c.g > 0.9f && c.b > 0.9f; };
    const auto isWhite = [](const Color& c) { return c.r > 0.9f && c.g > 0.9f && c.b > 0.9f; };
    EXPECT_TRUE(has({10, 200, 150, 40}, isCyan));
    // The label ends at 250, so its colour must not appear below that.
    EXPECT_FALSE(has({10, 250, 300, 100}, isCyan));
    EXPECT_TRUE(has({150, 80, 100, 40}, isWhite));
}

TEST_F(ImmediateGuiTest, GoesWithTheLastOneThatShowsAnything) {
    // Without this check, the one at the end would also pass if nothing had ever been shown.
    ASSERT_THAT(ImmediateGui::Texts(), Not(IsEmpty()));
    DestroyNow(Shown);
    Loop.Run();
    EXPECT_THAT(ImmediateGui::Texts(), IsEmpty());
}
