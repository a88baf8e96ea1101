-- A monster of the meadow that runs behind its owner: small and plain, since everybody in a town may have one, and
-- without a collider. The body of a Sproutling is in pets/SproutlingBody.lua.
local Model = require "parts/Model"

return function(kind)
    local clips = "monsters/" .. kind .. "Clips/Ani_" .. kind
    return Object("Pet" .. kind) {
        Animation {Clips = {clips .. "_Idle_01", clips .. "_Run_01"}, PlaysAutomatically = true},
        Object "RootBuff" {LocalPosition = {0, 1, 0}},
        Object "Shadow" {LocalPosition = {0, 0.05, 0}, LocalRotation = {90, 0, 0}, LocalScale = 0.65, SpriteRenderer {Sprite = "resources/Shapes/Disc", Color = "#20401c48"}},
        Object "Whole Body" {LocalScale = 0.62, Model.Skin("pets/" .. kind .. "Body", "monsters/Skin")},
    }
end
