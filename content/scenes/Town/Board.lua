-- A board with notes under a little roof.
local shape = require "parts/Blocks"()
for _, x in ipairs {-1.1, 0.98} do shape.Box(x, 0, 0, x + 0.12, 2.2, 0.12, "#8f6546") end
shape.Box(-1, 0.8, 0, 1, 2, 0.1, "#d9ae7c")
for i, note in ipairs {{-0.75, 1.4, "#fffaf0"}, {-0.1, 1.5, "#ffe7a6"}, {0.45, 1.3, "#fffaf0"}, {-0.5, 0.92, "#d6ecf2"}, {0.2, 0.9, "#ffd9df"}} do
    shape.Box(note[1], note[2], -0.03, note[1] + 0.42, note[2] + 0.36 + i % 2 * 0.08, 0, note[3])
end
shape.Face({{-1.35, 2.1, -0.4}, {-1.35, 2.6, 0.06}, {1.35, 2.6, 0.06}, {1.35, 2.1, -0.4}}, "#e8743b")
shape.Face({{1.35, 2.1, 0.5}, {1.35, 2.6, 0.06}, {-1.35, 2.6, 0.06}, {-1.35, 2.1, 0.5}}, "#e8743b")
return shape.Mesh()
