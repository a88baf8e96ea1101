-- The mark of a page: it shows which one is in view, and a touch leads there.
local Controls = require "parts/Controls"

return Controls.Area("Dot", {0, 0, Controls.Finger, Controls.Finger}) {
    BlockingGraphic, Button {Colors = Controls.States, TargetGraphic = "Disc"},
    Object "Disc" {RectTransform {SizeDelta = {26, 26}}, Image {Sprite = "resources/Shapes/Disc", RaycastTarget = false}},
}
