-- The ground on which players can walk. It ends at hedges, houses and the shore of the lake, and leaves out the gardens behind houses:
-- there, the camera, which stays between the player and the house, would have to come too close.
local shape = require "parts/Blocks"()

local function field(corners)
    local edge = {}
    for i, corner in ipairs(corners) do edge[i] = {corner[1], 0.05, corner[2]} end
    shape.Face(edge, "#ffffff", {0, 1, 0})
end

local function lawn(x, z, X, Z) field {{x, z}, {x, Z}, {X, Z}, {X, z}} end

lawn(-13, -8, 0, 4)        -- around the fountain
field {{-8, -8}, {-5, -8}, {-5, -11}}
lawn(-13, 4, 13, 7)
lawn(-13, 7, 6, 12.4)
field {{6, 7}, {6, 13}, {9, 7}}
lawn(-5, 12, 6, 20.7)      -- to the player's home
lawn(-1.1, 20, 1.1, 24)    -- and through its door
lawn(-24, -17, -13, 4)     -- to the guild hall and the balloon
lawn(-5, -28.4, 7.5, 0)    -- to the south
lawn(7.5, -20, 16, 0)      -- to the harbour
lawn(16, -14, 22, -12)
lawn(0, -6, 24.5, 5)       -- to the market
lawn(24, -6, 28, -0.5)
for x = 16, 27 do          -- and along the shore
    local function shore(at) return math.sqrt(8.7 ^ 2 - (at - 24.5) ^ 2) end
    field {{x, -15.5 + shore(x)}, {x, -5}, {x + 1, -5}, {x + 1, -15.5 + shore(x + 1)}}
    if x < 17 then field {{x, -20}, {x, -15.5 - shore(x)}, {x + 1, -15.5 - shore(x + 1)}, {x + 1, -20}} end
end
return shape.Mesh()
