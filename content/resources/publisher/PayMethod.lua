-- The button for one way to pay. Once its icon is loaded from the web, the icon replaces the disc and the name.
local Controls = require "parts/Controls"

return Object "PayMethod" {
    RectTransform {SizeDelta = {120, 120}},
    Image {Sprite = "resources/Shapes/Disc", PreservesAspect = true}, Button {Colors = Controls.States},
    -- As high as one line, so that a long name gets smaller before it breaks onto a second line.
    Controls.Label("Name", {8, 42, 104, 36}, "", 24, {
        Style = "Bold", Alignment = "MiddleCenter", BestFit = true, BestFitMin = 12, BestFitMax = 24,
    }),
}
