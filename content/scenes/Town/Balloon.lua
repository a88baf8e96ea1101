-- A striped balloon with a basket, big enough for three.
local shape = require "parts/Blocks"()
local cover = {}
for i = 0, 12 do
    local part = i / 12
    cover[i + 1] = {math.max(0, 2.6 * math.sin(math.pi * (0.1 + 0.9 * part)) ^ 0.8), 3.4 + 5.6 * part ^ 0.9}
end
cover[13][1] = 0
shape.Round(0, 0, cover, {"#e8743b", "#e8743b", "#fffaf0", "#fffaf0"}, 20)
shape.Round(0, 0, {{0.62, 0.35}, {0.75, 1.2}, {0.82, 1.3}, {0.68, 1.3}, {0.6, 0.6}, {0, 0.6}}, {"#b98a5e", "#a87a50"}, 12)
for _, x in ipairs {-0.55, 0.55} do
    for _, z in ipairs {-0.5, 0.5} do shape.Box(x - 0.02, 1.2, z - 0.02, x + 0.02, 3.7, z + 0.02, "#8f6546") end
end
return shape.Mesh()
