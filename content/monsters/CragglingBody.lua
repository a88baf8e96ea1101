-- What a Pebblet becomes: three stones high, with crystals on its head and shoulders. It has the clips of a Pebblet.
local Model = require "parts/Model"

local stone, dark = "#938ca8", "#766f8d"

local shapes = {
    Bones = {
        {"Root", {0, 0, 0}}, {"Trunk", {0, 0.1, 0}, "Root"}, {"Face", {0, 0.52, 0}, "Trunk"}, {"Eyes", {0, 0.58, 0.42}, "Face"}, {"Top", {0, 0.95, 0}, "Face"},
        {"Foot right", {-0.3, 0.05, 0.06}, "Root"}, {"Foot left", {0.3, 0.05, 0.06}, "Root"},
        {"Body", {0, 0.5, 0}, "Trunk"}, {"Socket_Head", {0, 1.45, 0}, "Top"},
    },
    {At = {0, 0.46, 0}, Size = {1.2, 0.78, 0.94}, Color = stone, Bones = {"Trunk", "Face", "Top"}},
    {At = {0, 0.3, 0}, Size = {1.06, 0.5, 0.84}, Color = dark, Bones = {"Trunk"}},
    {At = {0.06, 0.86, -0.04}, Size = {0.8, 0.5, 0.66}, Color = stone, Bones = {"Face", "Top"}},
    {At = {-0.03, 1.12, -0.05}, Size = {0.46, 0.3, 0.42}, Color = "#a9a3b8", Bones = {"Top"}},
    {At = {0.48, 0.7, -0.02}, Size = {0.4, 0.34, 0.44}, Color = stone, Bones = {"Face"}},
    {At = {-0.48, 0.72, 0}, Size = {0.36, 0.3, 0.4}, Color = stone, Bones = {"Face"}},
    {At = {0, 0.48, 0.47}, Size = {0.18, 0.04, 0.03}, Curl = 4, Color = "#4a4560", Bones = {"Face"}},
}
for i, crystal in ipairs {{-0.2, 1.3, -0.1, -16}, {0.08, 1.38, -0.12, 6}, {0.3, 1.16, -0.1, 26}, {0.56, 0.92, -0.05, 38}, {-0.56, 0.92, -0.04, -38}} do
    local x, y, z, lean = unpack(crystal)
    table.insert(shapes, {At = {x, y, z}, Size = {0.13, 0.4 - i * 0.03, 0.13}, Turn = {0, 0, -lean}, Color = i % 2 == 0 and "#7fd6f2" or "#a6e6fa", Bones = {"Top"}})
end
for _, side in ipairs {-1, 1} do
    table.insert(shapes, {At = {side * 0.2, 0.6, 0.43}, Size = {0.12, 0.15, 0.06}, Turn = {0, side * 16, 0}, Color = "#1f1f2b", Bones = {"Eyes"}})
    table.insert(shapes, {At = {side * 0.2 + 0.022, 0.635, 0.46}, Size = {0.038, 0.044, 0.02}, Color = "#ffffff", Bones = {"Eyes"}})
    table.insert(shapes, {At = {side * 0.3, 0.07, 0.08}, Size = {0.38, 0.15, 0.44}, Color = "#5b5474", Bones = {side < 0 and "Foot right" or "Foot left"}})
end
return Model.Body(shapes)
