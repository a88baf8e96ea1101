-- One way to pay. Its picture comes from the publisher, and takes the place of the plate.
local Controls = require "parts/Controls"

return Object "PayMethod" {
    RectTransform {SizeDelta = {120, 120}},
    Image {Sprite = "resources/Shapes/Disc", PreservesAspect = true}, Button {Colors = Controls.States},
}
