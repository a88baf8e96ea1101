-- The board of the signpost, which points along z.
local shape = require "parts/Blocks"()
local Wood, Edge = "#fffaf0", "#e8743b"
local function board(half, back, front, tip, color)
    for side = -1, 1, 2 do
        local x = side * half
        local corners = {{x, -0.2, back}, {x, 0.2, back}, {x, 0.2, front}, {x, 0, tip}, {x, -0.2, front}}
        if side < 0 then corners = {corners[5], corners[4], corners[3], corners[2], corners[1]} end
        shape.Face(corners, color)
    end
    for _, edge in ipairs {{0.2, back, 0.2, front}, {0.2, front, 0, tip}, {0, tip, -0.2, front}, {-0.2, front, -0.2, back}, {-0.2, back, 0.2, back}} do
        local y, z, Y, Z = unpack(edge)
        shape.Face({{-half, y, z}, {-half, Y, Z}, {half, Y, Z}, {half, y, z}}, Edge)
    end
end
board(0.06, -0.55, 0.85, 1.25, Wood)
return shape.Mesh()
