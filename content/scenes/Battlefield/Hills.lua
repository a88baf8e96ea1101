-- Far off, all around.
local shape = require "parts/Blocks"()
for i = 1, 15 do
    local angle, size, dome = i / 15 * 2 * math.pi, 12 + i * 7 % 5 * 2.4, {}
    for step = 0, 6 do dome[step + 1] = {size * 1.5 * math.cos(step / 12 * math.pi), size * 0.42 * math.sin(step / 12 * math.pi) - 0.5} end
    shape.Round(math.sin(angle) * 56, math.cos(angle) * 56, dome, i % 2 == 0 and "#7fb86b" or "#6fa968", 20)
end
return shape.Mesh()
