-- The floor under the water, and the shore far away.
local Grid = require "parts/Grid"

local function height(x, z)
    local shore = 4 * math.max(0, z - 38 + 4 * math.sin(x * 0.11)) / 14
    return -2.4 + 0.15 * math.sin(x * 1.3 + 1) * math.sin(z * 1.1) + shore
end

local function color(y)
    if y < -0.9 then return "#5f8a82" end
    if y < 0.1 then return "#d9c396" end
    return "#74946a"
end

return Grid {Rows = 40, Columns = 30, From = -11, To = 52, Height = height, Color = color}
