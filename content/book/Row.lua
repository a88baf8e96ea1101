-- A monster's line in the list of the book.
local Controls = require "parts/Controls"

return Controls.Frame("Row", {0, 0, 304, 96}, Controls.Paper) {
    Toggle {Colors = Controls.States, Mark = "Chosen"},
    Controls.Whole "Chosen" {Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Controls.Sun, RaycastTarget = false}},
    Controls.Picture("Face", {10, 12, 72, 72}),
    Controls.Label("Name", {94, 4, 204, 54}, "", 28, {Style = "Bold", RichText = false, BestFit = true, BestFitMin = 14, BestFitMax = 28}),
    Controls.Label("Kind", {94, 56, 204, 32}, "", 22),
}
