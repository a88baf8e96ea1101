-- A round clearing in the wood, where one monster sings for another in the evening. The camera can go all the way round.
local shown = require "parts/Model".Still

-- A view for the BattleCamera, which looks at `place` from a `distance`: along z, but `yaw` degrees clockwise and `pitch` degrees down.
local function view(name, place, pitch, yaw, distance)
    return Object(name) {
        LocalPosition = place, LocalRotation = {pitch, yaw, 0}, CamCfg {offset_config = {0, 0, distance}, vectorSmooth = 0.6, rotationSmooth = 0.8},
    }
end

return {
    Object "Ground" {shown "Ground"},
    Repeat(15, function(i)
        local angle, size = i / 15 * 2 * math.pi, 0.85 + (i * 7 % 5) * 0.12
        return Object("Tree " .. i) {
            LocalPosition = {math.sin(angle) * 14, 0, math.cos(angle) * 14}, LocalRotation = {0, i * 77, 0}, LocalScale = size,
            Layer = "SceneObstacle",  -- the TouchCamera doesn't go behind colliders in this layer
            shown "TreeMesh", SphereCollider {Center = {0, 2.8, 0}, Radius = 1.5},
        }
    end),
    Object "Fireflies" {LocalPosition = {0, 1.6, 0}, ParticleSystem {
        SharedMaterials = {"effects/Dot"}, Shape = "Box", ShapeSize = {15, 2.5, 15}, Rate = 9, LifeTime = {3, 6},
        Speed = {-0.25, 0.25}, Gravity = -0.002, Size = {0.06, 0.13}, Colors = {"#fff3a000", "#fff3a0ff", "#ffe07060", "#fff3a0ff", "#fff3a000"},
    }},
    Object "BattleCamera" {
        Object "CameraNode" {Object "Camera" {
            -- If the camera looks at a single monster, it does so from the front and a little aside.
            BattleCamera {
                PelokinDefaultOffset_ = {vectorOffset = {0, 0, 5.5}, rotationOffset = {14, 212, 0}, vectorSmooth = 1, rotationSmooth = 0.6},
                PlayerTargetOffset = {0, 0.7, 0},
            },
            TouchCamera {DistanceMin = 6, DistanceMax = 12},
        }},
        Object "Force1" {
            view("Node1_EnemyFront", {1.6, 0.7, 0}, 14, 60, 8), view("Node2_Default", {0, 0.5, 0}, 17, 0, 9),
            view("Node3_SelfRangeAttack", {-1.6, 0.7, 0}, 18, -50, 10), view("Node4_WinSelfFront", {-1.6, 0.7, 0}, 12, 20, 7),
            view("Node5_BattleTactics", {0, 0.5, 0}, 40, 0, 12),
        },
    },
}
