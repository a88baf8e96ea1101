-- A letter in the list.
local Controls = require "parts/Controls"
local Finger = Controls.Finger

return Controls.Frame("Letter", {0, 0, 430, Finger}, Controls.Paper) {
    Button {Colors = Controls.States},
    Controls.Whole "Chosen" {Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Controls.Sun, RaycastTarget = false}},
    Controls.Picture("New", {20, 16, 58, 58}, "ui/meadow/Letter"),
    Controls.Picture("Read", {20, 16, 58, 58}, "ui/meadow/OpenLetter"),
    Controls.Label("Name", {98, 0, 240, Finger}, "", 26, {RichText = false, BestFit = true, BestFitMin = 18, BestFitMax = 26}),
    Controls.Disc("Gift", {346, 9, 72, 72}, Controls.Paper) {Controls.Picture("Picture", {10, 10, 52, 52})},
}
