-- A find in the bag.
local Controls = require "parts/Controls"

return Controls.Frame("Cell", {0, 0, 100, 100}, Controls.Paper) {
    Button {Colors = Controls.States},
    -- A chosen find only gets a frame: on a coloured ground, finds of the same colour would be hard to see.
    Controls.Whole "Chosen" {
        Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = "#ffb92e", RaycastTarget = false},
        Controls.Whole("Inside", 7) {Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Controls.Paper, RaycastTarget = false}},
    },
    Controls.Picture("Picture", {14, 14, 72, 72}),
}
