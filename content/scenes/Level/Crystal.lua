-- A group of crystals, the largest in the middle. They shine by themselves.
local shape = require "parts/Blocks"()
for i, look in ipairs {{0, 0, 1.7, "#8ff0e6"}, {0.42, 0.1, 1.1, "#6fdcd9"}, {-0.4, 0.12, 0.9, "#b7f7ef"}, {0.16, -0.34, 0.66, "#a1f2ea"}, {-0.28, -0.3, 0.5, "#7de5df"}} do
    local x, z, high, color = unpack(look)
    shape.Round(x, z, {{high * 0.14, 0}, {high * 0.17, high * 0.7}, {0, high}}, {color, "#d2fffa", color, "#5fcfcd"}, 5)
end
return shape.Mesh()
