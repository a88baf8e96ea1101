local spots = {}
for i = 1, 4 do
    local angle = i / 4 * 2 * math.pi + 0.5
    spots[i] = {{math.sin(angle) * 0.34, (i % 2 - 0.5) * 0.3, math.cos(angle) * 0.34}, {0.36, 0.36, 0.36}, "#a88bd0"}
end
return require "parts/Demo".Ball("#7b62a8", spots)
