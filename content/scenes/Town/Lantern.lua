-- A lantern on a post.
local shape = require "parts/Blocks"()
shape.Round(0, 0, {{0.22, 0}, {0.16, 0.2}, {0.07, 0.3}, {0.06, 2.3}, {0.2, 2.4}, {0.2, 2.44}}, "#5d5566", 8)
shape.Round(0, 0, {{0.17, 2.44}, {0.23, 2.85}}, {"#fff0b8", "#ffe08a"}, 6)
shape.Round(0, 0, {{0.34, 2.84}, {0.16, 3.04}, {0, 3.2}}, "#5d5566", 6)
return shape.Mesh()
