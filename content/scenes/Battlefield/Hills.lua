-- Hills far off, all around the battlefield. Each is only the upper part of a dome: its steep lower part would be dark.
local shape = require "parts/Blocks"()
for i = 1, 15 do
    local angle, size, dome = i / 15 * 2 * math.pi, 16 + i * 7 % 5 * 3, {}
    for step = 0, 6 do
        local up = math.rad(35 + 55 * step / 6)
        dome[step + 1] = {size * 1.6 * math.cos(up), size * 0.8 * (math.sin(up) - 0.6)}
    end
    shape.Round(math.sin(angle) * 56, math.cos(angle) * 56, dome, i % 2 == 0 and "#7fb86b" or "#6fa968", 24)
end
return shape.Mesh()
