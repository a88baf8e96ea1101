-- A round seedling with a jelly-like body and two leaves on its head.
local Model = require "parts/Model"

local body, face = {"Trunk", "Face", "Crown"}, {"Face"}

local function eye(side)
    return {At = {side * 0.15, 0.47, 0.385}, Size = {0.11, 0.14, 0.06}, Turn = {0, side * 21, 0}, Color = "#1f1f2b", Bones = {"Eyes"}}
end
local function glint(side)
    return {At = {side * 0.15 + 0.02, 0.505, 0.415}, Size = {0.035, 0.04, 0.02}, Color = "#ffffff", Bones = {"Eyes"}}
end
local function cheek(side)
    return {At = {side * 0.27, 0.37, 0.315}, Size = {0.12, 0.075, 0.05}, Turn = {0, side * 41, 0}, Color = "#f0958a", Bones = face}
end
local function leaf(side)
    return {At = {side * 0.17, 1.12, 0}, Size = {0.38, 0.05, 0.22}, Turn = {-38, 0, side * 22}, Curl = 0.8,
            Color = side < 0 and "#63bb52" or "#52a947", Bones = {side < 0 and "Leaf right" or "Leaf left"}}
end

local shapes = {
    Bones = {
        {"Root", {0, 0, 0}}, {"Trunk", {0, 0, 0}, "Root"}, {"Face", {0, 0.42, 0}, "Trunk"}, {"Eyes", {0, 0.47, 0.38}, "Face"},
        {"Crown", {0, 0.82, 0}, "Face"}, {"Leaf right", {0, 1.03, 0}, "Crown"}, {"Leaf left", {0, 1.03, 0}, "Crown"},
        {"Body", {0, 0.42, 0}, "Trunk"}, {"Socket_Head", {0, 1.3, 0}, "Crown"},
    },
    {At = {0, 0.42, 0}, Size = {0.88, 0.84, 0.84}, Color = "#a2cf6e", Bones = body},
    {At = {0, 0.26, 0.11}, Size = {0.6, 0.5, 0.64}, Color = "#d8e89a", Bones = body},
    {At = {0, 0.38, 0.415}, Size = {0.15, 0.035, 0.04}, Curl = 4, Color = "#7a4034", Bones = face},
    {At = {0, 0.93, 0}, Size = {0.06, 0.26, 0.06}, Color = "#4f9a45", Bones = {"Crown"}},
}
for _, make in ipairs {eye, glint, cheek, leaf} do
    table.insert(shapes, make(-1))
    table.insert(shapes, make(1))
end
return Model.Body(shapes)
