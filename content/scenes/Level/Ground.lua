-- A way through the woods, from the landing in the west to its end in the east, with a branch to the door in the rock.
local shape = require "parts/Blocks"()
local Up = {0, 1, 0}

local function middle(x) return 0.1 + 0.5 * math.sin(x * 0.21) end  -- returns z of the middle of the way

-- A strip along the way. half: how far it reaches to both sides.
local function strip(from, to, half, y, color)
    for x = from, to - 1 do
        local a, b = half + 0.14 * math.sin(x * 1.7), half + 0.14 * math.sin((x + 1) * 1.7)
        shape.Face({{x, y, middle(x) - a}, {x, y, middle(x) + a}, {x + 1, y, middle(x + 1) + b}, {x + 1, y, middle(x + 1) - b}}, color, Up)
    end
end

shape.Face({{-70, -0.06, -14}, {-70, -0.06, 60}, {100, -0.06, 60}, {100, -0.06, -14}}, "#6fa851", Up)
for i = 1, 60 do  -- spots of lighter grass
    shape.Oval(-34 + i * 1.6, -7 + i * 7 % 19, 1.6 + i * 5 % 7 * 0.4, 0.7 + i * 3 % 5 * 0.2, -0.05 + i * 0.0006, i % 2 == 0 and "#82bb5a" or "#78b154")
end
strip(-22, 41, 1.75, 0.01, "#c6a970")
strip(-22, 41, 1.5, 0.015, "#dcc38d")
shape.Face({{24.3, 0.012, 0.6}, {24.6, 0.012, 6}, {27.4, 0.012, 6}, {27.9, 0.012, 0.6}}, "#c6a970", Up)
shape.Face({{24.7, 0.016, 0.4}, {24.9, 0.016, 6}, {27.1, 0.016, 6}, {27.5, 0.016, 0.4}}, "#dcc38d", Up)
for i = 1, 44 do  -- lighter and darker spots on the way
    local x = -20 + i * 1.36
    shape.Oval(x, middle(x) - 0.8 + i * 5 % 8 * 0.22, 0.3 + i * 7 % 5 * 0.12, 0.14 + i * 3 % 4 * 0.05, 0.017 + i * 0.0002, i % 2 == 0 and "#e6d3a4" or "#d0b47c")
end
for i = 1, 58 do
    local x, side, size = -21 + i * 1.15, i % 2 == 0 and 1 or -1, 0.14 + i * 7 % 5 * 0.05
    if x > -10.5 and x < 40 and (side < 0 or x < 23.4 or x > 28.6) then
        shape.Round(x, middle(x) + side * 1.95, {{size, 0}, {size * 0.85, size * 0.5}, {0, size * 0.75}}, i % 3 == 0 and "#b3adbb" or "#a09aab", 7)
    end
end

-- Tufts of grass, flowers and toadstools, all beside the ways.
local Flowers = {"#ffffff", "#ffd23f", "#f2728c", "#b79be0"}
for group = 1, 90 do
    local x, row = -30 + group * 0.92, group % 5
    local z = row == 0 and -6.4 + group % 3 * 0.8 or row == 1 and -3.6 - group % 4 * 0.4 or 3 + row * 1.1 + group % 3 * 0.5
    if (x < 23 or x > 29 or z < 0) and (x > -10 or math.abs(z) > 5.6) then
        for i = 1, 5 do
            local px, pz = x + math.sin(i * 2.4 + group) * 0.17 * i, z + math.cos(i * 2.4 + group) * 0.13 * i
            if (i + group) % 3 > 0 then
                shape.Round(px, pz, {{0.13, 0}, {0.09, 0.18}, {0, 0.42}}, i % 2 == 0 and "#5a9a45" or "#4f8d40", 4)
            elseif group % 7 == 0 then
                shape.Round(px, pz, {{0.05, 0}, {0.045, 0.2}}, "#fff3dc", 6)
                shape.Round(px, pz, {{0.16, 0.18}, {0.12, 0.28}, {0, 0.34}}, "#d9583f", 8)
            else
                shape.Round(px, pz, {{0.11, 0.22}, {0, 0.29}}, Flowers[group % #Flowers + 1], 6)
            end
        end
    end
end
return shape.Mesh()
