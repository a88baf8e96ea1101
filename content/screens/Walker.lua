-- A cell in the list of those who are on the isle.
local Controls = require "parts/Controls"

return Controls.Area("Walker", {0, 0, 118, 122}) {
    Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Controls.Paper}, Button {Colors = Controls.States}, Controls.Clicks(),
    Controls.Whole "Chosen" {Active = false, Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Controls.Sun, RaycastTarget = false}},
    Controls.Area("Face", {24, 8, 70, 70}) {Image {RaycastTarget = false}},
    Controls.Label("Name", {6, 82, 106, 32}, "", 24, {
        Style = "Bold", Alignment = "MiddleCenter", BestFit = true, BestFitMin = 12, BestFitMax = 24, RichText = false,
    }),
}
