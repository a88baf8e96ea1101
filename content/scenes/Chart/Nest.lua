-- Two eggs in a nest.
local function ball(at, size, color, turn) return {At = at, Size = size, Color = color, Turn = turn, Bones = {"Nest"}} end
local shapes = {
    Bones = {{"Nest", {0, 0, 0}}}, Detail = 0.6,
    ball({-0.34, 0.62, 0}, {0.62, 0.84, 0.62}, "#fff3dc", {0, 0, 8}), ball({0.36, 0.6, -0.05}, {0.6, 0.8, 0.6}, "#e6e0ef", {0, 0, -10}),
}
for twig = 1, 9 do
    local yaw = twig * 40
    local at = {math.sin(math.rad(yaw)) * 0.8, 0.2, math.cos(math.rad(yaw)) * 0.8}
    table.insert(shapes, ball(at, {0.8, 0.36, 0.4}, twig % 2 == 0 and "#b98a5e" or "#a87a50", {0, yaw, 8}))
end
return require "parts/Model".Body(shapes)
