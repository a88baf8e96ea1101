-- Baskets of fruit on a stall.
local shape = require "parts/Blocks"()
for i, color in ipairs {"#e4566e", "#ffb52e", "#8cc152", "#9a6fc0"} do
    local x = -1.95 + i * 0.78
    shape.Round(x, -0.2, {{0.24, 0.9}, {0.33, 1.1}, {0.27, 1.1}}, {"#c99a63", "#b5854f"}, 10)
    for fruit = 0, 5 do
        local angle = fruit / 5 * 2 * math.pi
        local away, y = fruit == 5 and 0 or 0.17, fruit == 5 and 1.14 or 1.04
        shape.Round(x + math.sin(angle) * away, -0.2 + math.cos(angle) * away, {{0.05, y}, {0.12, y + 0.06}, {0.1, y + 0.16}, {0, y + 0.21}}, color, 6)
    end
end
return shape.Mesh()
