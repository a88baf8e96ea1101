-- One way to pay. Its picture comes from the publisher, and takes the place of the plate and the name.
local Controls = require "parts/Controls"

return Object "PayMethod" {
    RectTransform {SizeDelta = {120, 120}},
    Image {Sprite = "resources/Shapes/Disc", PreservesAspect = true}, Button {Colors = Controls.States},
    Controls.Label("Name", {6, 30, 108, 60}, "", 24, {
        Style = "Bold", Alignment = "MiddleCenter", BestFit = true, BestFitMin = 12, BestFitMax = 24,
    }),
}
