-- An old map on a wooden table: land and sea, woods, and dotted ways from one place to the next.
local shape = require "parts/Blocks"()
local Up = {0, 1, 0}
local layer = 0  -- grows with each call of paint, so that later shapes lie above earlier ones

local function paint(corners, color)
    layer = layer + 1
    for _, corner in ipairs(corners) do
        corner[2], corner[3] = layer * 0.0006, corner[2]
    end
    shape.Face(corners, color, Up)
end

-- A round spot that looks as if it was drawn by hand.
local function blot(x, z, wide, deep, color, rough)
    local corners = {}
    for i = 1, 36 do
        local angle = i / 36 * 2 * math.pi
        local away = 1 + (rough or 0.05) * (math.sin(angle * 3 + x) + math.sin(angle * 5 + z) * 0.6)
        corners[i] = {x + math.sin(angle) * wide * away, z + math.cos(angle) * deep * away}
    end
    paint(corners, color)
end

local function line(x, z, X, Z, width, color)
    local length = math.sqrt((X - x) ^ 2 + (Z - z) ^ 2)
    local east, north = (Z - z) / length * width / 2, (x - X) / length * width / 2
    paint({{x - east, z - north}, {X - east, Z - north}, {X + east, Z + north}, {x + east, z + north}}, color)
end

for i = 0, 13 do
    local z = -35 + i * 5
    shape.Face({{-60, -0.3, z}, {-60, -0.3, z + 4.9}, {60, -0.3, z + 4.9}, {60, -0.3, z}}, i % 2 == 0 and "#8a5f3f" or "#94684a", Up)
    shape.Face({{-60, -0.31, z + 4.9}, {-60, -0.31, z + 5}, {60, -0.31, z + 5}, {60, -0.31, z + 4.9}}, "#6d4a31", Up)
end

-- The paper, with a worn edge
local function sheet(less, color)
    local corners = {}
    local function side(x, z, X, Z)
        for i = 0, 15 do
            local part, rough = i / 16, less == 0 and math.sin(i * 2.3 + x) * 0.22 or 0
            corners[#corners + 1] = {x + (X - x) * part + rough, z + (Z - z) * part + rough}
        end
    end
    local x, z = 24 - less, 15 - less
    side(-x, -z, -x, z)
    side(-x, z, x, z)
    side(x, z, x, -z)
    side(x, -z, -x, -z)
    paint(corners, color)
end
shape.Face({{-23.4, -0.2, -15.8}, {-23.4, -0.2, 14.4}, {24.6, -0.2, 14.4}, {24.6, -0.2, -15.8}}, "#5f4029", Up)
sheet(0, "#dcc08a")
sheet(0.7, "#eed9ab")
sheet(1.3, "#a87a50")
sheet(1.45, "#f2e2bb")
for i = 1, 9 do blot(-20 + i * 4.4, 11 * math.sin(i * 2.4), 1.6 + i % 3, 1.2 + i % 2, "#eedcb0") end

-- The sea in the north-east. Its coast is a line whose corners are cut off three times, until it looks round.
local function sea(less, color)
    local coast = {{22.5, -4}, {19.5, -3.4}, {18.2, -0.8}, {15.4, 0.2}, {14, 2.6}, {11.4, 3.2}, {10, 5.6}, {7.2, 6.6}, {6.4, 9.4}, {4.6, 11}, {5, 13.5}}
    for _ = 1, 3 do
        local softer = {coast[1]}
        for i = 1, #coast - 1 do
            local from, to = coast[i], coast[i + 1]
            for _, part in ipairs {0.25, 0.75} do softer[#softer + 1] = {from[1] + (to[1] - from[1]) * part, from[2] + (to[2] - from[2]) * part} end
        end
        softer[#softer + 1] = coast[#coast]
        coast = softer
    end
    local corners = {{22.5, 13.5}}
    for i, place in ipairs(coast) do corners[i + 1] = {math.min(place[1] + less, 22.5), math.min(place[2] + less, 13.5)} end
    paint(corners, color)
end
sea(0, "#8cc3c9")
sea(0.8, "#a3d3d5")
for i = 1, 16 do
    local x, z = 9.5 + i * 5 % 12 * 1.05, 12.6 - i * 7 % 10 * 1.15
    if x + z > 17 then
        for wave = 0, 1 do
            line(x + wave * 0.6, z, x + wave * 0.6 + 0.3, z + 0.2, 0.09, "#6fb0bb")
            line(x + wave * 0.6 + 0.3, z + 0.2, x + wave * 0.6 + 0.6, z, 0.09, "#6fb0bb")
        end
    end
end
blot(15.6, 6.6, 3.2, 2.4, "#e6d09a")
blot(15.6, 6.6, 2.7, 1.95, "#b5cf85")

blot(-8.6, -0.6, 5, 3.8, "#dfd59b")
blot(2.4, -7, 4.8, 3, "#b5cf85")
blot(2.4, -7, 4.2, 2.5, "#c1d892")
blot(11.6, -6.6, 3.2, 2.2, "#7fb9c4")
blot(11.6, -6.6, 2.85, 1.9, "#93cbd3")
blot(-14.6, 7.4, 4.8, 3.6, "#a3c07c")

-- Ways: dots of red ink
local function way(places)
    for i = 1, #places - 1 do
        local from, to = places[i], places[i + 1]
        local length = math.sqrt((to[1] - from[1]) ^ 2 + (to[2] - from[2]) ^ 2)
        for dot = 0.5, length / 0.75 do
            local part, next = dot * 0.75 / length, (dot * 0.75 + 0.4) / length
            local east, north = to[1] - from[1], to[2] - from[2]
            line(from[1] + east * part, from[2] + north * part, from[1] + east * next, from[2] + north * next, 0.15, "#b3523c")
        end
    end
end
way {{-6.6, -3.2}, {-3.4, -6}, {-0.6, -6.8}}
way {{5, -7}, {7, -6}, {9, -6.4}}
way {{-10.6, 2}, {-12, 3.6}, {-12.8, 5}}
way {{-4.6, 0.2}, {0, 1.6}, {5, 2.6}, {9.6, 4.4}, {13.2, 6}}
way {{-7, 2.4}, {-5, 5}, {-3, 6.6}}

-- A compass rose
for i = 0, 7 do
    local angle, long = i / 4 * math.pi, i % 2 == 0 and 2.1 or 1.2
    local function at(turn, away) return {-17.6 + math.sin(angle + turn) * away, -8.6 + math.cos(angle + turn) * away} end
    paint({at(0, 0), at(-0.39, 0.5), at(0, long)}, "#a87a50")
    paint({at(0, 0), at(0, long), at(0.39, 0.5)}, i == 0 and "#b3523c" or "#d6b67e")
end
return shape.Mesh()
