-- An upright old stone with moss on its head.
local function lump(at, size, color, turn) return {At = at, Size = size, Color = color, Turn = turn, Bones = {"Stone"}} end

return require "parts/Model".Body {
    Bones = {{"Stone", {0, 0, 0}}},
    Detail = 0.5,
    lump({0, 0.9, 0}, {1.15, 2.6, 0.75}, "#a9a3b4", {0, 0, 4}), lump({0.1, 1.6, 0.02}, {0.95, 1.5, 0.66}, "#b5afbf", {0, 0, -8}),
    lump({0.08, 2.24, 0}, {0.72, 0.34, 0.56}, "#84b55f", {0, 0, -12}), lump({-0.42, 0.12, 0.2}, {0.7, 0.5, 0.6}, "#958fa2"),
    lump({0.5, 0.08, -0.15}, {0.5, 0.36, 0.5}, "#84b55f"),
}
