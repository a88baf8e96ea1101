-- A monster for the meadow and for fights, with the body, clips and voices of its name. Fingers touch its collider.
--
-- All of it is in the layer "Character", which stays visible when skills turn the scene black. The clip of its attack hits after
-- 0.35 s, and the skill "Strike" shows the hit at that moment. before: the name of the monster that this one was before it evolved,
-- whose clips and voices it keeps.
local Model = require "parts/Model"

local Moves = {"Idle", "Hurt", "Death", "Run", "Atk", "Won", "DrawCard_Jump"}

return function(name, before)
    local child = before or name
    local voices, clips = "monsters/vo_" .. child:lower(), {}
    for i, move in ipairs(Moves) do clips[i] = "monsters/" .. child .. "Clips/Ani_" .. child .. "_" .. move .. "_01" end
    local function part(called) return Object(called) {Layer = "Character"} end
    return part(name) {
        LocalRotation = {0, 180, 0}, LocalScale = 0.85,
        Animation {Clips = clips, PlaysAutomatically = true},
        AudioCtrl {Clips = {voices .. "_idle_01", voices .. "_idle_02", voices .. "_die"}},
        part "Collider" {SphereCollider {Center = {0, 0.5, 0}, Radius = 0.55}},
        part "RootBuff" {LocalPosition = {0, before and 1.85 or 1.45, 0}},  -- names and words over its head hang here
        part "Shadow" {LocalPosition = {0, 0.02, 0}, LocalRotation = {90, 0, 0}, SpriteRenderer {Sprite = "resources/Shapes/Disc", Color = "#20401c48"}},
        Model.Skin("monsters/" .. name .. "Body", "monsters/Skin", "Character"),
        EvolutionMaterial {Normal = "monsters/Skin", Evolution = "monsters/Evolving"},
    }
end
