-- A ring of old stones among hills, where monsters fight. Light, camera and texts are in another scene, BattleStage: some skills hide all
-- of this one, and show the monsters before a black wall.
local shown = require "parts/Model".Still

return {
    Object "Sky" {LocalPosition = {-100, -100, -100}, LocalScale = 200, shown("SkyGrid", "Sky")},
    Object "Ground" {LocalPosition = {0, -0.03, 0}, shown "Ground"},  -- a little lower than the shadows at the monsters' feet
    Object "Hills" {shown "Hills"},
    Repeat(14, function(i)
        local angle, away, size = i / 14 * 2 * math.pi, 8.6 + i * 5 % 3 * 0.5, 0.8 + i * 7 % 5 * 0.11
        if math.cos(angle) < -0.7 then return {} end  -- the camera looks in from there
        return Object("Stone " .. i) {
            LocalPosition = {math.sin(angle) * away * 1.25, 0, math.cos(angle) * away}, LocalRotation = {0, i * 77, 0}, LocalScale = {size, size * (0.9 + i % 3 * 0.12), size},
            Layer = "SceneObstacle",  -- a TouchCamera doesn't go behind colliders in this layer
            shown "Stone", BoxCollider {Center = {0, 1.1, 0}, Size = {1.3, 2.2, 0.9}},
        }
    end),
    Repeat(18, function(i)
        local angle, away = (i + 0.35) / 18 * 2 * math.pi, 17 + i * 7 % 4 * 2.2
        if math.cos(angle) < -0.7 then return {} end
        return Object "Tree" {
            LocalPosition = {math.sin(angle) * away * 1.1, 0, math.cos(angle) * away}, LocalRotation = {0, i * 77, 0}, LocalScale = 0.9 + i * 7 % 5 * 0.13,
            Layer = "SceneObstacle", shown "scenes/Town/Tree", SphereCollider {Center = {0, 2.8, 0}, Radius = 1.3},
        }
    end),
    Object "Seeds" {LocalPosition = {0, 2, 1}, ParticleSystem {
        SharedMaterials = {"effects/Dot"}, Shape = "Box", ShapeSize = {16, 4, 12}, Rate = 7, LifeTime = {5, 8},
        Speed = {-0.2, 0.2}, Gravity = -0.003, Size = {0.05, 0.11}, Colors = {"#fffbe000", "#fffbe0c0", "#fffbe000"},
    }},
}
