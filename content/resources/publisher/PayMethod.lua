-- One way to pay. Its picture comes from the publisher, and takes the place of the plate and the name.
local Controls = require "parts/Controls"

return Object "PayMethod" {
    RectTransform {SizeDelta = {120, 120}},
    Image {Sprite = "resources/Shapes/Disc", PreservesAspect = true}, Button {Colors = Controls.States},
    -- On one line: it gets smaller before a word breaks.
    Controls.Label("Name", {8, 42, 104, 36}, "", 24, {
        Style = "Bold", Alignment = "MiddleCenter", BestFit = true, BestFitMin = 12, BestFitMax = 24,
    }),
}
