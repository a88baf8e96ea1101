#include "engine/object/SceneObject.h"
#include "tests/script/ScriptFixture.h"

// Scripts bind the controls of a screen, change them, and hear of the changes.
TEST_F(ScriptFixture, WorkWithControls) {
    ASSERT_EQ(Run(R"(
        Heard = {}
        local function hear(...) Heard[#Heard + 1] = table.concat({...}, " ") end
        local function add(name, class)
            local object = SceneObject.New(name)
            object:AddComponent("Image")
            return object:AddComponent(class)
        end
        local button = add("button", "Button")
        button.onClick:AddListener(function() hear("click") end)
        button.onClick:Invoke()
        button:OnPointerClick(PointerEvent.New())
        button.interactable = false
        button:OnPointerClick(PointerEvent.New())
        local colors = button.colors
        colors.disabledColor = Color(1, 0, 0, 1)
        button.colors = colors
        hear(tostring(button.colors.disabledColor.g), tostring(button:IsInteractable()))
        button.transition = Transition.SpriteSwap
        local sprites = button.spriteState
        sprites.pressedSprite = nil
        button.spriteState = sprites

        local group = SceneObject.New("group"):AddComponent("ToggleGroup")
        for _, name in ipairs{"a", "b"} do
            local toggle = add(name, "Toggle")
            toggle.group = group
            toggle.onValueChanged:AddListener(function(on) hear(name, tostring(on)) end)
            toggle.isOn = true
        end
        local slider = add("slider", "Slider")
        slider.onValueChanged:AddListener(function(value) hear("slider", value) end)
        slider.value = 3

        View = add("view", "ScrollRect")
        local content = SceneObject.New("content"):AddComponent("RectTransform")
        content:SetParent(View.transform, false)
        content.sizeDelta = Vector2(100, 300)
        View.content = content
        View.verticalScrollbar = add("bar", "Scrollbar")
        View.onValueChanged:AddListener(function(value) hear("view", value.y) end)
        View.verticalNormalizedPosition = 1
        hear(content.anchoredPosition.y, View.velocity.y)
        View.verticalScrollbar.value = 0.5
        hear(content.anchoredPosition.y)
        hear(tostring(View.normalizedPosition.y), tostring(View:GetComponent(ScrollRect) == View))
    )"), "");
    EXPECT_EQ(Run("return table.concat(Heard, ', ')"),
              "click, click, 0 false, a true, a false, b true, slider 1, -100 0, 0, 0.5 true");
}
