-- Hedges where the lawn goes on, but the ground on which players can walk ends: see Walk.lua. They are too low to hide anybody.
local shape = require "parts/Blocks"()
local Greens = {"#5f9f45", "#68a94c", "#589640"}
local count = 0

local function hedge(x, z, X, Z)
    local length = math.sqrt((X - x) ^ 2 + (Z - z) ^ 2)
    local bushes = math.ceil(length / 1.3)
    shape.Move(x, 0, z, math.deg(math.atan2(X - x, Z - z)))
    for i = 1, bushes do
        count = count + 1
        local wide, high, color = 0.3 + count * 5 % 3 * 0.03, 0.6 + count * 7 % 4 * 0.05, Greens[count % #Greens + 1]
        local from, to = (i - 1) * length / bushes - 0.05, i * length / bushes + 0.05
        local less = 0.1  -- so much is cut off the bush's upper edges
        shape.Box(-wide, 0, from, wide, high - less, to, color)
        shape.Face({{-wide, high - less, from}, {-wide, high - less, to}, {less - wide, high, to - less}, {less - wide, high, from + less}}, color)
        shape.Face({{less - wide, high, from + less}, {less - wide, high, to - less}, {wide - less, high, to - less}, {wide - less, high, from + less}}, color)
        shape.Face({{wide - less, high, from + less}, {wide - less, high, to - less}, {wide, high - less, to}, {wide, high - less, from}}, color)
        shape.Face({{-wide, high - less, from}, {less - wide, high, from + less}, {wide - less, high, from + less}, {wide, high - less, from}}, color)
        shape.Face({{wide, high - less, to}, {wide - less, high, to - less}, {less - wide, high, to - less}, {-wide, high - less, to}}, color)
    end
end

-- Beside the guild hall, around the balloon, and on to the gate in the south
hedge(-23, 4.2, -24.2, 4.2)
hedge(-24.2, 4.2, -24.2, -17.2)
hedge(-24.2, -17.2, -12.8, -17.2)
hedge(-12.8, -17.2, -12.8, -8.2)
hedge(-12.8, -8.2, -8.1, -8.2)
hedge(-8.1, -8.2, -5.2, -11.1)
hedge(-5.2, -11.1, -5.2, -28.6)
-- On both sides of the gate, and on to the lake
hedge(-5.2, -28.6, -1.7, -28.6)
hedge(1.7, -28.6, 7.7, -28.6)
hedge(7.7, -28.6, 7.7, -20.2)
hedge(7.7, -20.2, 17.4, -20.2)
-- Behind the market
hedge(28.2, -7.6, 28.2, -0.3)
hedge(28.2, -0.3, 27.4, -0.3)
hedge(25.2, 4.4, 23.4, 5.8)
-- Between the houses in the north
hedge(9.1, 7.2, 6.2, 13)
hedge(6.2, 13, 6.2, 20.9)
hedge(6.2, 20.9, 4.3, 20.9)
hedge(-5.2, 20.9, -5.2, 18)
hedge(-11.4, 12.6, -13, 11)
return shape.Mesh()
