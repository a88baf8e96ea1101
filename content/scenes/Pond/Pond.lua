-- A pond beside the meadow, in the evening. No monsters hatch here: a few sit on lily pads, under the water, and before a mirror.
local shown = require "parts/Model".Still

local function guest(name, position, yaw, scale)
    return Copy("monsters/" .. name) {LocalPosition = position, LocalRotation = {0, yaw, 0}, LocalScale = scale}
end

local function pad(x, z, size, yaw, flower)
    return Object "Pad" {
        LocalPosition = {x, 0.08, z}, LocalRotation = {0, yaw, 0}, LocalScale = {size, 1, size}, shown "Pad",
        flower and Object "Lily" {LocalPosition = {0.45, 0, -0.2}, LocalScale = {1 / size, 1, 1 / size}, shown "Lily"} or {},
    }
end

local function plank(position, size)
    return Object "Plank" {LocalPosition = position, LocalScale = size, MeshFilter {Shape = "Cube"}, MeshRenderer {SharedMaterials = {"Wood"}}}
end

local AllButScreens = 2^32 - 1 - 2^5 - 2^8
local Glass = 2^17  -- the layer MapObjects. The water doesn't reflect it: the mirror's picture is right only for the camera

return {
    -- While the camera is under water, it sees fog.
    Object "Eye" {
        LocalPosition = {0, 2.3, -10}, LocalRotation = {8, 0, 0}, ResetCameraTransform,
        Camera {IsMain = true, Near = 0.3, CullingMask = AllButScreens}, SceneCaster, SkyBox {Material = "Sky"},
        UnderWaterFog {Enabled = false, fogColor = "#2f7f8f", height = 0, heightDensity = 0.11}, FogControl {FadeSpeed = 0.3},
    },
    Object "Evening" {EnvLightingUpdater {AmbientColor = "#8f8499", ResetWhenDisable = true}},
    Object "Sun" {LocalPosition = {9, 9.5, 100}, LocalScale = 11, SpriteRenderer {Sprite = "resources/Shapes/Disc", Color = "#fff1c9"}},
    Object "Hills" {shown("Hills", "Haze")},
    Object "Ground" {shown "Ground"},
    Object "Island" {LocalPosition = {3.8, -1, 4.8}, shown "Island"},

    Object "Pond" {
        Layer = "Water", shown("Surface", "Mirroring"),
        MirrorReflection {reflectionMask = AllButScreens - Glass}, Water {waveFrequency = 0.25, waveHeight = 0.045, waveLength = 2.6},
    },
    pad(-1.6, -1.2, 1.15, 20), pad(1.1, 2.2, 1, 130), pad(-3.4, 4.5, 1.3, 240, true), pad(2.4, -2.6, 0.85, 300, true), pad(0.2, 9, 1.2, 80),
    guest("Sproutling", {-1.6, 0.1, -1.2}, 165, 0.8), guest("Pebblet", {1.1, 0.1, 2.2}, 195, 0.7),

    -- A mirror on the island
    Object "Mirror" {
        LocalPosition = {3.9, 1.4, 5.2},
        Object "Glass" {
            Layer = "MapObjects", LocalScale = {1.5, 2, 1}, MeshFilter {Shape = "Quad"}, MeshRenderer {SharedMaterials = {"Glass"}},
            Mirror {textureSize = 768, reflectLayers = AllButScreens},
        },
        plank({-0.8, -0.1, 0}, {0.13, 2.4, 0.13}), plank({0.8, -0.1, 0}, {0.13, 2.4, 0.13}),
        plank({0, 1.03, 0}, {1.7, 0.13, 0.13}), plank({0, -1.03, 0}, {1.7, 0.13, 0.13}),
    },
    guest("Sproutling", {3.7, 0.32, 4}, 12, 0.7),

    -- Under water, where the camera can dive
    guest("Pebblet", {0.4, -2.35, 3.6}, 190, 0.8),
    Repeat(9, function(i)
        return Object "Weed" {LocalPosition = {(i * 7 % 9 - 4) * 0.9, -2.4, 1.5 + i * 0.9}, LocalRotation = {0, i * 50, 0}, shown "Weed"}
    end),

    Object "Fireflies" {LocalPosition = {0, 1.3, 2}, ParticleSystem {
        SharedMaterials = {"effects/Dot"}, Shape = "Box", ShapeSize = {11, 2, 8}, Rate = 7, LifeTime = {3, 6},
        Speed = {-0.25, 0.25}, Gravity = -0.002, Size = {0.06, 0.13}, Colors = {"#fff3a000", "#fff3a0ff", "#ffe07060", "#fff3a0ff", "#fff3a000"},
    }},
}
