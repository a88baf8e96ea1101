-- Two basins with water, and on top an egg like those from which monsters hatch. The fountain is so small that one sees who
-- stands behind it.
local shape = require "parts/Blocks"()
local Stone, Light, Water = "#cfc7ba", "#e2dbcf", "#7fcbe0"

shape.Round(0, 0, {{2.7, 0}, {2.7, 0.25}, {2.45, 0.3}, {2.45, 0.62}, {2.6, 0.72}, {2.2, 0.76}, {2.1, 0.5}}, {Stone, Light}, 20)
shape.Round(0, 0, {{2.15, 0.55}, {0, 0.56}}, Water, 20)
shape.Round(0, 0, {{0.55, 0.5}, {0.34, 0.8}, {0.34, 1.2}, {1.15, 1.5}, {1.2, 1.62}, {1, 1.62}}, Stone, 14)
shape.Round(0, 0, {{1.05, 1.58}, {0, 1.6}}, Water, 14)
shape.Round(0, 0, {{0.4, 1.5}, {0.34, 1.66}, {0.42, 1.72}, {0, 1.74}}, Light, 14)
local egg = {}
for i = 0, 10 do
    local part = i / 10
    egg[i + 1] = {0.42 * math.sin(math.pi * part) * (1.12 - 0.3 * part), 1.72 + 1.1 * (1 - math.cos(math.pi * part)) / 2}
end
shape.Round(0, 0, egg, {"#fff3d6", "#fbeac6"}, 16)
return shape.Mesh()
