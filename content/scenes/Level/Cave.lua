-- The hollow within the rock: a floor with pools of light, and a wall behind it that bends round at both ends.
local shape = require "parts/Blocks"()
shape.Face({{-50, -0.05, -14}, {-50, -0.05, 9}, {50, -0.05, 9}, {50, -0.05, -14}}, "#4c4264", {0, 1, 0})
for i = 1, 44 do shape.Oval(-24 + i * 1.1, -5 + i * 7 % 11, 0.8 + i * 5 % 7 * 0.3, 0.4 + i * 3 % 5 * 0.14, -0.04 + i * 0.0008, i % 2 == 0 and "#574c72" or "#534869") end
shape.Oval(0, 2.2, 3.2, 2.2, 0.004, "#6b5d86")
shape.Oval(0, 2.6, 2.2, 1.5, 0.008, "#7d6e98")

-- The wall, in rows of slabs. The lowest row, where the crystals are, is the lightest.
local Rows = {{0, 2.2, "#5d5178"}, {2.2, 4.6, "#4d4368"}, {4.6, 7.4, "#3f3757"}, {7.4, 17, "#2f2944"}}
local function depth(x, row)
    local rough = math.min(math.max(math.abs(x) - 2.5, 0) / 3, 1)  -- how uneven the wall is: not at all around the door
    return 6 + rough * (0.6 * math.sin(x * 0.9 + row * 2) + 0.35 * math.sin(x * 2.3 + row)) - row * 0.25 - (x / 22) ^ 4 * 5
end
for row, look in ipairs(Rows) do
    for x = -30, 29 do
        local isDoor = row == 1 and x >= -1 and x < 1
        if not isDoor then
            local a, b = depth(x, row), depth(x + 1, row)
            local c, d = depth(x + 1, row + 1), depth(x, row + 1)
            shape.Face({{x, look[1], a}, {x, look[2], d}, {x + 1, look[2], c}}, look[3])
            shape.Face({{x, look[1], a}, {x + 1, look[2], c}, {x + 1, look[1], b}}, look[3])
        end
    end
end
for i = 1, 40 do  -- stones at the wall's foot, and others that hang from above
    local x = -22 + i * 1.12
    if math.abs(x) > 2.6 then
        local size = 0.3 + i * 7 % 5 * 0.13
        shape.Round(x, depth(x, 1) - 0.4 - i % 3 * 0.3, {{size, 0}, {size * 0.8, size * 0.7}, {0, size * 1.1}}, i % 2 == 0 and "#6a5d86" or "#5f537a", 7)
    end
    if i % 3 == 0 then shape.Round(x, 2.5, {{0, 6.1 - i % 4 * 0.4}, {0.34, 8}, {0.5, 9}}, "#3b3353", 7) end
end
return shape.Mesh()
