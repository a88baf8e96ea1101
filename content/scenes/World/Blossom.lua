-- A flower as high as a tree.
local function ball(at, size, color, turn) return {At = at, Size = size, Color = color, Turn = turn, Bones = {"Stem"}} end
local shapes = {
    Bones = {{"Stem", {0, 0, 0}}}, Detail = 0.45,
    ball({0, 1.2, 0}, {0.22, 2.6, 0.22}, "#5f9f45"), ball({0.5, 0.7, 0}, {1, 0.14, 0.5}, "#6db04f", {0, 0, 28}), ball({0, 2.62, -0.1}, {0.7, 0.5, 0.7}, "#ffd23f"),
}
for petal = 1, 6 do
    local angle = petal / 3 * math.pi
    local at = {math.sin(angle) * 0.62, 2.5, math.cos(angle) * 0.62 - 0.1}
    table.insert(shapes, ball(at, {0.8, 0.3, 0.8}, petal % 2 == 0 and "#f7a1c4" or "#f28bb5", {12, 0, 0}))
end
return require "parts/Model".Body(shapes)
