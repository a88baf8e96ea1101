/*
 * Drives scrollers as a player does and reads what comes of it through small Lua functions. Each
 * test opens a layout, lets frames pass, taps or drags, and compares places, sizes and active
 * arrows. Covered are a strip whose items shrink with their distance from an anchor, arrows that
 * move a content by steps and vanish at its ends, and a list of levels. Several tests also expect
 * that no error is logged, even where a layout lacks parts.
 */
#include "client/ui/scrollers/UILevelScrollView.h"

#include "tests/Logged.h"
#include "tests/ui/controls/ControlScreen.h"

using testing::IsEmpty;

namespace {

class Scrollers : public ControlScreen {
protected:
    // The functions are global in Lua, so the expressions given to See() can call them. arrows()
    // reads IsActive of all four names, so a layout must contain left, right, up and down before
    // it is called, even if only as bare objects.
    Scrollers() {
        Run(R"(function place(object) local p = object.Transform.Position return ('%.3g %.3g %.3g'):format(p.x, p.y, p.z) end
               function scale(object) return ('%.3g'):format(object.Transform.LocalScale.x) end
               function round(x) return ('%.0f'):format(x) end
               function arrows()
                   local names = ''
                   for _, name in ipairs {'left', 'right', 'up', 'down'} do if _G[name].IsActive then names = names .. name .. ' ' end end
                   return names
               end)");
    }
};

// 100 units of the canvas are one world unit.
constexpr const char* Strip = R"(
    Repeat(1, function()
        local function Item(name, x) return Object(name) {RectTransform {AnchoredPosition = {x, 33}}, Image} end
        return {
            Object "view" {
                RectTransform {SizeDelta = {800, 200}}, ScrollRect {Content = "items", Vertical = false, Inertia = false},
                Object "items" {
                    RectTransform {SizeDelta = {1600, 200}}, Item("far", -400), Item("left", -100), Item("middle", 0), Item("right", 100), Item("edge", 200),
                },
            },
            Object "anchor" {RectTransform {AnchoredPosition = {0, -50}}},
        }
    end), )";

}  // namespace

TEST_F(Scrollers, LookLikeAFishEye) {
    const ::Logged log(Log::Level::Error);
    // The first layout names the ScrollRect, the second only the content. They share the anchor 50
    // units below the middle, which is -0.5 in world units.
    Open(std::string(Strip) + R"(Object "look" {BottomScrollViewLayout {scrollRect = "view", anchorObject = "anchor"}},
                                 Object "idle" {BottomScrollViewLayout {content = "items", anchorObject = "anchor"}})");
    const std::string depth = See("('%.3g'):format(view.Transform.Position.z)");
    // The numbers fit a scale of 1 less a quarter of the distance, but at least 0.5, and a height
    // of a tenth of the distance below the anchor. Left is 1 away: 1 - 0.25 = 0.75 and -0.5 - 0.1
    // = -0.6. Far is 4 away: its scale stays at 0.5, and its height is -0.9. The 33 in the layout
    // doesn't count. Each Place ends in a blank, to which the depth is appended.
    const struct {
        const char *Item, *Scale, *Place;
    } cases[] = {
        {"far", "0.5", "-4 -0.9 "},   {"left", "0.75", "-1 -0.6 "}, {"middle", "1", "0 -0.5 "},
        {"right", "0.75", "1 -0.6 "}, {"edge", "0.5", "2 -0.7 "},
    };
    for (const auto& [item, scale, place] : cases) {
        EXPECT_EQ(See(std::string("scale(") + item + ")"), scale) << item;
        EXPECT_EQ(See(std::string("place(") + item + ")"), place + depth) << item;
    }

    // An item that a script moves goes back to its height and depth. One that was added later keeps its own depth.
    Run("local p = left.Transform.Position left.Transform.Position = Vector3(p.x, 3, 3) late = SceneObject.Copy(left, items.Transform)");
    Loop.Run(2);
    EXPECT_EQ(See("place(left)"), "-1 -0.6 " + depth);
    // Its depth of 3 counts in the distance: the root of 1 * 1 + 3 * 3 is 3.16, and -0.5 - 0.316 =
    // -0.816.
    EXPECT_EQ(See("place(late)"), "-1 -0.816 3") << "it is farther away";

    // A finger drags the strip: the sizes of the items follow.
    Drag(Middle - Vector2{0, 50}, {100, 0});
    Loop.Run();
    // The strip went one world unit to the right and has no inertia. Left is now at the anchor,
    // and middle is 1 away from it.
    EXPECT_EQ(See("scale(left) .. ' ' .. scale(middle)"), "1 0.75");
    // Both layouts lose their content here, and the next frame still has to pass without an error.
    Run("Object.DestroyNow(items)");
    Loop.Run();
    EXPECT_THAT(log.Lines, IsEmpty());
}

TEST_F(Scrollers, HaveArrowsThatGoAtTheEnds) {
    Open(R"(
        Repeat(1, function()
            local function Arrow(name, x) return Object(name) {RectTransform {AnchoredPosition = {x, 300}}, Image, Button} end
            local function Bar(name, more) return Object(name) {RectTransform {AnchoredPosition = {0, 200}}, Scrollbar (more)} end
            return {
                Arrow("left", -300), Arrow("right", -150), Arrow("up", 150), Arrow("down", 300),
                Bar("wide", {}), Bar("high", {Direction = "BottomToTop"}),
                Object "view" {
                    RectTransform {SizeDelta = {400, 100}},
                    ScrollRect {Content = "items", HorizontalBar = "wide", VerticalBar = "high"},
                    UI_ScrollerCtrl {button_L = "left", button_R = "right", button_U = "up", button_D = "down", obj_Content = "items"},
                    Object "items" {RectTransform {SizeDelta = {1000, 400}}},
                },
            }
        end))");
    const auto place = [&] { return See("round(items.Transform.AnchoredPosition.x) .. ' ' .. round(items.Transform.AnchoredPosition.y)"); };
    Wait(0.2);
    EXPECT_EQ(See("arrows()"), "left right up down ");
    Tap("right");
    Wait(0.6);
    EXPECT_EQ(place(), "-200 0");
    EXPECT_EQ(See("arrows()"), "left right up down ");
    // The content is 1000 wide and the view 400, so it can go (1000 - 400) / 2 = 300 units either
    // way. A second step of 200 would lead to -400 and ends at -300.
    Tap("right");
    Wait(2);
    EXPECT_EQ(place(), "-300 0") << "no farther than there is something to see";
    EXPECT_EQ(See("arrows()"), "left up down ");

    Tap("left");
    Wait(0.2);
    EXPECT_EQ(See("arrows()"), "left right up down ");
    // The content is still under way, and the next step must count from this place. stof reads the
    // x and stops at the blank before the y.
    const float before = std::stof(place());
    Tap("left");
    Wait(0.6);
    EXPECT_NEAR(std::stof(place()), before + 200, 20) << "a step from where it was";

    Tap("up");
    Wait(2);
    EXPECT_EQ(See("arrows()"), "left right down ");
    // Here there are (400 - 100) / 2 = 150 units either way. One step from the middle reached the
    // top, but the 300 units to the bottom take two.
    for (int step = 0; step < 2; ++step) {
        Tap("down");
        Wait(2);
    }
    EXPECT_EQ(See("arrows()"), "left right up ");
}

TEST_F(Scrollers, LeaveTheContentToAFingerAlthoughAnArrowMovesIt) {
    Open(R"(Object "down" {RectTransform {AnchoredPosition = {400, 0}}, Image, Button},
            Object "view" {
                RectTransform {SizeDelta = {400, 100}}, ScrollRect {Content = "items", Horizontal = false, Movement = "Unrestricted"},
                UI_ScrollerCtrl {button_D = "down", obj_Content = "items"},
                Object "items" {RectTransform {SizeDelta = {400, 1000}}, Image},
            })");
    const auto place = [&] { return std::stoi(See("round(items.Transform.AnchoredPosition.y)")); };
    Tap("down");
    Wait(0.2);
    Press("items");
    const int held = place();
    // The arrow must have moved the content already, or the test would prove nothing. The finger
    // isn't lifted, so the content has to rest where it was caught.
    EXPECT_GT(held, 20);
    Wait(1);
    EXPECT_EQ(place(), held);
}

TEST_F(Scrollers, ShowTheArrowsOfListsThatScriptsFill) {
    Open(R"(Object "up" {Active = false, RectTransform, Image, Button}, Object "down" {RectTransform, Image, Button},
            Object "left" {Active = false}, Object "right" {Active = false},
            Object "bar" {RectTransform {AnchoredPosition = {0, 200}}, Scrollbar {Direction = "BottomToTop"}},
            Object "view" {
                RectTransform {SizeDelta = {400, 100}}, ScrollRect {Content = "items", VerticalBar = "bar"},
                UI_ScrollerCtrl {button_U = "up", button_D = "down"},
                Object "items" {RectTransform {SizeDelta = {400, 0}}},
            })");
    // The order of the cases counts, as each starts from what the one before left. A list of 80 in
    // a view of 100 leaves the arrows alone at first, but after longer lists the same 80 hides
    // both. A position of 0 is the bottom, where only up is of use, and 1 is the top.
    const struct {
        int Length;
        float Place;
        const char* Arrows;
    } cases[] = {
        {80, 0, "down "},  // as they are in the layout
        {1000, 0, "up "}, {1000, 0.5f, "up down "}, {1000, 1, "down "}, {80, 0, ""}, {300, 0, "up "},
    };
    for (const auto& [length, at, arrows] : cases) {
        Run("items.Transform.SizeDelta = Vector2(400, " + ToText(length) +
            ") view:GetComponent(ScrollRect).VerticalPosition = " + ToText(at));
        Loop.Run();
        EXPECT_EQ(See("arrows()"), arrows) << length << " " << at;
    }
}

TEST_F(Scrollers, LeaveTheArrowsWhereEverythingIsInView) {
    const ::Logged log(Log::Level::Error);
    // The content of 300 fits into the view of 400, so neither the tap nor the bar may change an
    // arrow. The last object has a UI_ScrollerCtrl but no ScrollRect.
    Open(
        R"(Object "left" {RectTransform}, Object "right" {RectTransform, Image, Button}, Object "up" {Active = false}, Object "down" {RectTransform},
            Object "bar" {RectTransform {AnchoredPosition = {0, 200}}, Scrollbar},
            Object "view" {
                RectTransform {SizeDelta = {400, 100}}, ScrollRect {Content = "items", HorizontalBar = "bar"}, UI_ScrollerCtrl {button_R = "right"},
                Object "items" {RectTransform {SizeDelta = {300, 100}}},
            },
            Object "alone" {RectTransform, UI_ScrollerCtrl {button_R = "right"}})");
    Tap("right");
    Run("bar:GetComponent(Scrollbar).Value = 1");
    Wait(1);
    EXPECT_EQ(See("arrows()"), "left right down ");
    EXPECT_THAT(log.Lines, IsEmpty());
}

TEST_F(Scrollers, ShowAllLevels) {
    const ::Logged log(Log::Level::Error);
    Open(R"(
        Repeat(2, function(i)
            return Object("levels " .. i) {
                RectTransform, UILevelScrollView,
                Object("view " .. i) {
                    RectTransform {SizeDelta = {200, 300}}, ScrollRect {Content = "rows " .. i, Horizontal = false},
                    UIWarpContent {
                        scrollRect = "view " .. i, content = "rows " .. i, goItemPrefab = "row", arrangement = "Vertical", cellHeight = 100, viewCount = 5,
                    },
                    Object("rows " .. i) {RectTransform {AnchorMin = {0, 1}, AnchorMax = {0, 1}, Pivot = {0, 1}, SizeDelta = {200, 0}}},
                },
            }
        end),
        Object "row" {Active = false, RectTransform, Text {Text = "?"}}, Object "empty" {UILevelScrollView})");
    for (const char* const list : {"rows 1", "rows 2"}) {
        // 5000 units are 50 cells of 100, far more than the viewCount of 5.
        EXPECT_EQ(See(std::string("_G['") + list + "'].Transform.SizeDelta.y"), "5000");
        EXPECT_EQ(See(std::string("_G['") + list + "']:GetComponentInChildren(Text).Text"), "?");
    }
    Drag(Middle, {0, 100});
    Wait(2);
    EXPECT_THAT(log.Lines, IsEmpty());

    UILevelScrollView::Item item("Meadow");
    EXPECT_EQ(item.Name(), "Meadow");
    item.destroy();
    EXPECT_FALSE(item.Name());
}
