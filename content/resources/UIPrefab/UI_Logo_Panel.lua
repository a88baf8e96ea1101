-- The first thing that players see. The program hides both logos and their text; the picture stays until the update screen shows its own.
local Controls = require "parts/Controls"

local function place(name, x, y, width, height, pivot)
    return Object(name) {RectTransform {AnchoredPosition = {x, y}, SizeDelta = {width, height}, Pivot = pivot or {0.5, 0.5}}}
end
local function line(name, y, text, look)
    return place(name, 0, y, 900, 80) {Text {Text = text, Alignment = "MiddleCenter", RaycastTarget = false} (look)}
end

return Controls.Whole "UI_Logo_Panel" {
    UI_Logo_Panel {m_NodeType1 = "Logo 1", m_NodeType2 = "Logo 2", m_TextInfoB = "Logo text"},
    Controls.Whole "Black" {Image {Color = "#000000"}, AutoAdjustAllScreen {Align = "LEFT_AND_RIGHT"}},
    place("Dawn", 0, 96, 470, 470) {
        Image {Sprite = "Dawn", RaycastTarget = false},
        Animation {Clips = {"Rock"}, PlaysAutomatically = true},
        place("Egg", 0, -150, 180, 180, {0.5, 0.06}) {Image {Sprite = "Egg", RaycastTarget = false}},
    },
    line("Title", -180, "Little Meadow", {FontSize = 58, Style = "Bold", Color = "#fff6e0"}),
    line("Chinese title", -232, "小 草 原", {FontSize = 26, Color = "#ffd98a"}),
    line("Logo 1", 0, "OMNI", {FontSize = 80, Color = "#ffffff"}),
    line("Logo 2", 0, "omni", {FontSize = 80, Color = "#ffffff"}),
    line("Logo text", -320, "", {FontSize = 20, Color = "#ffffff"}),
}
