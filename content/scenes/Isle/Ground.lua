-- An isle of grass with a beach all round, and the ways on it.
local shape = require "parts/Blocks"()
local Corners = 72

-- Returns how far from the middle the shore is in this direction. less: how much nearer to the middle the result is.
local function shore(angle, less)
    local x, z = math.sin(angle), math.cos(angle)
    local round = 1 / math.sqrt((x / 27.5) ^ 2 + (z / 17.5) ^ 2)
    return round + 1.6 * math.sin(angle * 3 + 0.6) + 0.9 * math.sin(angle * 5 + 2) + 0.4 * math.sin(angle * 11) - less
end

local function ring(outer, inner, low, high, color)
    for i = 1, Corners do
        local a, b = (i - 1) / Corners * 2 * math.pi, i / Corners * 2 * math.pi
        local function at(angle, less, y) return {math.sin(angle) * shore(angle, less), y, math.cos(angle) * shore(angle, less)} end
        shape.Face({at(a, inner, high), at(a, outer, low), at(b, outer, low), at(b, inner, high)}, color)
    end
end

local function field(less, y, color)
    local corners = {{0, y, 0}}
    for i = 0, Corners do
        local angle = i / Corners * 2 * math.pi
        corners[i + 2] = {math.sin(angle) * shore(angle, less), y, math.cos(angle) * shore(angle, less)}
    end
    shape.Face(corners, color, {0, 1, 0})
end

local function disc(x, z, radius, y, color)
    local corners = {}
    for i = 1, 24 do corners[i] = {x + math.sin(i / 12 * math.pi) * radius, y, z + math.cos(i / 12 * math.pi) * radius} end
    shape.Face(corners, color, {0, 1, 0})
end

ring(-70, -8, -2.6, -2.4, "#3b93ba")  -- under water
ring(-8, -4, -2.4, -1.2, "#6fbcc4")
ring(-4, -1.2, -1.2, -0.5, "#c9c79c")
ring(-1.2, 0.6, -0.5, -0.08, "#dcc594")  -- wet sand
field(0.6, -0.08, "#f0dfb4")
field(2.6, 0, "#8fc862")
field(3, 0.008, "#86c058")
for i = 1, 30 do  -- spots of lighter and darker grass
    local angle, part = i * 2.4, math.sqrt(i / 31) * 0.8
    disc(math.sin(angle) * shore(angle, 5) * part, math.cos(angle) * shore(angle, 5) * part, 1 + i * 5 % 7 * 0.3, 0.012 + i * 0.0003, i % 2 == 0 and "#8fc862" or "#80ba54")
end

local function way(from, to, half, y, color)
    local x, z, X, Z = from[1], from[2], to[1], to[2]
    local length = math.sqrt((X - x) ^ 2 + (Z - z) ^ 2)
    local right, ahead = (Z - z) / length * half, -(X - x) / length * half
    shape.Face({{x - right, y, z - ahead}, {X - right, y, Z - ahead}, {X + right, y, Z + ahead}, {x + right, y, z + ahead}}, color, {0, 1, 0})
    disc(x, z, half, y + 0.001, color)
end
for layer, look in ipairs {{0.95, "#d2b983"}, {0.72, "#e8d3a4"}} do
    for _, corners in ipairs(require "parts/IsleWays") do
        for i, corner in ipairs(corners) do
            way(corner, corners[i % #corners + 1], look[1], 0.024 + layer * 0.006, look[2])
        end
    end
end
-- Ways to the boat and to the entrances of other places
for layer, look in ipairs {{0.95, "#d2b983"}, {0.72, "#e8d3a4"}} do
    for _, ends in ipairs {{{0, -9}, {0, -15.5}}, {{-11, 6.5}, {-11.5, 9.5}}, {{16, 4.6}, {17, 8.4}}} do
        way(ends[1], ends[2], look[1], 0.024 + layer * 0.006, look[2])
    end
end
return shape.Mesh()
