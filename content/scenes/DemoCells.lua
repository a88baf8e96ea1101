-- Points, nearly all of them random, and their Voronoi cells.
local Demo = require "parts/Demo"

return {
    Object "Eye" {LocalPosition = {0, 5, -100}, Demo.Eye {Orthographic = true, OrthographicSize = 60, Background = "#1c3a40"}},
    Demo.Sun(35, -25),
    Object "Cells" {TestScript {max = 60}},
}
