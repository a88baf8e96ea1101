-- A monster's line in the list of the book.
local Controls = require "parts/Controls"

return Controls.Frame("Row", {0, 0, 304, 96}, Controls.Paper) {
    Toggle {Colors = Controls.States, Mark = "Chosen"},
    Controls.Whole "Chosen" {Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Controls.Sun, RaycastTarget = false}},
    Controls.Picture("Face", {10, 12, 72, 72}),
    Controls.Label("Name", {94, 12, 204, 40}, "", 28, {Style = "Bold", RichText = false}),
    Controls.Label("Kind", {94, 52, 204, 32}, "", 22),
}
