-- Planks on posts, eight units out into the water.
local shape = require "parts/Blocks"()
local Planks = {"#c49a6c", "#b98d5e", "#cda577", "#bf9364"}

for _, x in ipairs {-1.05, 0.93} do
    for _, z in ipairs {0.3, 3.9, 7.6} do shape.Round(x + 0.06, z, {{0.15, -0.3}, {0.15, 0.62}, {0, 0.68}}, "#8f6546", 8) end
    shape.Box(x, 0.04, 0, x + 0.12, 0.16, 8, "#8f6546")
end
for i = 0, 17 do
    local side = i * 5 % 3 * 0.05
    shape.Box(-1.15 - side, 0.16, i * 0.445, 1.2 - side, 0.24, i * 0.445 + 0.4, Planks[i * 3 % #Planks + 1])
end
return shape.Mesh()
