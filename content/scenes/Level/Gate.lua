-- A gate: posts and a lintel around a dark opening. Its front faces -z.
local shape = require "parts/Blocks"()
shape.Face({{-1.15, 0, 0.5}, {-1.15, 2.4, 0.5}, {1.15, 2.4, 0.5}, {1.15, 0, 0.5}}, "#2c2438", {0, 0, -1})
shape.Face({{-0.75, 0, 0.48}, {-0.7, 1.7, 0.48}, {0.7, 1.7, 0.48}, {0.75, 0, 0.48}}, "#1d1728", {0, 0, -1})
for _, side in ipairs {-1.45, 1.13} do
    shape.Box(side, 0, -0.3, side + 0.32, 2.5, 0.6, "#8a6246")
    shape.Box(side - 0.07, 0, -0.37, side + 0.39, 0.24, 0.6, "#75523a")
end
shape.Box(-1.75, 2.4, -0.38, 1.75, 2.78, 0.6, "#9b7050")
shape.Box(-1.5, 2.78, -0.3, 1.5, 2.92, 0.6, "#75523a")
for i = -2, 2 do shape.Round(i * 0.6, -0.39, {{0.06, 2.54}, {0.07, 2.6}, {0, 2.66}}, "#ffd98a", 6) end
return shape.Mesh()
