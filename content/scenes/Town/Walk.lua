-- Where one can walk: all but the gardens behind houses and trees, which would hide the player.
local shape = require "parts/Blocks"()

local function field(x, z, X, Z) shape.Face({{x, 0.05, z}, {x, 0.05, Z}, {X, 0.05, Z}, {X, 0.05, z}}, "#ffffff", {0, 1, 0}) end

local function round(x, z, radius)
    local corners = {}
    for i = 1, 24 do
        local angle = i / 24 * 2 * math.pi
        corners[i] = {x + math.sin(angle) * radius, 0.05, z + math.cos(angle) * radius}
    end
    shape.Face(corners, "#ffffff", {0, 1, 0})
end

round(0, 0, 10)
field(-5, 0, 5, 20.7)      -- to the player's home
field(-1.1, 20, 1.1, 24)  -- and through its door
field(-4, -27, 5, 0)      -- to the south
field(0, -17, 13, -3)
field(13, -14.4, 17, -11.6)  -- to the harbour
field(16.5, -14, 22, -12)
field(0, -6, 27, 5)       -- to the market
field(-22, -5.5, 0, 3.9)  -- to the guild hall
field(-22, -16, -13, 0)   -- to the balloon
return shape.Mesh()
