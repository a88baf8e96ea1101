-- A monster that stands about, and that a finger can turn and tap, with the body and clips of its name.
local Model = require "parts/Model"

return function(name)
    local clips = "monsters/" .. name .. "Clips/Ani_" .. name
    return Object(name) {
        LocalRotation = {0, 180, 0}, LocalScale = 0.85,
        Animation {Clips = {clips .. "_Idle_01", clips .. "_DrawCard_Jump_01"}, PlaysAutomatically = true},
        SphereCollider {Center = {0, 0.5, 0}, Radius = 0.55}, LongPressEventTrigger,
        Object "Shadow" {LocalPosition = {0, 0.02, 0}, LocalRotation = {90, 0, 0}, SpriteRenderer {Sprite = "resources/Shapes/Disc", Color = "#20401c48"}},
        Model.Skin("monsters/" .. name .. "Body", "monsters/Skin"),
    }
end
