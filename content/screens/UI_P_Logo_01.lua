-- The game's name on the login screen.
local Controls = require "parts/Controls"

local function line(name, y, size, text, color)
    return Object(name) {
        RectTransform {AnchoredPosition = {0, y}, SizeDelta = {1000, size * 1.5}},
        Text {Text = text, FontSize = size, Style = "Bold", Color = color, Alignment = "MiddleCenter", RaycastTarget = false},
        Outline {EffectColor = "#3b6b2c", EffectDistance = {size / 30, size / 30}},
        Shadow {EffectColor = "#2c4f2150", EffectDistance = {0, -size / 16}},
    }
end

return Object "UI_P_Logo_01" {
    RectTransform {SizeDelta = {1000, 200}},
    line("Name", 20, 108, "Little Meadow", Controls.Paper),
    line("Chinese name", -62, 38, "小 草 原", "#ffe9a8"),
}
