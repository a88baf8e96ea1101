-- Three units of white fence.
local shape = require "parts/Blocks"()
for _, y in ipairs {0.3, 0.62} do shape.Box(-1.5, y, -0.03, 1.5, y + 0.09, 0.03, "#efe6d6") end
for i = 0, 7 do
    local x = -1.42 + i * 0.4
    shape.Box(x - 0.07, 0, -0.07, x + 0.07, 0.85, -0.02, "#fffaf0")
    shape.Face({{x - 0.07, 0.85, -0.07}, {x, 0.96, -0.07}, {x + 0.07, 0.85, -0.07}}, "#fffaf0")
end
return shape.Mesh()
