-- Random points, each with its cell: the part of the plane that is nearest to it.
local Demo = require "parts/Demo"

return {
    Object "Eye" {LocalPosition = {0, 5, -100}, Demo.Eye {Orthographic = true, OrthographicSize = 60, Background = "#1c3a40"}},
    Demo.Sun(35, -25),
    Object "Cells" {TestScript {max = 60}},
}
