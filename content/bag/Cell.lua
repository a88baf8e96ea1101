-- A find in the bag.
local Controls = require "parts/Controls"

return Controls.Frame("Cell", {0, 0, 100, 100}, Controls.Paper) {
    Button {Colors = Controls.States},
    -- Finds have all colours, so a chosen one only gets a frame: what is behind it keeps its colour.
    Controls.Whole "Chosen" {
        Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = "#ffb92e", RaycastTarget = false},
        Controls.Whole("Inside", 7) {Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Controls.Paper, RaycastTarget = false}},
    },
    Controls.Picture("Picture", {14, 14, 72, 72}),
}
