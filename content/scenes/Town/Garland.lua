-- Ten units of little flags on a rope that hangs down in the middle.
local shape = require "parts/Blocks"()
local Colors = {"#e8743b", "#fffaf0", "#5fa9a0", "#ffd23f", "#d9697a"}

local function height(x) return 0.028 * x * x - 0.7 end

for i = 0, 19 do
    local x = -5 + i * 0.5
    local X, y, Y = x + 0.5, height(x), height(x + 0.5)
    shape.Face({{x, y - 0.03, 0}, {x, y, 0}, {X, Y, 0}, {X, Y - 0.03, 0}}, "#8f6546")
    shape.Face({{x + 0.06, y - 0.02, 0}, {X - 0.06, Y - 0.02, 0}, {x + 0.25, (y + Y) / 2 - 0.45, 0}}, Colors[i % #Colors + 1], {0, 0.5, -0.86})
end
return shape.Mesh()
