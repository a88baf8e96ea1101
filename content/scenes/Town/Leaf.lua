-- One half of a door. It hangs on its left edge.
local shape = require "parts/Blocks"()
shape.Box(0, 0.04, -0.05, 1.08, 2.48, 0.05, "#5fa9a0")
for _, y in ipairs {0.3, 1.35} do shape.Box(0.18, y, -0.08, 0.9, y + 0.85, 0.08, "#79bdb2") end
shape.Round(0.98, -0.1, {{0.05, 1.15}, {0.07, 1.2}, {0, 1.27}}, "#ffd98a", 6)
return shape.Mesh()
