-- A monster that stands about, with the body, clips and voices of its name. Fingers reach it by its collider.
local Model = require "parts/Model"

return function(name)
    local clips, voices = "monsters/" .. name .. "Clips/Ani_" .. name, "monsters/vo_" .. name:lower()
    return Object(name) {
        LocalRotation = {0, 180, 0}, LocalScale = 0.85,
        Animation {Clips = {clips .. "_Idle_01", clips .. "_Hurt_01", clips .. "_Death_01", clips .. "_DrawCard_Jump_01"}, PlaysAutomatically = true},
        AudioCtrl {Clips = {voices .. "_idle_01", voices .. "_idle_02", voices .. "_die"}},
        Object "Collider" {SphereCollider {Center = {0, 0.5, 0}, Radius = 0.55}},
        Object "RootBuff" {LocalPosition = {0, 1.45, 0}},  -- what hangs over its head
        Object "Shadow" {LocalPosition = {0, 0.02, 0}, LocalRotation = {90, 0, 0}, SpriteRenderer {Sprite = "resources/Shapes/Disc", Color = "#20401c48"}},
        Model.Skin("monsters/" .. name .. "Body", "monsters/Skin"),
    }
end
