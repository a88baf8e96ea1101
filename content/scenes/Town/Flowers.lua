-- Flowers and tufts of grass, in groups beside the streets.
local shape = require "parts/Blocks"()
local Colors = {"#ffffff", "#ffd23f", "#f2728c", "#b79be0", "#ffb0c4"}

for group = 1, 46 do
    local angle, far = group * 2.39996, 10.5 + group * 11 % 23
    local x, z = math.sin(angle) * far, math.cos(angle) * far
    if math.abs(x) > 3.2 and math.abs(z) > 3.2 and not (x > 3 and z < -6) then  -- neither on streets nor in the lake
        for i = 1, 7 do
            local at, away = i * 2.4 + group, 0.2 + i * 0.13
            local px, pz, size = x + math.sin(at) * away, z + math.cos(at) * away, 0.1 + i % 3 * 0.025
            if i % 3 == 0 then
                shape.Round(px, pz, {{0.14, 0}, {0.09, 0.2}, {0, 0.42}}, "#5f9f45", 4)
            else
                shape.Round(px, pz, {{size, 0.2}, {0, 0.27}}, Colors[group % #Colors + 1], 6)
            end
        end
    end
end
return shape.Mesh()
