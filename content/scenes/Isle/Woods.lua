-- A mountain with a wooden gate: the way to the woods behind it.
local shape = require "parts/Blocks"()
local Stone, Light, Wood = "#a9a49c", "#bdb8ae", "#9a6b4a"

local function hill(x, z, radius, high, top)
    local steps = {}
    for i = 0, 5 do
        local angle = i / 5 * math.pi / 2
        steps[i + 1] = {radius * math.cos(angle) ^ 0.8, high * math.sin(angle)}
    end
    steps[6][1] = 0
    shape.Round(x, z, steps, {Stone, Light, Stone}, 9)
    if top then shape.Round(x, z, {{radius * 0.56, high * 0.8}, {radius * 0.46, high * 0.97}, {0, high * 1.08}}, "#8cc46c", 9) end
end
hill(0, 3.4, 4.4, 6, true)
hill(-4, 3, 2.8, 3.2, true)
hill(3.8, 3.6, 3, 3.8, true)

shape.Box(-1.25, 0, -0.95, 1.25, 2.9, 0.4, Stone)
shape.Face({{-0.95, 0.02, -0.97}, {-0.95, 2.3, -0.97}, {0.95, 2.3, -0.97}, {0.95, 0.02, -0.97}}, "#3f5a48")
for _, x in ipairs {-1.2, 0.95} do shape.Box(x, 0, -1.2, x + 0.25, 2.5, -0.94, Wood) end
shape.Box(-1.5, 2.4, -1.25, 1.5, 2.68, -0.9, Wood)
for i = 0, 6 do shape.Round(-1.2 + i * 0.4, -1.1, {{0.26, 2.66}, {0.3, 2.82}, {0, 3.02}}, i % 2 == 0 and "#6aa85c" or "#5f9f4e", 6) end
return shape.Mesh()
