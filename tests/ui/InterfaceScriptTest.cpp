/*
 * Runs Lua against the UI classes, once to build a laid-out screen and once to test how long
 * textures and materials live. Both tests keep objects in Lua globals such as Last and Look, which
 * later calls of Run and the C++ side read again.
 */
#include "engine/object/Class.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/UiUpdate.h"
#include "tests/script/ScriptFixture.h"

// Scripts make and change screens. This one builds a small shop, and then others read its layout.
TEST_F(ScriptFixture, BuildsAScreen) {
    // The helper add returns the component and its rectangle, so select(2, ...) keeps the
    // rectangle of the last item. Canvas.UpdateAll has to come last, because the checks below read
    // the finished layout.
    ASSERT_EQ(Run(R"(
        local function add(name, parent, class, width, height)
            local object = SceneObject.New(name)
            local rect = object:AddComponent("RectTransform")
            rect:SetParent(parent, false)
            rect.SizeDelta = Vector2(width, height)
            return class and object:AddComponent(class) or rect, rect
        end
        Screen = SceneObject.New("Screen")
        local canvas = Screen:AddComponent("Canvas")
        canvas.Mode = CanvasMode.Overlay
        local scaler = Screen:AddComponent("CanvasScaler")
        scaler.ReferenceResolution = Vector2(1334, 750)

        local panel, panelRect = add("Panel", Screen.Transform, "Image", 400, 300)
        panel.Color = Color(0, 0.5, 1, 0.5)
        panel.Type = ImageType.Sliced
        panelRect.AnchoredPosition = Vector2(10, 20)
        local grid, gridRect = add("Goods", panelRect, "GridLayoutGroup", 400, 300)
        grid.CellSize = Vector2(90, 80)
        grid.Spacing = Vector2(10, 0)
        grid.Constraint = GridConstraint.FixedColumnCount
        grid.ConstraintCount = 3
        for i = 1, 4 do Last = select(2, add("Item", gridRect, "RawImage", 1, 1)) end
        Group = panel.SceneObject:AddComponent("CanvasGroup")
        Group.Alpha = 0.5
        Canvas.UpdateAll()
    )"),
              "");
    // The fourth item starts the second row of three columns: x is -200 + 45 = -155 and y is 150 -
    // 80 - 40 = 30.
    EXPECT_EQ(Run("return tostring(Last.SizeDelta) .. tostring(Last.LocalPosition)"), "(90.0, 80.0)(-155.0, 30.0, 0.0)");
    // The item's middle is at (667 + 10 - 155, 375 + 20 + 30) = (522, 425). Index 2 is the top
    // right corner, 45 and 40 further, so the corners count from 0.
    EXPECT_EQ(Run("return tostring(Last:WorldCorners()[2])"), "(567.0, 465.0, 0.0)");
    EXPECT_EQ(Run("local hit, point = Last:ScreenToLocalPoint(Vector2(522, 425), nil)\n"
                  "return tostring(hit) .. tostring(point)"),
              "true(0.0, 0.0)");
    EXPECT_EQ(Run("return Last.Parent:GetComponent(GridLayoutGroup).Padding.Left"), "0");
    EXPECT_EQ(Run("return Last:GetComponent(RawImage).Material.Name"), "UI/Default");
    EXPECT_EQ(Run("return Last:GetComponent(RawImage).Canvas.ScaleFactor"), "1");
}

// A texture or material that a script has made, or only read, lives as long as something shows it, even after the script's own reference
// was garbage-collected.
TEST_F(ScriptFixture, PicturesAndMaterialsStayWhileTheyAreShown) {
    ASSERT_EQ(Run(R"(
        Look = SceneObject.New("Picture"):AddComponent("RawImage")
        Look.Texture = Texture2D.New(4, 4)
        Look.Material = Material.New(Look.Material)
        Look.Texture.Name, Look.Material.Name = "mine", "mine"
    )"),
              "");
    for (int i = 0; i < 3; ++i) {
        State->CollectGarbage();
        EXPECT_EQ(Run("return Look.Texture.Name .. Look.Material.Name"), "minemine");
        ObjectTable::FreeDestroyed();
    }
    // This Ref doesn't keep the texture alive, or the last check couldn't hold.
    const Ref<Object> texture = State->Find("Look").As<RawImage*>()->GetTexture();
    // Clears away the script's own references first, so that the picture is the last to hold the
    // texture.
    State->CollectGarbage();
    Run("Look.Texture = nil");
    ObjectTable::FreeDestroyed();
    EXPECT_FALSE(texture) << "nobody shows it any more";
}
