-- A small palm of soft shapes, for maps.
local function ball(at, size, color, turn, curl) return {At = at, Size = size, Color = color, Turn = turn, Curl = curl, Bones = {"Trunk"}} end
local shapes = {
    Bones = {{"Trunk", {0, 0, 0}}}, Detail = 0.5,
    ball({0.1, 1.1, 0}, {0.3, 2.6, 0.3}, "#a87a50", {0, 0, -6}), ball({0.25, 2.1, -0.12}, {0.32, 0.32, 0.32}, "#8a6248"),
}
for leaf = 1, 6 do
    local yaw = leaf * 60
    local east, north = math.sin(math.rad(yaw)), math.cos(math.rad(yaw))
    table.insert(shapes, ball({0.22 + east * 0.8, 2.34, north * 0.8}, {1.9, 0.16, 0.55}, leaf % 2 == 0 and "#5cab64" or "#4d9a5b", {0, yaw + 90, 0}, -0.32))
end
return require "parts/Model".Body(shapes)
