-- An arrow that points down.
local shape = require "parts/Blocks"()
shape.Round(0, 0, {{0, 0}, {0.3, 0.42}, {0.26, 0.5}, {0, 0.52}}, {"#ffd23f", "#ffbe33"}, 8)
return shape.Mesh()
