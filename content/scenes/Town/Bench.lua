local shape = require "parts/Blocks"()
for _, x in ipairs {-0.8, 0.68} do shape.Box(x, 0, -0.2, x + 0.12, 0.42, 0.25, "#6f6675") end
for i = 0, 2 do shape.Box(-0.95, 0.42, -0.25 + i * 0.18, 0.95, 0.48, -0.1 + i * 0.18, "#b98a5e") end
for i = 0, 1 do shape.Box(-0.95, 0.6 + i * 0.2, 0.28, 0.95, 0.74 + i * 0.2, 0.33, "#b98a5e") end
return shape.Mesh()
