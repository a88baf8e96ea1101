-- A rock with room for a gate. Its front faces -z, and goes a step inwards where the gate is.
local function lump(at, size, color, turn) return {At = at, Size = size, Color = color, Turn = turn, Bones = {"Rock"}} end

return require "parts/Model".Body {
    Bones = {{"Rock", {0, 0, 0}}},
    Detail = 0.45,
    lump({-3.1, 1.3, 1.6}, {3.8, 5.6, 4}, "#a29cae", {0, 0, 6}), lump({3.2, 1.2, 1.7}, {3.9, 5.2, 4.2}, "#aaa4b5", {0, 0, -8}),
    lump({0, 4, 2}, {6.2, 3.4, 4.4}, "#b0aabb", {0, 0, 3}), lump({-5.6, 0.5, 2.2}, {3.2, 3, 3.4}, "#958fa2"),
    lump({5.9, 0.4, 2.4}, {3.4, 2.8, 3.2}, "#9b95a8"), lump({-0.3, 5.5, 2}, {4.8, 0.9, 3.4}, "#7cae58", {0, 0, 3}),
    lump({-3.5, 4.05, 1.5}, {2.8, 0.7, 2.6}, "#84b55f", {0, 0, 12}), lump({3.7, 3.7, 1.6}, {2.8, 0.7, 2.8}, "#7cae58", {0, 0, -12}),
    lump({-5.8, 1.95, 2}, {2.2, 0.5, 2.2}, "#84b55f"), lump({-1.75, 0.1, -0.3}, {0.9, 0.6, 0.7}, "#8d879b"), lump({1.9, 0.1, -0.2}, {0.8, 0.5, 0.7}, "#a09aab"),
}
