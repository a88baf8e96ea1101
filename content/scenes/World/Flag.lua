-- A flag on each island whose boss hasn't been beaten yet.
local shape = require "parts/Blocks"()
shape.Round(0, 0, {{0.09, 0}, {0.07, 3.6}, {0, 3.7}}, "#8f6546", 6)
shape.Face({{0.05, 3.5, 0}, {1.7, 3.05, 0}, {0.05, 2.6, 0}}, "#e8743b", {0, 0.3, -0.95})
shape.Face({{0.05, 2.6, 0.01}, {1.7, 3.05, 0.01}, {0.05, 3.5, 0.01}}, "#d0622f", {0, 0.3, 0.95})
return shape.Mesh()
