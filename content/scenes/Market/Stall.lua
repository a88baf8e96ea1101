-- A stall of wood under a striped awning. Its front faces -z.
local shape = require "parts/Blocks"()
local box, face = shape.Box, shape.Face

local Half, Wood, Dark, Light = 1.9, "#b98a5e", "#8f6546", "#d9ae7c"

box(-Half, 0, 0.9, Half, 2.5, 1, "#9c7350")  -- the back wall
for i = 0, 5 do box(-Half + i * 0.64, 0, 0.88, -Half + i * 0.64 + 0.03, 2.5, 0.9, Dark) end
for _, x in ipairs {-Half, Half - 0.14} do box(x, 0, -0.5, x + 0.14, 2.35, -0.36, Dark) end
for i = 0, 5 do
    local x = -Half + 0.16 + i * 0.6
    box(x, 0, -0.44, x + 0.57, 0.78, -0.2, i % 2 == 0 and Wood or "#c2946a")
end
box(-Half - 0.1, 0.78, -0.62, Half + 0.1, 0.9, 0.2, Light)

-- The awning comes down to the front, and ends in a row of tongues.
local Stripes, Tongue = 8, 7
for i = 0, Stripes - 1 do
    local wide = (2 * Half + 0.5) / Stripes
    local x, color = -Half - 0.25 + i * wide, i % 2 == 0 and "#e8743b" or "#fffaf0"
    face({{x, 2.25, -0.95}, {x, 2.95, 0.8}, {x + wide, 2.95, 0.8}, {x + wide, 2.25, -0.95}}, color)
    local edge = {}
    for corner = 0, Tongue do
        local angle = corner / Tongue * math.pi
        edge[#edge + 1] = {x + wide / 2 + math.cos(angle) * wide / 2, 2.1 - math.sin(angle) * wide / 2, -0.95}
    end
    face({{x, 2.25, -0.95}, {x + wide, 2.25, -0.95}, unpack(edge)}, color, {0, 0.2, -0.98})
end
return shape.Mesh()
