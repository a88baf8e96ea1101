-- A small world with land on all sides, so that one sees it turn.
local spots = {}
for i = 1, 5 do
    local angle = i / 5 * 2 * math.pi
    spots[i] = {{math.sin(angle) * 0.33, (i % 3 - 1) * 0.16, math.cos(angle) * 0.33}, {0.4, 0.34, 0.4}, "#7cc46a"}
end
return require "parts/Demo".Ball("#4f9fd6", spots)
