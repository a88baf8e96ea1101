-- Where one can walk, between the trees.
local corners = {}
for i = 1, 32 do
    local angle = i / 32 * 2 * math.pi
    corners[i] = {math.sin(angle) * 29, 0.05, math.cos(angle) * 29}
end
local shape = require "parts/Blocks"()
shape.Face(corners, "#ffffff", {0, 1, 0})
return shape.Mesh()
