-- The row of a kind of senders: a touch shows or hides their letters below it.
local Controls = require "parts/Controls"
local Finger = Controls.Finger

-- Letters scroll past behind this row, so it also covers the gap below.
return Controls.Area("Sender", {0, 0, 430, Finger}) {
    Controls.Area("Back", {0, 0, 430, Finger + 10}) {Image {Color = Controls.Shade, RaycastTarget = false}},
    Controls.Frame("Front", {0, 0, 430, Finger}, "#dcc9a4") {
        Button {Colors = Controls.States},
        Controls.Picture("Face", {16, 11, 68, 68}),
        Controls.Label("Name", {102, 0, 210, Finger}, "", 28, {Style = "Bold", BestFit = true, BestFitMin = 18, BestFitMax = 28}),
        Controls.Disc("New", {320, 25, 40, 40}, "#e8743b") {
            Controls.Whole "Count" {Text {FontSize = 24, Style = "Bold", Color = Controls.Paper, Alignment = "MiddleCenter", RaycastTarget = false}},
        },
        Controls.Label("Arrow", {376, 0, 40, Finger}, "", 28, {Alignment = "MiddleCenter"}),
    },
}
