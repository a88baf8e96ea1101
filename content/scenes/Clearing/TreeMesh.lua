-- A tree whose crown is made of three balls.
local function ball(at, size, color) return {At = at, Size = size, Color = color, Bones = {"Tree"}} end

return require "parts/Model".Body {
    Bones = {{"Tree", {0, 0, 0}}},
    ball({0, 0.9, 0}, {0.5, 2.2, 0.5}, "#8a6248"), ball({0, 3, 0}, {2.6, 2.4, 2.6}, "#4d9a5b"),
    ball({0.9, 2.3, 0.3}, {1.7, 1.5, 1.7}, "#5cab64"), ball({-0.8, 2.4, -0.4}, {1.9, 1.6, 1.9}, "#438c55"),
}
