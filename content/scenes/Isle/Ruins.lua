-- What is left of a temple, in which somebody has laid out a map.
local shape = require "parts/Blocks"()
local Stone, Light, Dark = "#dccfb4", "#ece1c8", "#c3b596"

for i = 0, 2 do shape.Box(-3.6 + i * 0.4, i * 0.24, -1 + i * 0.4, 3.6 - i * 0.4, (i + 1) * 0.24, 4 - i * 0.4, i % 2 == 0 and Stone or Light) end
local function column(x, z, high)
    shape.Box(x - 0.42, 0.72, z - 0.42, x + 0.42, 0.92, z + 0.42, Dark)
    shape.Round(x, z, {{0.32, 0.92}, {0.28, 0.92 + high}, {0, 0.92 + high}}, {Light, Stone}, 10)
    if high > 2 then shape.Box(x - 0.44, 0.92 + high, z - 0.44, x + 0.44, 1.12 + high, z + 0.44, Dark) end
end
column(-2, 0.5, 2.4)
column(2, 0.5, 2.4)
column(-2, 2.7, 1.3)
column(2, 2.7, 2.4)
shape.Box(-2.7, 3.52, 0, 2.7, 4, 1, Stone)
shape.Face({{-2.7, 4, -0.02}, {0, 5, -0.02}, {2.7, 4, -0.02}}, Light)
shape.Face({{2.7, 4, 1}, {0, 5, 1}, {-2.7, 4, 1}}, Light)
shape.Face({{-2.7, 4, -0.02}, {-2.7, 4, 1}, {0, 5, 1}, {0, 5, -0.02}}, Stone)
shape.Face({{0, 5, -0.02}, {0, 5, 1}, {2.7, 4, 1}, {2.7, 4, -0.02}}, Stone)
-- A table with a map, held by two stones
for _, x in ipairs {-1, 0.88} do
    for _, z in ipairs {0.9, 2.3} do shape.Box(x, 0.72, z, x + 0.12, 1.5, z + 0.12, "#8f6546") end
end
shape.Box(-1.2, 1.5, 0.75, 1.2, 1.6, 2.6, "#b98a5e")
shape.Face({{-1, 1.62, 0.95}, {-0.94, 1.62, 2.4}, {1, 1.62, 2.36}, {0.96, 1.62, 0.9}}, "#fff3d6", {0, 1, 0})
shape.Face({{-0.6, 1.63, 1.3}, {-0.5, 1.63, 2}, {0.1, 1.63, 2.1}, {0.2, 1.63, 1.4}}, "#8cc46c", {0, 1, 0})
shape.Face({{0.4, 1.63, 1.7}, {0.5, 1.63, 2.1}, {0.8, 1.63, 2}, {0.7, 1.63, 1.6}}, "#8cc46c", {0, 1, 0})
for _, at in ipairs {{-0.86, 1.08}, {0.82, 2.24}} do shape.Round(at[1], at[2], {{0.12, 1.62}, {0.1, 1.74}, {0, 1.78}}, "#a9a49c", 7) end
for i = 1, 3 do shape.Round(-5 + i * 0.3, 1 + i * 0.9, {{0.3, 0}, {0.34, 0.3}, {0, 0.34}}, i % 2 == 0 and Light or Stone, 8) end
return shape.Mesh()
