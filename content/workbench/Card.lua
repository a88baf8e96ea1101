-- A card of the workbench's lists. Scripts write its number.
local Controls = require "parts/Controls"

return Object "BenchCard" {
    RectTransform {SizeDelta = {64, 64}}, Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Controls.Paper},
    Controls.Whole "Text" {Text {FontSize = 28, Style = "Bold", Color = Controls.Ink, Alignment = "MiddleCenter", RaycastTarget = false}},
}
