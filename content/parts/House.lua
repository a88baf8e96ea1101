-- A timbered house with a curved roof, whose front faces -z. look: its Width, Depth and Height up to the roof, and the
-- colours of Walls, Roof and Door. With Passage, it has an open entrance of that width in place of a door.
local Blocks = require "parts/Blocks"

local Wood, Stone, Frame, Pane = "#9a6b4a", "#b8b0a4", "#fffaf0", "#9fd3df"
local Flowers = {"#f2728c", "#ffd23f", "#ffffff", "#f2a04a"}

local function shade(color, part)
    return (color:gsub("%x%x", function(pair) return ("%02x"):format(math.min(255, math.floor(tonumber(pair, 16) * part))) end))
end

return function(look)
    local shape = Blocks()
    local box, face = shape.Box, shape.Face
    local w, d, top = look.Width / 2, look.Depth / 2, look.Height

    -- A window in the wall at z = front.
    local function window(x, y, front)
        box(x - 0.52, y - 0.6, front - 0.07, x + 0.52, y + 0.6, front, Frame)
        for _, column in ipairs {-0.42, 0.03} do
            for _, row in ipairs {-0.5, 0.03} do box(x + column, y + row, front - 0.09, x + column + 0.39, y + row + 0.47, front, Pane) end
        end
        for _, side in ipairs {-0.82, 0.54} do box(x + side, y - 0.58, front - 0.06, x + side + 0.28, y + 0.58, front, look.Door) end
        box(x - 0.6, y - 0.84, front - 0.36, x + 0.6, y - 0.6, front, Wood)
        for i = 0, 5 do
            local at = x - 0.5 + i * 0.2
            shape.Round(at, front - 0.2, {{0.13, y - 0.62}, {0.15, y - 0.5}, {0, y - 0.38}}, i % 2 == 0 and "#5da04e" or Flowers[i % 4 + 1], 6)
        end
    end

    local way = look.Passage and look.Passage / 2
    for _, part in ipairs(way and {{-w, -way, -d}, {way, w, -d}, {-way, way, 0.2}} or {{-w, w, -d}}) do
        local left, right, front = unpack(part)
        box(left, 0, front, right, top, d, front == -d and look.Walls or shade(look.Walls, 0.8))
        if front == -d then box(left - 0.08, 0, front - 0.08, right + (right == w and 0.08 or 0), 0.4, d + 0.08, Stone) end
    end
    if way then
        box(-way, 2.5, -d, way, top, 0.2, look.Walls)
        face({{-way, 0.03, -d}, {-way, 0.03, 0.2}, {way, 0.03, 0.2}, {way, 0.03, -d}}, "#d9ae7c")
        for _, side in ipairs {-way - 0.22, way} do box(side, 0, -d - 0.12, side + 0.22, 2.5, -d, Wood) end
        box(-way - 0.34, 2.5, -d - 0.16, way + 0.34, 2.75, -d, Wood)
    else
        box(-0.72, 0, -d - 0.1, 0.72, 2.15, -d, Wood)
        box(-0.56, 0, -d - 0.13, 0.56, 2, -d, look.Door)
        box(0.34, 0.9, -d - 0.19, 0.44, 1, -d, "#ffd98a")
        box(-0.9, 0, -d - 0.7, 0.9, 0.14, -d, Stone)
    end
    for _, x in ipairs {-w - 0.03, w - 0.19} do box(x, 0.4, -d - 0.05, x + 0.22, top, -d + 0.2, Wood) end
    box(-w, top - 0.24, -d - 0.05, w, top, -d, Wood)

    local room = w - (way or 0.7)
    for _, side in ipairs {-1, 1} do window(side * (w - room / 2), 1.55, -d) end
    for _, yaw in ipairs {90, -90} do
        shape.Move(0, 0, 0, yaw)
        window(0, 1.55, -w)
    end
    shape.Move(0, 0, 0)

    -- The roof is steeper the higher it gets. Under it, the side walls go on.
    local Rows, rise, out = 6, look.Depth * 0.62, d + 0.7
    local function row(i) return out * (1 - i / Rows), top - 0.25 + rise * (i / Rows) ^ 1.25 end
    for i = 0, Rows - 1 do
        local z, y = row(i)
        local Z, Y = row(i + 1)
        local color, x = shade(look.Roof, i % 2 == 0 and 1 or 0.92), w + 0.45
        for _, side in ipairs {1, -1} do
            shape.Move(0, 0, 0, side == 1 and 0 or 180)
            face({{-x, y, -z}, {-x, Y, -Z}, {x, Y, -Z}, {x, y, -z}}, color)
            face({{-x, y - 0.1, -z}, {-x, y, -z}, {x, y, -z}, {x, y - 0.1, -z}}, shade(look.Roof, 0.75))  -- the eaves: seen only in row 0
            face({{x, y - 0.2, -z}, {x, Y - 0.2, -Z}, {-x, Y - 0.2, -Z}, {-x, y - 0.2, -z}}, shade(look.Walls, 0.8))
            for _, edge in ipairs {-x, x} do
                local rim = {{edge, y - 0.2, -z}, {edge, Y - 0.2, -Z}, {edge, Y, -Z}, {edge, y, -z}}
                face(edge > 0 and {rim[4], rim[3], rim[2], rim[1]} or rim, Frame)
            end
            local near, far = math.min(z, d), math.min(Z, d)
            local wall = {{w, top - 0.3, -near}, {w, y - 0.05, -near}, {w, Y - 0.05, -far}, {w, top - 0.3, -far}}
            face(wall, look.Walls, {1, 0, 0})
            face({{-w, top - 0.3, -far}, {-w, Y - 0.05, -far}, {-w, y - 0.05, -near}, {-w, top - 0.3, -near}}, look.Walls, {-1, 0, 0})
        end
    end
    shape.Move(0, 0, 0)
    local peak = top - 0.25 + rise
    shape.Box(-w - 0.5, peak - 0.08, -0.14, w + 0.5, peak + 0.1, 0.14, shade(look.Roof, 0.8))
    shape.Box(w * 0.45, peak - 1.6, 0.5, w * 0.45 + 0.75, peak + 0.7, 1.2, Stone)
    shape.Box(w * 0.45 - 0.1, peak + 0.7, 0.4, w * 0.45 + 0.85, peak + 0.9, 1.3, "#8f877c")
    return shape.Mesh()
end
