-- A sleepy stone on flat feet, with two smaller stones on top.
local Model = require "parts/Model"

local stone, dark = "#a9a3b8", "#8d86a0"

local shapes = {
    Bones = {
        {"Root", {0, 0, 0}}, {"Trunk", {0, 0.1, 0}, "Root"}, {"Face", {0, 0.4, 0}, "Trunk"}, {"Eyes", {0, 0.43, 0.36}, "Face"}, {"Top", {0, 0.72, 0}, "Face"},
        {"Foot right", {-0.24, 0.05, 0.06}, "Root"}, {"Foot left", {0.24, 0.05, 0.06}, "Root"},
        {"Body", {0, 0.38, 0}, "Trunk"}, {"Socket_Head", {0.14, 0.95, 0}, "Top"},
    },
    {At = {0, 0.38, 0}, Size = {1, 0.62, 0.8}, Color = stone, Bones = {"Trunk", "Face", "Top"}},
    {At = {0, 0.25, 0}, Size = {0.89, 0.4, 0.71}, Color = dark, Bones = {"Trunk"}},
    {At = {0.14, 0.6, -0.06}, Size = {0.56, 0.44, 0.5}, Color = stone, Bones = {"Face", "Top"}},
    {At = {-0.22, 0.56, 0.02}, Size = {0.4, 0.3, 0.4}, Color = stone, Bones = {"Face", "Top"}},
    {At = {0.2, 0.765, 0.1}, Size = {0.2, 0.05, 0.12}, Turn = {30, 0, -10}, Color = "#cfcadb", Bones = {"Top"}},
    {At = {-0.24, 0.68, 0.12}, Size = {0.14, 0.04, 0.09}, Turn = {35, 0, 12}, Color = "#cfcadb", Bones = {"Top"}},
    {At = {0, 0.365, 0.4}, Size = {0.14, 0.035, 0.03}, Curl = 4, Color = "#4a4560", Bones = {"Face"}},
}
for _, side in ipairs {-1, 1} do
    table.insert(shapes, {At = {side * 0.17, 0.44, 0.365}, Size = {0.1, 0.13, 0.06}, Turn = {0, side * 16, 0}, Color = "#1f1f2b", Bones = {"Eyes"}})
    table.insert(shapes, {At = {side * 0.17 + 0.02, 0.47, 0.393}, Size = {0.032, 0.037, 0.02}, Color = "#ffffff", Bones = {"Eyes"}})
    table.insert(shapes, {At = {side * 0.24, 0.06, 0.08}, Size = {0.3, 0.12, 0.36}, Color = "#6b6580", Bones = {side < 0 and "Foot right" or "Foot left"}})
end
return Model.Body(shapes)
