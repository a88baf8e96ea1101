-- A monster's line in the list of the book.
local Controls = require "parts/Controls"

return Controls.Frame("Row", {0, 0, 272, 84}, Controls.Paper) {
    Toggle {Colors = Controls.States, Mark = "Chosen"},
    Controls.Whole "Chosen" {Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Controls.Sun, RaycastTarget = false}},
    Controls.Picture("Face", {10, 10, 64, 64}),
    Controls.Label("Name", {86, 12, 180, 32}, "", 22, {FontStyle = "Bold"}),
    Controls.Label("Kind", {86, 44, 180, 26}, "", 17),
}
