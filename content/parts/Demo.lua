-- What the small scenes that try something out have in common; lua/Places/Demos.lua opens them.
local Model = require "parts/Model"

local Demo = {}

-- It is no main camera, so the game's CameraModule leaves it alone. Further fields come from whoever calls.
function Demo.Eye(look)
    return Camera {CullingMask = 2^32 - 1 - 2^5 - 2^8, Clearing = "Color"} (look)
end

function Demo.Sun(pitch, yaw)
    return Object "Sun" {LocalRotation = {pitch, yaw, 0}, Light {Color = "#fff4d6", Intensity = 0.7}}
end

-- A round thing that brings its own colours, to be shown by a MeshFilter. Spots are further balls on it.
function Demo.Ball(color, spots)
    local shapes = {Bones = {{"Ball", {0, 0, 0}}}, {At = {0, 0, 0}, Size = {1, 1, 1}, Color = color, Bones = {"Ball"}}}
    for _, spot in ipairs(spots or {}) do
        table.insert(shapes, {At = spot[1], Size = spot[2], Color = spot[3] or color, Bones = {"Ball"}})
    end
    return Model.Body(shapes)
end

Demo.Shown = Model.Still

return Demo
