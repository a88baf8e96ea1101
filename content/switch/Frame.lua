-- Two posts and a lintel, like those of the gates in the level.
local shape = require "parts/Blocks"()
local function beam(x, y, X, Y, z, color) shape.Face({{x, y, z}, {x, Y, z}, {X, Y, z}, {X, y, z}}, color, {0, 0, -1}) end
for _, side in ipairs {-1, 1} do
    local inner, outer = side * 190, side * 250
    beam(math.min(inner, outer), -330, math.max(inner, outer), 260, 0, "#8a6246")
    beam(math.min(inner, inner + side * 10), -330, math.max(inner, inner + side * 10), 260, -1, "#75523a")
end
beam(-300, 240, 300, 320, -2, "#9b7050")
beam(-260, 320, 260, 346, -2, "#75523a")
for i = -2, 2 do beam(i * 100 - 8, 272, i * 100 + 8, 288, -3, "#ffd98a") end
return shape.Mesh()
