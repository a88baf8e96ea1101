-- What hangs outside the guild hall: four banners, and a sign over the door, each with a star.
local shape = require "parts/Blocks"()

local function star(x, y, z, size, color)
    for i = 0, 4 do
        local function corner(step, away)
            local angle = (i + step) / 5 * 2 * math.pi
            return {x + math.sin(angle) * size * away, y + math.cos(angle) * size * away, z}
        end
        shape.Face({{x, y, z}, corner(-0.5, 0.45), corner(0, 1), corner(0.5, 0.45)}, color, {0, 0, -1})
    end
end

for _, x in ipairs {-4.1, -1.25, 1.25, 4.1} do
    shape.Box(x - 0.5, 3.35, -3.9, x + 0.5, 3.43, -3.78, "#8f6546")
    shape.Face({{x - 0.42, 1.4, -3.84}, {x - 0.42, 3.35, -3.84}, {x + 0.42, 3.35, -3.84}, {x + 0.42, 1.4, -3.84}, {x, 1.05, -3.84}}, "#4f6fb5")
    star(x, 2.4, -3.87, 0.3, "#ffd23f")
end
shape.Box(-0.5, 2.45, -3.95, 0.5, 3.2, -3.6, "#b98a5e")
star(0, 2.82, -3.98, 0.34, "#ffd23f")
return shape.Mesh()
