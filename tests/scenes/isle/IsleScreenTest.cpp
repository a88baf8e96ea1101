/*
 * Works with prefabs that are written as Lua text: C++ copies them into the scene, hands
 * components to scripts as globals, and then drives both sides by turns. The fixture gives the
 * prefabs to its base class, so a test only has to load one by name. Errors inside script
 * callbacks are gathered and read at the end, so a step without a visible result is checked too.
 */
#include "client/scenes/isle/DungeonMapPect.h"
#include "client/scenes/isle/IsleDrawGizmosView.h"
#include "client/scenes/isle/UIIsleCtrl.h"
#include "engine/controls/ScrollRect.h"
#include "engine/controls/Scrollbar.h"
#include "engine/draw/EditorOverlay.h"
#include "engine/pack/Resources.h"
#include "tests/Print.h"
#include "tests/assets/packs/GameWithPacks.h"

using testing::ElementsAre;

class IsleScreenTest : public GameWithPacks {
protected:
    IsleScreenTest()
        : GameWithPacks({
              {"resources/Pointer.lua", "return Object 'Pointer' {LocalScale = 3, Object 'Arrow'}"},
              {"resources/Screen.lua", R"(return Object "Screen" {
                  UIIsleCtrl {_pointerParent = "Pointers", _pointerPrefab = "Pointer", _cellScroll = "List"},
                  Object "Pointers", Object "List" {RectTransform, ScrollRect {Content = "Rows"}, Object "Rows" {RectTransform}},
              })"},
              {"resources/Spots.lua", R"(return Object "Spots" {
                  LocalPosition = {5, 0, 0}, IsleDrawGizmosView, Object "Wood@1" {LocalPosition = {1, 0, 0}}, Object "Sea", Object "Cave@ 3 @2", Object "Hill@x",
              })"},
              {"resources/Area.lua", "return Object 'Area' {DungeonMapPect {m_AreaPect = 60}}"},
          }) {}
};

TEST_F(IsleScreenTest, PointersAreUsedAgainAndTheListTellsThatItScrolls) {
    SceneObject* const screen = SceneObject::Copy(Resources::Load<SceneObject>("Screen"));
    State->Globals().Set("screen", screen->GetComponent<UIIsleCtrl>());
    const Transform& pointers = screen->FindChild("Pointers")->GetTransform();
    // Two pointers are there before a script asks for one, so the third GetPointer below has to
    // make another.
    EXPECT_EQ(pointers.ChildCount(), 2);
    EXPECT_FALSE(pointers.Child(0)->GetSceneObject().IsActive());
    Run("a, b, c = screen:GetPointer(), screen:GetPointer(), screen:GetPointer()");
    EXPECT_EQ(pointers.ChildCount(), 3);
    // The prefab has a scale of 3, but a pointer that is handed out has 1.
    EXPECT_EQ(Run("return tostring(c.Transform.LocalScale == Vector3.One)"), "true");
    // Pointers are handed out again in the order of their release, c before a, and the one that
    // was moved is back at zero.
    EXPECT_EQ(Run("a.Transform.Position = Vector3.One screen:ReleasePointer(c) screen:ReleasePointer(a)\n"
                  "return tostring(screen:GetPointer() == c and screen:GetPointer() == a and a.Transform.Position == Vector3.Zero)"),
              "true");

    ScrollRect& list = *screen->FindChild("List")->GetComponent<ScrollRect>();
    // No script listens yet, which must not cause an error.
    list.OnValueChanged({});
    // Adds one for the call and one for each argument, so 1 means a single call without arguments.
    Run("scrolled = 0 screen.CellScrolledAction = function(...) scrolled = scrolled + 1 + select('#', ...) end");
    list.OnValueChanged({});
    EXPECT_EQ(Run("return scrolled"), "1");
    EXPECT_THAT(Errors(), testing::IsEmpty());
}

TEST_F(IsleScreenTest, SpotsOfAMapAreSeenInSceneEditorsAndAreasTellTheirShare) {
    auto* const view = SceneObject::Copy(Resources::Load<SceneObject>("Spots"))->GetComponent<IsleDrawGizmosView>();
    Loop.Run(2);
    view->CreateTags();
    view->DrawTag({0, 7, 0}, 2);
    Loop.Run();
    std::vector<Color> looks;
    for (const auto& ball : EditorOverlay::Spheres())
        looks.push_back(ball.Look);
    EXPECT_THAT(looks, ElementsAre(Color{1, 0, 0, 1}, Color{0, 1, 0, 1}, Color{0, 0, 1, 1}, Color{0, 1, 0, 1},
                                   Color{1, 235 / 255.0f, 4 / 255.0f, 1}));
    // Wood is at 1 inside a parent at 5. The ball is at 1, not 6, so the local position counts.
    EXPECT_EQ(EditorOverlay::Spheres().at(0).Center, Vector3(1, 0, 0));

    State->Globals().Set("area", SceneObject::Copy(Resources::Load<SceneObject>("Area")));
    // 60 comes from the prefab, while a component added by a script starts with -1.
    EXPECT_EQ(Run("return area:GetComponent(DungeonMapPect).AreaPect .. ' ' .. area:AddComponent(DungeonMapPect).AreaPect"), "60 -1");
    EXPECT_EQ(Run("return tostring(pcall(function() area:GetComponent(DungeonMapPect).AreaPect = 3 end))"), "false");
}
