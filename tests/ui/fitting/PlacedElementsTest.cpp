#include "tests/Logged.h"
#include "tests/ui/controls/ControlScreen.h"

#include "engine/device/Screen.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class PlacedElements : public ControlScreen {
protected:
    PlacedElements() {
        Run(R"(function size(object) local s = object.Transform.SizeDelta return ('%.6g %.6g'):format(s.x, s.y) end
               function place(object) local p = object.Transform.AnchoredPosition return ('%.6g %.6g'):format(p.x, p.y) end)");
    }
};

}  // namespace

// The screen is 1334 x 750, and the tip 200 x 100. Each case gives the place and the size of the thing that the tip explains.
TEST_F(PlacedElements, StandBesideWhatTheyExplain) {
    Open(
        R"(Object "tip" {RectTransform {SizeDelta = {200, 100}}, UIScreenAdapter}, Object "thing" {RectTransform {SizeDelta = {100, 60}}})");
    Run(R"(adapter = tip:GetComponent(UIScreenAdapter)
           function moveThing(x, y, width, height)
               thing.Transform.AnchoredPosition, thing.Transform.SizeDelta = Vector2(x, y), Vector2(width, height)
               adapter:AdaptScreen(thing)
           end)");
    const struct {
        const char *Thing, *Size, *Tip;
    } cases[] = {
        {"0, 0", "100, 60", "150 -20"},        // to the right, upper edges in line
        {"417, 0", "100, 60", "567 -20"},      // exactly up to the edge of the screen
        {"418, 0", "100, 60", "268 -20"},      // to the left
        {"0, 345", "100, 60", "150 325"},      {"0, 375", "100, 60", "150 325"},      // fits exactly; moved down
        {"0, -375", "100, 60", "150 -325"},    {"0, -200", "1200, 60", "0 -120"},     // moved up; above
        {"600, -200", "3000, 60", "567 -120"}, {"0, 300", "1200, 60", "0 220"},       // above, moved to the left; below
        {"0, 0", "1300, 700", "0 220"},        // no room on any side: the tip stays
    };
    const ::Logged log(Log::Level::Error);
    for (const auto& [thing, size, tip] : cases) {
        Run(std::string("moveThing(") + thing + ", " + size + ")");
        EXPECT_EQ(See("place(tip)"), tip) << thing << " of " << size;
    }
    // A tip that is taller than the screen begins at the lower edge of the screen.
    Run("tip.Transform.SizeDelta = Vector2(200, 900) moveThing(0, 0, 100, 60)");
    EXPECT_EQ(See("place(tip)"), "150 75");
    EXPECT_THAT(log.Lines, ElementsAre());

    EXPECT_THAT(Run("adapter:AdaptScreen(nil)"), HasSubstr("does not exist"));
    EXPECT_THAT(Run("adapter:AdaptScreen(3)"), HasSubstr("SceneObject"));
    EXPECT_EQ(See("place(tip)"), "150 75");
    EXPECT_EQ(
        Run("SceneObject.New('lost'):AddComponent(UIScreenAdapter):AdaptScreen(thing)"), "There is no CanvasScaler on lost or above it.");
}

// The size of the canvas in units depends on the shape of the screen and on what the scaler matches. The tip has to
// stop at the edge of the screen in each case.
TEST_F(PlacedElements, KnowTheScreenInTheUnitsOfTheirCanvas) {
    const struct {
        int Width, Height;
        float Match;
        const char *Wall, *Tip;
    } cases[] = {
        {1920, 1080, 0, "1500", "567 50"},  {2340, 1080, 1, "1500", "712.5 50"},      {2340, 1080, 0.5f, "1500", "636.164 50"},
        {1081, 749, 0, "-1500", "-567 50"}, {1100, 1000, 0.3f, "1500", "477.451 50"},
    };
    for (const auto& [width, height, match, wall, tip] : cases) {
        Screen::SetResolution(width, height);
        Scaler->SetMatchWidthOrHeight(match);
        Open(
            R"(Object "tip" {RectTransform {SizeDelta = {200, 100}}, UIScreenAdapter}, Object "wall" {RectTransform {SizeDelta = {6000, 100}}})");
        Run(std::string("wall.Transform.AnchoredPosition = Vector2(") + wall +
            ", -50) tip:GetComponent(UIScreenAdapter):AdaptScreen(wall)");
        EXPECT_EQ(See("place(tip)"), tip) << width;
    }
}

TEST_F(PlacedElements, KeepTheirProportions) {
    Open(R"(Object "film" {RectTransform {SizeDelta = {640, 1}}, RectFixedScale {StandSize = {1280, 720}}},
            Object "sign" {RectTransform {SizeDelta = {1, 100}}, RectFixedScale {StandSize = {2, 1}, BaseOnWidth = false}},
            Object "wide" {RectTransform {AnchorMin = {0, 0.5}, AnchorMax = {1, 0.5}, SizeDelta = {0, 7}}, RectFixedScale {StandSize = {1334, 300}}},
            Object "any" {RectTransform {SizeDelta = {30, 40}}, RectFixedScale {StandSize = {0, 5}}})");
    EXPECT_EQ(See("size(film) .. ' ' .. size(sign) .. ' ' .. size(any)"), "640 360 200 100 30 40");
    EXPECT_EQ(See("size(wide)"), "0 300") << "it had no width yet when it was made";
    Run("film.Transform.SizeDelta = Vector2(320, 360)");
    Loop.Run();
    EXPECT_EQ(See("size(film)"), "320 360");
    Run("film:SetActive(false) film:SetActive(true)");
    EXPECT_EQ(See("size(film)"), "320 180");
}

TEST_F(PlacedElements, FillTheirGrid) {
    const std::pair<const char*, const char*> cases[] = {{"col = 3, row = 2", "200 150"}, {"col = 3", "90 80"}, {"row = 2", "90 80"}};
    for (const std::string prefix : {"", "My"})
        for (const auto& [fields, expected] : cases) {
            Open(R"(Object "grid" {RectTransform {SizeDelta = {600, 300}}, )" + prefix +
                 "GridLayoutGroup {CellSize = {90, 80}, Spacing = {5, 5}}, AutoLayoutGridView {" + fields + "}}");
            EXPECT_EQ(Run("local size = grid:GetComponent(" + prefix + "LayoutGroup).CellSize return size.x .. ' ' .. size.y"), expected)
                << prefix << " " << fields;
        }
}
