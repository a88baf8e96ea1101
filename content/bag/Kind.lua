-- A button for a kind of finds. While it is on, the bag shows no finds of other kinds.
local Controls = require "parts/Controls"

return Controls.Area("Kind", {0, 0, 96, Controls.Finger}) {
    BlockingGraphic, Toggle {Colors = Controls.States, TargetGraphic = "Tile", Mark = "Mark"},
    Controls.Frame("Tile", {5, 4, 86, 82}, Controls.Shade) {
        Controls.Whole "Mark" {Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Controls.Sun, RaycastTarget = false}},
    },
    Controls.Picture("Picture", {20, 17, 56, 56}),
}
