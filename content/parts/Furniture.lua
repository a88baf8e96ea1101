-- Furniture of the home and the guild hall. Each function makes the mesh of one piece, which stands on the floor and looks along -z.
local Blocks = require "parts/Blocks"
local Furniture = {}

local Wood, Light, Dark, Stone = "#b98a5e", "#d9ae7c", "#8f6546", "#b8b0a4"

local function legs(shape, w, d, high, thick)
    for _, x in ipairs {-w, w - thick} do
        for _, z in ipairs {-d, d - thick} do shape.Box(x, 0, z, x + thick, high, z + thick, Dark) end
    end
end

function Furniture.Bed(cover)
    local shape = Blocks()
    legs(shape, 0.85, 1.3, 0.35, 0.14)
    shape.Box(-0.85, 0.3, -1.3, 0.85, 0.5, 1.3, Wood)
    shape.Box(-0.78, 0.5, -1.24, 0.78, 0.7, 1.2, "#fffaf0")
    shape.Box(-0.82, 0.52, -1.28, 0.82, 0.77, 0.45, cover)
    shape.Box(-0.82, 0.7, 0.3, 0.82, 0.79, 0.62, "#ffffff")
    shape.Box(-0.55, 0.7, 0.72, 0.55, 0.88, 1.14, "#ffffff")
    shape.Box(-0.9, 0.3, 1.22, 0.9, 1.35, 1.34, Light)
    shape.Box(-0.9, 0.3, -1.36, 0.9, 0.85, -1.28, Light)
    return shape.Mesh()
end

function Furniture.Table(width, depth, cloth)
    local shape = Blocks()
    local w, d = width / 2, depth / 2
    legs(shape, w - 0.1, d - 0.1, 0.72, 0.12)
    shape.Box(-w, 0.72, -d, w, 0.82, d, Light)
    if cloth then shape.Box(-w * 0.45, 0.6, -d - 0.02, w * 0.45, 0.835, d + 0.02, cloth) end
    for x = -w + 0.6, w - 0.5, 1.3 do  -- a bowl of fruit here and there, and mugs
        shape.Round(x, 0.08, {{0.12, 0.83}, {0.26, 1}, {0.2, 1}}, "#7fb0c9", 10)
        for i = 0, 2 do
            local angle = i / 3 * 2 * math.pi
            shape.Round(x + math.sin(angle) * 0.1, 0.08 + math.cos(angle) * 0.1, {{0.05, 0.95}, {0.1, 1.02}, {0, 1.12}}, i == 0 and "#ffb52e" or "#e4566e", 6)
        end
        shape.Round(x + 0.5, -0.15, {{0.08, 0.82}, {0.09, 1.02}, {0.06, 1.02}}, "#fffaf0", 8)
    end
    return shape.Mesh()
end

function Furniture.Seat(width)
    local shape = Blocks()
    legs(shape, width / 2, 0.2, 0.42, 0.1)
    shape.Box(-width / 2 - 0.03, 0.42, -0.23, width / 2 + 0.03, 0.5, 0.23, Wood)
    return shape.Mesh()
end

function Furniture.Shelf()
    local shape = Blocks()
    shape.Box(-0.9, 0, 0.16, 0.9, 2.3, 0.22, Dark)
    for _, x in ipairs {-0.95, 0.87} do shape.Box(x, 0, -0.22, x + 0.08, 2.35, 0.22, Wood) end
    local Books = {"#d9697a", "#5fa9a0", "#ffcf5c", "#6f8fc9", "#9a7ac0", "#f2ead8"}
    for board = 0, 3 do
        local y, x, i = 0.1 + board * 0.72, -0.84, board * 2
        shape.Box(-0.9, y - 0.06, -0.22, 0.9, y, 0.2, Light)
        while board < 3 and x < 0.62 do
            local thick, high = 0.1 + i * 3 % 4 * 0.025, 0.4 + i * 5 % 3 * 0.07
            if i % 7 ~= 5 then shape.Box(x, y, -0.14, x + thick - 0.012, y + high, 0.14, Books[i * 5 % #Books + 1]) end
            x, i = x + thick, i + 1
        end
    end
    return shape.Mesh()
end

function Furniture.Fireplace(width)
    local shape = Blocks()
    local w = width / 2
    for _, x in ipairs {-w, w - 0.4} do shape.Box(x, 0, -0.35, x + 0.4, 1.5, 0.35, Stone) end
    shape.Box(-w, 1.2, -0.35, w, 1.6, 0.35, Stone)
    shape.Box(-w - 0.12, 1.6, -0.45, w + 0.12, 1.74, 0.35, Dark)
    shape.Box(-w * 0.7, 1.74, -0.1, w * 0.7, 3.7, 0.35, "#c7bfb3")
    shape.Box(-w + 0.4, 0, 0.25, w - 0.4, 1.2, 0.33, "#4a3f42")
    shape.Box(-w - 0.1, 0, -0.8, w + 0.1, 0.08, -0.3, "#a39b90")
    for i = -1, 1 do shape.Box(i * 0.28 - 0.11, 0.08, -0.2, i * 0.28 + 0.11, 0.28, 0.2, i == 0 and "#7a5138" or Dark) end
    return shape.Mesh()
end

function Furniture.Chest()
    local shape = Blocks()
    shape.Box(-0.55, 0, -0.35, 0.55, 0.45, 0.35, Wood)
    shape.Box(-0.58, 0.45, -0.38, 0.58, 0.7, 0.38, Light)
    for _, x in ipairs {-0.42, 0.3} do shape.Box(x, 0, -0.4, x + 0.12, 0.72, 0.4, "#6f6675") end
    shape.Box(-0.1, 0.34, -0.42, 0.1, 0.56, -0.36, "#ffd23f")
    return shape.Mesh()
end

function Furniture.Plant()
    local shape = Blocks()
    shape.Round(0, 0, {{0.2, 0}, {0.3, 0.42}, {0.33, 0.5}, {0.26, 0.5}, {0, 0.46}}, "#d9805a", 12)
    for i = 0, 7 do
        local angle, away = i * 2.4, 0.06 + i * 0.025
        shape.Round(math.sin(angle) * away * 1.4, math.cos(angle) * away * 1.4, {{0.05, 0.45}, {0.15, 0.85 + i % 3 * 0.15}, {0, 1.25 + i % 3 * 0.2}}, i % 2 == 0 and "#5da04e" or "#74b862", 6)
    end
    return shape.Mesh()
end

-- Rings of colours, from the outer one in.
function Furniture.Rug(radius, colors)
    local shape = Blocks()
    for i, color in ipairs(colors) do
        local outer = radius * (1 - (i - 1) / #colors)
        shape.Round(0, 0, {{outer, 0.01 * i}, {0, 0.01 * i + 0.001}}, color, 32)
    end
    return shape.Mesh()
end

return Furniture
