-- The mark of a page: its colour shows whether the page is in view, and a touch leads to the page.
local Controls = require "parts/Controls"

return Controls.Area("Dot", {0, 0, Controls.Finger, Controls.Finger}) {
    BlockingGraphic, Button {Colors = Controls.States, TargetGraphic = "Disc"},
    Object "Disc" {RectTransform {SizeDelta = {26, 26}}, Image {Sprite = "resources/Shapes/Disc", RaycastTarget = false}},
}
