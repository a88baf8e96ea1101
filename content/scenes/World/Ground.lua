-- The sea with its islands, as one sees them from a balloon. Each is a few round hills that grow together, with a beach around them.
local shape = require "parts/Blocks"()

local function disc(x, z, radius, y, color)
    local corners = {}
    for i = 1, 32 do
        local angle = i / 32 * 2 * math.pi
        corners[i] = {x + math.sin(angle) * radius, y, z + math.cos(angle) * radius}
    end
    shape.Face(corners, color, {0, 1, 0})
end

disc(0, 30, 190, -0.3, "#55abd1")
for i = 1, 46 do  -- spots of darker and lighter water
    local angle, away = i * 2.39996, 12 + i * 2.1
    disc(math.sin(angle) * away * 1.3, 12 + math.cos(angle) * away, 1.3 + i * 7 % 5 * 0.5, -0.28 + i % 5 * 0.01, i % 2 == 0 and "#4ea3ca" or "#5db3d7")
end

-- rounds: the round hills of an island, each {to the east of its middle, to the north, radius}.
local function island(x, z, grass, light, rounds)
    for _, ring in ipairs {{3.2, -0.2, "#74c3dc"}, {2.2, -0.14, "#93d6e2"}, {1.35, -0.08, "#d8f3ef"}} do
        for _, round in ipairs(rounds) do disc(x + round[1], z + round[2], round[3] + ring[1], ring[2], ring[3]) end
    end
    for _, round in ipairs(rounds) do
        local X, Z, r = x + round[1], z + round[2], round[3]
        shape.Round(X, Z, {{r + 0.95, -0.1}, {r + 0.5, 0.16}, {r, 0.22}}, "#f0dfb0", 32)
        shape.Round(X, Z, {{r + 0.2, 0.18}, {r, 0.62}, {r - 0.4, 0.75}}, grass, 32)
        disc(X, Z, r - 0.4, 0.75, grass)
    end
    for i, round in ipairs(rounds) do
        for spot = 1, 4 do
            local angle = spot * 1.7 + i
            local away = round[3] * 0.55
            disc(x + round[1] + math.sin(angle) * away, z + round[2] + math.cos(angle) * away, round[3] * 0.24, 0.8 + spot * 0.004, light)
        end
    end
end

island(-24, 2, "#86c058", "#94cb68", {{0, 0, 5.4}, {4.4, 1.8, 3.6}, {-4.2, 2.4, 3.8}, {1.6, -3.6, 3}})
island(-8, 6, "#7dba66", "#8cc874", {{0, 0, 4.8}, {4, 1.6, 3.2}, {-3.2, -2, 3}})
island(8, 1.5, "#a9a3b4", "#b9b4c2", {{0, 0, 4.4}, {3.4, 2.8, 3.6}, {-3.4, 2.2, 3.2}, {0.4, 4.6, 3.6}})
island(24, 5, "#c79a5f", "#d6ab70", {{0, 0, 5}, {-3.6, 1.8, 3.4}, {3.4, 3, 3.6}})
for i = 1, 9 do  -- small islands, far off
    local x = -58 + i * 13 + i * 7 % 4 * 2
    island(x, 30 + i * 5 % 4 * 7, i % 2 == 0 and "#7dba66" or "#86c058", "#8cc874", {{0, 0, 1.6 + i % 3 * 0.7}, {1.8, 0.6, 1.2}})
end

-- Mountains: snow above, stone below.
local function mountain(x, z, radius, height, stone, top)
    local function at(part) return {radius * (1 - part) ^ 0.8, 0.6 + height * part} end
    shape.Round(x, z, {at(0), at(0.2), at(0.4), at(0.6)}, stone, 9)
    shape.Round(x, z, {at(0.6), at(0.8), {0, 0.6 + height}}, top, 9)
end
mountain(7.6, 6.6, 3.2, 6.4, {"#958fa2", "#a39dae"}, {"#fdfdff", "#eef2fb"})
mountain(11, 5, 2.2, 3.8, {"#a39dae", "#958fa2"}, {"#eef2fb", "#fdfdff"})
mountain(4.8, 5.2, 1.9, 3, {"#958fa2", "#a9a3b4"}, {"#fdfdff", "#eef2fb"})
return shape.Mesh()
