-- What a Sproutling becomes: taller, with a skirt of leaves and a flower on its head. It has the clips of a Sproutling.
local Model = require "parts/Model"

local body, face = {"Trunk", "Face", "Crown"}, {"Face"}

local function eye(side)
    return {At = {side * 0.16, 0.63, 0.405}, Size = {0.12, 0.17, 0.06}, Turn = {0, side * 21, 0}, Color = "#1f1f2b", Bones = {"Eyes"}}
end
local function glint(side)
    return {At = {side * 0.16 + 0.022, 0.675, 0.437}, Size = {0.04, 0.05, 0.02}, Color = "#ffffff", Bones = {"Eyes"}}
end
local function cheek(side)
    return {At = {side * 0.29, 0.52, 0.325}, Size = {0.13, 0.08, 0.05}, Turn = {0, side * 41, 0}, Color = "#f0958a", Bones = face}
end
local function leaf(side)
    return {At = {side * 0.3, 1.13, 0}, Size = {0.62, 0.06, 0.3}, Turn = {-30, 0, side * 18}, Curl = 0.6,
            Color = side < 0 and "#3f9a4c" or "#35894a", Bones = {side < 0 and "Leaf right" or "Leaf left"}}
end

local shapes = {
    Bones = {
        {"Root", {0, 0, 0}}, {"Trunk", {0, 0, 0}, "Root"}, {"Face", {0, 0.56, 0}, "Trunk"}, {"Eyes", {0, 0.63, 0.4}, "Face"},
        {"Crown", {0, 1.06, 0}, "Face"}, {"Leaf right", {0, 1.08, 0}, "Crown"}, {"Leaf left", {0, 1.08, 0}, "Crown"},
        {"Body", {0, 0.55, 0}, "Trunk"}, {"Socket_Head", {0, 1.6, 0}, "Crown"},
    },
    {At = {0, 0.56, 0}, Size = {0.92, 1.1, 0.88}, Color = "#86c25c", Bones = body},
    {At = {0, 0.4, 0.12}, Size = {0.64, 0.7, 0.67}, Color = "#dcecA0", Bones = body},
    {At = {0, 0.52, 0.432}, Size = {0.17, 0.04, 0.04}, Curl = 4, Color = "#7a4034", Bones = face},
    {At = {0, 1.14, 0}, Size = {0.08, 0.2, 0.08}, Color = "#3f8a45", Bones = {"Crown"}},
    {At = {0, 1.3, 0}, Size = {0.24, 0.16, 0.24}, Color = "#ffd23f", Bones = {"Crown"}},
}
for _, make in ipairs {eye, glint, cheek, leaf} do
    table.insert(shapes, make(-1))
    table.insert(shapes, make(1))
end
for i = 1, 7 do  -- petals, and below them the skirt
    local yaw = i / 7 * 360
    local east, north = math.sin(math.rad(yaw)), math.cos(math.rad(yaw))
    table.insert(shapes, {At = {east * 0.22, 1.28, north * 0.22}, Size = {0.2, 0.06, 0.3}, Turn = {-24, yaw, 0}, Color = i % 2 == 0 and "#ff9ec0" or "#ff8ab2", Bones = {"Crown"}})
    table.insert(shapes, {At = {east * 0.42, 0.17, north * 0.4}, Size = {0.32, 0.06, 0.36}, Turn = {34, yaw, 0}, Color = i % 2 == 0 and "#4ba050" or "#5aae57", Bones = {"Trunk"}})
end
return Model.Body(shapes)
