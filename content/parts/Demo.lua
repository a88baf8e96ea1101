-- Parts for the demos, which are the scenes scenes/Demo*.lua. lua/Places/Demos.lua opens them.
local Model = require "parts/Model"

local Demo = {}

-- The camera of a demo. It isn't the main camera, so the game's CameraModule doesn't move it. look: further fields.
function Demo.Eye(look)
    return Camera {CullingMask = 2^32 - 1 - 2^5 - 2^8, Clearing = "Color"} (look)
end

function Demo.Sun(pitch, yaw)
    return Object "Sun" {LocalRotation = {pitch, yaw, 0}, Light {Color = "#fff4d6", Intensity = 0.7}}
end

-- The mesh of a ball with its own colours. spots: further balls on it, each {middle, size, colour}.
function Demo.Ball(color, spots)
    local shapes = {Bones = {{"Ball", {0, 0, 0}}}, {At = {0, 0, 0}, Size = {1, 1, 1}, Color = color, Bones = {"Ball"}}}
    for _, spot in ipairs(spots or {}) do
        table.insert(shapes, {At = spot[1], Size = spot[2], Color = spot[3] or color, Bones = {"Ball"}})
    end
    return Model.Body(shapes)
end

Demo.Shown = Model.Still

return Demo
