-- A meadow with a paved square in the middle, streets and a lake.
local shape = require "parts/Blocks"()
local Stones = {"#ecd9ae", "#e6d0a1", "#f1e0ba", "#e9d4a8", "#dfc89a"}
local stone = 0

local function disc(radius, y, color, x, z) shape.Oval(x or 0, z or 0, radius, radius, y, color, 48) end

local function pave(corners)
    stone = stone + 1
    shape.Face(corners, Stones[(stone * 7 + math.floor(stone / 3) * 3) % #Stones + 1], {0, 1, 0})
end

-- A street from one place to another, in rows of stones of different widths.
local function street(x, z, X, Z, width)
    local length = math.sqrt((X - x) ^ 2 + (Z - z) ^ 2)
    shape.Move(x, 0, z, math.deg(math.atan2(X - x, Z - z)))
    shape.Face({{-width / 2 - 0.25, 0.03, 0}, {-width / 2 - 0.25, 0.03, length}, {width / 2 + 0.25, 0.03, length}, {width / 2 + 0.25, 0.03, 0}}, "#c9b182", {0, 1, 0})
    local rows = math.floor(length / 0.85)
    for row = 0, rows - 1 do
        local from, left, i = row * length / rows, -width / 2 - 0.1 * (row % 3), row
        while left < width / 2 - 0.3 do
            local right = math.min(left + 0.8 + i * 5 % 4 * 0.16, width / 2 + 0.1 * (row % 2))
            pave {{left, 0.04, from}, {left, 0.04, from + length / rows - 0.08}, {right - 0.08, 0.04, from + length / rows - 0.08}, {right - 0.08, 0.04, from}}
            left, i = right, i + 1
        end
    end
    shape.Move(0, 0, 0)
end

disc(90, -0.06, "#79b257")
disc(36, 0.01, "#86c058")
for i = 1, 26 do  -- spots of lighter and darker grass
    disc(1.5 + i * 5 % 7 * 0.4, 0.012 + i * 0.0004, i % 2 == 0 and "#8fc862" or "#80ba54", math.sin(i * 2.4) * (9 + i), math.cos(i * 2.4) * (9 + i * 0.9))
end
-- The lake, with sand around.
for _, more in ipairs {0.9, 0} do
    for _, part in ipairs {{24.5, -15.5, 7.8}, {34, -18, 9}, {45, -22, 11}} do
        disc(part[3] + more, more > 0 and 0.028 or 0.034, more > 0 and "#ecd9ae" or "#62bcd4", part[1], part[2])
    end
end
for i = 1, 12 do disc(0.5 + i % 3 * 0.25, 0.036, "#7fcbdd", 20 + i * 7 % 17, -20 + i * 5 % 11) end

street(0, 8, 0, 20.8, 3.6)
street(0, -8, 0, -60, 3.6)
street(1.8, -13, 16.4, -13, 2.8)
street(8, 0, 16, 0, 3.6)
street(-8, 0, -15, 0, 3.6)

-- Round squares, paved in rings.
for _, square in ipairs {{0, 0, 9}, {20, -0.2, 5}, {-18, 0, 4}} do
    local x, z, radius = unpack(square)
    disc(radius, 0.045, "#c9b182", x, z)
    shape.Move(x, 0.06, z)
    for ring = 0, radius - 1 do
        local inner, outer = ring + 0.04, ring + 0.96
        local count = math.max(5, math.floor(2 * math.pi * (ring + 0.5) / 1.05))
        for i = 0, count - 1 do
            local from = (i + ring * 0.37) / count * 2 * math.pi
            local to = from + 2 * math.pi / count - 0.08 / (ring + 0.5)
            pave {{math.sin(from) * inner, 0, math.cos(from) * inner}, {math.sin(from) * outer, 0, math.cos(from) * outer},
                  {math.sin(to) * outer, 0, math.cos(to) * outer}, {math.sin(to) * inner, 0, math.cos(to) * inner}}
        end
    end
    shape.Move(0, 0, 0)
end

-- Hills all around.
for i = 1, 16 do
    local angle, size = i / 16 * 2 * math.pi, 15 + i * 7 % 5 * 2.5
    local x, z, dome = math.sin(angle) * 78, math.cos(angle) * 78, {}
    for step = 0, 6 do dome[step + 1] = {size * 1.5 * math.cos(step / 12 * math.pi), size * 0.36 * math.sin(step / 12 * math.pi) - 0.5} end
    shape.Round(x, z, dome, i % 2 == 0 and "#8cc46c" or "#7dba66", 20)
end
return shape.Mesh()
