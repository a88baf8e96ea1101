-- A post with a yellow knob. Sign.lua has the board that turns on it.
local shape = require "parts/Blocks"()
shape.Round(0, 0, {{0.28, 0}, {0.24, 0.16}, {0.1, 0.16}, {0.08, 2.2}}, {"#8f6546", "#9c7050"}, 8)
shape.Round(0, 0, {{0.1, 2.2}, {0.16, 2.28}, {0.14, 2.38}, {0, 2.46}}, "#ffcf5c", 8)
return shape.Mesh()
