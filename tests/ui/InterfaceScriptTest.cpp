#include "engine/ui/RawImage.h"
#include "engine/ui/UiUpdate.h"
#include "tests/script/ScriptFixture.h"

// Screens are made and changed by scripts: one that builds a small shop, and what they can read of it.
TEST_F(ScriptFixture, BuildsAScreen) {
    ASSERT_EQ(Run(R"(
        local function add(name, parent, class, width, height)
            local object = SceneObject.New(name)
            local rect = object:AddComponent("RectTransform")
            rect:SetParent(parent, false)
            rect.sizeDelta = Vector2(width, height)
            return class and object:AddComponent(class) or rect, rect
        end
        Screen = SceneObject.New("Screen")
        local canvas = Screen:AddComponent("Canvas")
        canvas.renderMode = RenderMode.ScreenSpaceOverlay
        local scaler = Screen:AddComponent("CanvasScaler")
        scaler.referenceResolution = Vector2(1334, 750)

        local panel, panelRect = add("Panel", Screen.transform, "Image", 400, 300)
        panel.color = Color(0, 0.5, 1, 0.5)
        panel.type = ImageType.Sliced
        panelRect.anchoredPosition = Vector2(10, 20)
        local grid, gridRect = add("Goods", panelRect, "GridLayoutGroup", 400, 300)
        grid.cellSize = Vector2(90, 80)
        grid.spacing = Vector2(10, 0)
        grid.constraint = GridConstraint.FixedColumnCount
        grid.constraintCount = 3
        for i = 1, 4 do Last = select(2, add("Item", gridRect, "RawImage", 1, 1)) end
        Group = panel.sceneObject:AddComponent("CanvasGroup")
        Group.alpha = 0.5
        Canvas.ForceUpdateCanvases()
    )"), "");
    EXPECT_EQ(Run("return tostring(Last.sizeDelta) .. tostring(Last.localPosition)"), "(90.0, 80.0)(-155.0, 30.0, 0.0)");
    EXPECT_EQ(Run("return tostring(Last:GetWorldCorners()[2])"), "(567.0, 465.0, 0.0)");
    EXPECT_EQ(Run("local hit, point = Last:ScreenPointToLocalPoint(Vector2(522, 425), nil)\n"
                  "return tostring(hit) .. tostring(point)"), "true(0.0, 0.0)");
    EXPECT_EQ(Run("return Last.parent:GetComponent(GridLayoutGroup).padding.left"), "0");
    EXPECT_EQ(Run("return Last:GetComponent(RawImage).material.name"), "UI/Default");
    EXPECT_EQ(Run("return Last:GetComponent(RawImage).canvas.scaleFactor"), "1");
}

// What scripts make or only look at lives as long as something shows it, whenever they forget it.
TEST_F(ScriptFixture, PicturesAndMaterialsStayWhileTheyAreShown) {
    ASSERT_EQ(Run(R"(
        Look = SceneObject.New("Picture"):AddComponent("RawImage")
        Look.texture = Texture2D.New(4, 4)
        Look.material = Material.New(Look.material)
        Look.texture.name, Look.material.name = "mine", "mine"
    )"), "");
    for (int i = 0; i < 3; ++i) {
        State->CollectGarbage();
        EXPECT_EQ(Run("return Look.texture.name .. Look.material.name"), "minemine");
        ObjectTable::FreeDestroyed();
    }
    const Ref<Object> texture = State->Find("Look").As<RawImage*>()->GetTexture();
    State->CollectGarbage();
    Run("Look.texture = nil");
    ObjectTable::FreeDestroyed();
    EXPECT_FALSE(texture) << "nobody shows it any more";
}
