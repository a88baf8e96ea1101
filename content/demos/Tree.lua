local function ball(at, size, color) return {At = at, Size = size, Color = color, Bones = {"Tree"}} end

return require "parts/Model".Body {
    Bones = {{"Tree", {0, 0, 0}}},
    ball({0, 0.9, 0}, {0.5, 2.2, 0.5}, "#8a6248"), ball({0, 2.8, 0}, {2.4, 2.6, 2.4}, "#4d9a5b"), ball({0.4, 3.7, 0.1}, {1.6, 1.7, 1.6}, "#5cab64"),
}
