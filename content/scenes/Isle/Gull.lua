-- A bird with wide wings.
local shape = require "parts/Blocks"()
for _, side in ipairs {1, -1} do
    local points = {{0, 0.06, 0.18}, {side * 0.55, 0.26, 0.14}, {side * 0.6, 0.24, -0.12}, {0, 0.04, -0.16}}
    local tip = {points[2], {side * 1.2, 0.1, -0.06}, points[3]}
    for _, part in ipairs {{points, "#fffaf0"}, {tip, "#8e979f"}} do
        local back = {}
        for i, corner in ipairs(part[1]) do back[#part[1] + 1 - i] = corner end
        shape.Face(part[1], part[2], {0, 1, 0})
        shape.Face(back, part[2], {0, 1, 0})
    end
end
shape.Box(-0.07, -0.04, -0.34, 0.07, 0.1, 0.34, "#fffaf0")
shape.Box(-0.03, 0, 0.34, 0.03, 0.06, 0.46, "#ee9a3f")
return shape.Mesh()
