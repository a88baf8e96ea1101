-- A boat on the shore of a pond, with a few planks that lead there.
local shape = require "parts/Blocks"()
shape.Oval(-5.6, 0.4, 6.4, 5.4, 0.02, "#e3cf9c")
shape.Oval(-6, 0.4, 5.8, 4.9, 0.025, "#7fc6d8")
shape.Oval(-6.3, 0.5, 4.9, 4, 0.028, "#68b5cf")
for i = 0, 6 do shape.Box(-3.6 + i * 0.62, 0.16, -0.9, -3.06 + i * 0.62, 0.24, 0.9, i % 2 == 0 and "#b98a5e" or "#ab7d53") end
for _, at in ipairs {{-3.4, -0.95}, {-3.4, 0.95}, {-1.4, -0.95}, {-1.4, 0.95}} do shape.Round(at[1], at[2], {{0.1, 0}, {0.1, 0.62}, {0, 0.68}}, "#7d5940", 7) end
-- The boat lies along x.
local low, high = {}, {}
for i = 0, 12 do
    local part = i / 6 - 1
    local half = 0.85 * (1 - part * part * part * part)
    low[i], high[i] = {-5.9 + part * 1.35, 0.05, half * 0.62}, {-5.9 + part * 1.75, 0.62 + 0.16 * part * part, half}
end
for i = 0, 11 do
    local a, b, c, d = low[i], high[i], high[i + 1], low[i + 1]
    local function at(p, side) return {p[1], p[2], 0.2 + p[3] * side} end
    shape.Face({at(a, -1), at(b, -1), at(c, -1), at(d, -1)}, i % 2 == 0 and "#d9694c" or "#d06246")
    shape.Face({at(d, 1), at(c, 1), at(b, 1), at(a, 1)}, "#c25a40")
    shape.Face({at(b, 1), at(c, 1), at(d, 1), at(a, 1)}, "#a9744e")  -- its inside
    shape.Face({at(a, -1), at(d, -1), at(c, -1), at(b, -1)}, "#a9744e")
    shape.Face({at(a, -1), at(a, 1), at(d, 1), at(d, -1)}, "#94633f", {0, 1, 0})
end
for _, x in ipairs {-6.6, -5.5} do shape.Box(x, 0.42, -0.5, x + 0.34, 0.5, 0.9, "#c99a6b") end
return shape.Mesh()
