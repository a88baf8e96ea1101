-- A small boat with one sail. Its bow points along -z.
local shape = require "parts/Blocks"()
local Hull, Rim, Inside, Wood = "#e8743b", "#fffaf0", "#c49a6c", "#8f6546"

-- Half the boat's width, from the bow to the stern.
local widths = {0.04, 0.5, 0.84, 1, 0.98, 0.8}
local function at(i, part, y) return widths[i] * part, y + (i == 1 and 0.22 or i == 2 and 0.08 or 0), -2.3 + (i - 1) * 0.86 end
local function corner(side, ...)
    local x, y, z = at(...)
    return {side * x, y, z}
end
local function wall(i, lower, upper, color)
    local right = {corner(1, i, unpack(lower)), corner(1, i, unpack(upper)), corner(1, i + 1, unpack(upper)), corner(1, i + 1, unpack(lower))}
    local left = {corner(-1, i + 1, unpack(lower)), corner(-1, i + 1, unpack(upper)), corner(-1, i, unpack(upper)), corner(-1, i, unpack(lower))}
    shape.Face(right, color)
    shape.Face(left, color)
end
for i = 1, #widths - 1 do
    wall(i, {0.62, -0.3}, {1, 0.42}, Hull)
    wall(i, {1, 0.42}, {1.05, 0.56}, Rim)
    wall(i, {0.94, 0.56}, {0.8, 0.1}, Inside)
    shape.Face({corner(-1, i, 0.8, 0.1), corner(-1, i + 1, 0.8, 0.1), corner(1, i + 1, 0.8, 0.1), corner(1, i, 0.8, 0.1)}, Inside, {0, 1, 0})
    for _, side in ipairs {1, -1} do
        local rim = {corner(side, i, 0.94, 0.56), corner(side, i + 1, 0.94, 0.56), corner(side, i + 1, 1.05, 0.56), corner(side, i, 1.05, 0.56)}
        if side < 0 then rim = {rim[4], rim[3], rim[2], rim[1]} end
        shape.Face(rim, Rim, {0, 1, 0})
    end
end
shape.Face({corner(1, 6, 0.62, -0.3), corner(1, 6, 1.05, 0.56), corner(-1, 6, 1.05, 0.56), corner(-1, 6, 0.62, -0.3)}, Hull)
shape.Face({corner(-1, 6, 0.8, 0.1), corner(-1, 6, 0.94, 0.56), corner(1, 6, 0.94, 0.56), corner(1, 6, 0.8, 0.1)}, Inside)
for _, z in ipairs {-0.2, 1.1} do shape.Box(-0.86, 0.34, z, 0.86, 0.42, z + 0.34, Wood) end

-- The mast, and a sail full of wind.
shape.Round(0, -0.5, {{0.07, 0.1}, {0.05, 4.4}, {0, 4.5}}, Wood, 6)
shape.Box(-0.04, 0.95, -0.5, 0.04, 1.03, 1.75, Wood)
local Rows = 6
local function sail(row, part)
    local high = row / Rows
    return {0.34 * math.sin(math.pi * part) * math.sin(math.pi * (0.12 + high * 0.8)), 1.1 + high * 3.1, -0.42 + part * 2.05 * (1 - high * 0.94)}
end
for row = 0, Rows - 1 do
    for step = 0, 3 do
        local a, b, c, d = sail(row, step / 4), sail(row + 1, step / 4), sail(row + 1, step / 4 + 0.25), sail(row, step / 4 + 0.25)
        local color = row == 1 and "#ffcf5c" or "#fffaf0"
        shape.Face({a, b, c, d}, color)
        shape.Face({d, c, b, a}, color)
    end
end
shape.Face({{0, 4.5, -0.5}, {0, 4.28, 0.3}, {0, 4.06, -0.5}}, Hull)
shape.Face({{0, 4.06, -0.5}, {0, 4.28, 0.3}, {0, 4.5, -0.5}}, Hull)
return shape.Mesh()
