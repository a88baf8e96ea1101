-- A field of trodden earth with a rim of flat stones, and around it grass with tufts and flowers. The field is wider than deep.
local shape = require "parts/Blocks"()
local Wide = 1.35

local function oval(radius, y, color, x, z) shape.Oval(x or 0, z or 0, radius * Wide, radius, y, color, 64) end

oval(70, -0.06, "#74ad54")
oval(14, 0, "#86c058")
for i = 1, 22 do  -- spots of lighter and darker grass
    oval(0.9 + i * 5 % 7 * 0.25, 0.004 + i * 0.0003, i % 2 == 0 and "#8fc862" or "#80ba54", math.sin(i * 2.4) * (8 + i * 0.4), math.cos(i * 2.4) * (7 + i * 0.3))
end
oval(5.5, 0.02, "#cdb27c")
oval(5.2, 0.024, "#dcc793")
for i = 1, 16 do  -- spots of lighter and darker earth
    oval(0.35 + i * 5 % 7 * 0.13, 0.025 + i * 0.0002, i % 2 == 0 and "#e3d0a0" or "#d4bd87", math.sin(i * 2.4) * (0.6 + i * 0.33), math.cos(i * 2.4) * (0.3 + i * 0.26))
end

-- The rim: flat stones, none like the next.
for i = 1, 44 do
    local angle, size = i / 44 * 2 * math.pi, 0.3 + i * 7 % 5 * 0.035
    shape.Move(math.sin(angle) * 5.55 * Wide, 0, math.cos(angle) * 5.55, math.deg(angle) + i * 7 % 3 * 9)
    shape.Round(0, 0, {{size, 0}, {size * 0.94, 0.12}, {size * 0.7, 0.17}, {0, 0.18}}, i % 3 == 0 and "#b3adbb" or "#a59fb0", 7)
end

local Flowers = {"#ffffff", "#ffd23f", "#f2728c"}
shape.Move(0, 0, 0)
for group = 1, 34 do
    local angle, away = group * 2.39996, 6.4 + group * 11 % 17 * 0.42
    local x, z = math.sin(angle) * away * Wide, math.cos(angle) * away
    for i = 1, 5 do
        local px, pz = x + math.sin(i * 2.4 + group) * 0.16 * i, z + math.cos(i * 2.4 + group) * 0.16 * i
        if (i + group) % 3 > 0 then
            shape.Round(px, pz, {{0.12, 0}, {0.08, 0.16}, {0, 0.36}}, "#5f9f45", 4)
        else
            shape.Round(px, pz, {{0.11, 0.2}, {0, 0.27}}, Flowers[group % #Flowers + 1], 6)
        end
    end
end
return shape.Mesh()
