-- A bent trunk with eight leaves.
local shape = require "parts/Blocks"()
local function trunk(part) return {1.1 * part * part, 3.6 * part} end
for i = 0, 7 do
    local low, high = trunk(i / 8), trunk((i + 1) / 8)
    shape.Round((low[1] + high[1]) / 2, 0, {{0.2 - i * 0.009, low[2]}, {0.25 - i * 0.012, high[2]}, {0, high[2]}}, i % 2 == 0 and "#a87c52" or "#b98a5e", 7)
end
for i = 1, 8 do
    shape.Move(1.1, 3.55 + i % 2 * 0.12, 0, i * 45 + 10)
    local color = i % 2 == 0 and "#5fae4e" or "#4f9c48"
    local points = {{0, 0, 0}, {0.34, 0.42, 0.7}, {0.3, 0.3, 1.5}, {0, -0.55, 2.5}}
    for step = 1, 3 do
        local a, b = points[step], points[step + 1]
        for _, side in ipairs {1, -1} do
            local face = {{0, a[2], a[3]}, {side * a[1], a[2] - 0.24, a[3]}, {side * b[1], b[2] - 0.24, b[3]}, {0, b[2], b[3]}}
            if side > 0 then face = {face[4], face[3], face[2], face[1]} end
            shape.Face(face, color, {side * 0.25, 0.95, 0})
            shape.Face({face[4], face[3], face[2], face[1]}, color, {side * 0.25, 0.4, 0})
        end
    end
end
shape.Move(0, 0, 0)
for i = 0, 2 do shape.Round(1.1 + math.sin(i * 2.1) * 0.24, math.cos(i * 2.1) * 0.24, {{0.05, 3.1}, {0.17, 3.22}, {0.12, 3.42}, {0, 3.46}}, "#8a5a3c", 7) end
return shape.Mesh()
