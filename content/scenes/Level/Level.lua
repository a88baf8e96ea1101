-- A way through the woods, which the player walks along from west to east, and a cave far off in the east. A door leads from one to the
-- other. Cameras look north here.
--
-- lua/Places/Level.lua knows the objects below "Spots" and "EventRootNode" by their names.
local Bubble, shown = require "parts/Bubble", require "parts/Model".Still
local CaveX = 200

local function thing(mesh, x, z, yaw, size, more)
    return Object(mesh:match "[^/]+$") {LocalPosition = {x, 0, z}, LocalRotation = {0, yaw, 0}, LocalScale = size or 1, shown(mesh), more or {}}
end
local function spot(name, x, z, yaw) return Object(name) {LocalPosition = {x, 0, z}, LocalRotation = {0, yaw or 0, 0}} end

-- An area: scripts are told when the player enters it. It is `long` from west to east and `deep` from south to north, and its front is in
-- the south. With a title, it is also higher: it then belongs to a door or a boat, which fingers touch.
local function range(name, x, z, long, deep, title, over)
    return Object(name) {
        LocalPosition = {x, title and 1.2 or 0, z}, LocalRotation = {0, 180, 0},
        NodeRange {m_RangeType = "Box", m_RangeLength = deep, m_RangeLengthY = long, m_RangeLengthZ = title and 2.4 or 2},
        title and Bubble.Title(title, 1.3) {UIOffset = over} or {},
    }
end

-- An invisible wall: nobody walks there.
local function wall(x, z, wide, deep) return Object "Wall" {LocalPosition = {x, 1, z}, BoxCollider {Size = {wide, 2, deep}}} end

local function crystal(x, z, yaw, size)
    local function glow(name, place, pitch, wide, color)
        return Object(name) {LocalPosition = place, LocalRotation = {pitch, 0, 0}, LocalScale = wide, SpriteRenderer {Sprite = "effects/Dot", Color = color}}
    end
    return Object "Crystals" {
        LocalPosition = {x, 0, z}, LocalScale = size, Object "Stones" {LocalRotation = {0, yaw, 0}, shown("Crystal", "Shining")},
        glow("Halo", {0, 0.9, -0.5}, 10, 10, "#7df0e858"), glow("Pool", {0, 0.03, -0.6}, 90, 13, "#7df0e860"),
    }
end

return {
    Object "Level" {AdventureLevelCtrl {
        PlayerRoot = "Own", EventRoot = "Nodes", MoveIsUseTimeDelta = true, PetMoveIsUseTimeDelta = true, OffsetOfDesAndMaster = 0.3,
        OffsetOfPetAndMaster = 1.8, PlayerMoveSpeed = 6, PetMoveSpeed = 6.4, NodeMoveSpeed = 5, IsCanJoyStickUntilAutoGoto = false,
    }},
    Object "Own", Object "Nodes",
    Object "Eye" {
        LocalPosition = {2, 5.1, -17.88}, LocalRotation = {10, 0, 0}, ResetCameraTransform,
        Camera {IsMain = true, Near = 0.3, FieldOfView = 30, CullingMask = 2^32 - 1 - 2^5 - 2^8}, SceneCaster, SkyBox {Material = "Sky"},
    },
    Object "Day" {EnvLightingUpdater {AmbientColor = "#767c80", ResetWhenDisable = true}},
    Object "Sun" {LocalRotation = {48, -30, 0}, Light {Color = "#fff2d2", Intensity = 0.72}},
    require "parts/Shadows" "Sun",

    Object "Ground" {
        NavMeshSurface,
        Object "Walk" {LocalPosition = {12.5, -0.5, -0.2}, BoxCollider {Size = {55, 1, 5.6}}},
        Object "Way to the door" {LocalPosition = {26, -0.5, 4}, BoxCollider {Size = {2, 1, 4}}},
        Object "Cave floor" {LocalPosition = {CaveX, -0.5, 0}, BoxCollider {Size = {36, 1, 5.6}}},
        Object "Way out" {LocalPosition = {CaveX, -0.5, 3.6}, BoxCollider {Size = {2, 1, 4}}},
        -- Triggers behind everything: with them, a tap beside the way also hits something, and the player walks towards it.
        Repeat(2, function(i) return Object "Background" {LocalPosition = {i == 1 and 12 or CaveX, 0, 7}, BoxCollider {IsTrigger = true, Size = {110, 80, 0.2}}} end),
    },

    Object "Woods" {
        Object "Grass" {Layer = "ShadowReceive", shown "Ground"},
        Object "Hills" {LocalPosition = {12, -1.5, 0}, LocalScale = {1.7, 1, 1}, shown "scenes/Battlefield/Hills"},
        thing("Landing", -11.4, 0.4, 0),
        Object "Rock" {LocalPosition = {26, 0, 6.6}, shown "Rock", Object "Gate" {LocalPosition = {0, 0, -0.9}, shown "Gate"}},
        Repeat(40, function(i)
            local x, z = -32 + i * 2.1 + i * 7 % 3 * 0.4, 7 + i * 5 % 4 * 2.6
            if x > 17 and x < 35 and z < 13 then return {} end
            return thing(i % 3 == 0 and "scenes/Town/Tree" or "Fir", x, z, i * 77, 1 + i * 7 % 5 * 0.13)
        end),
        Repeat(5, function(i) return thing("scenes/Battlefield/Stone", -17 + i * 11.7, 4.6 + i % 2, i * 70, 0.5 + i % 3 * 0.14) end),
        Repeat(5, function(i) return thing("scenes/Battlefield/Stone", 41.4 + i * 3 % 4 * 0.4, -3.4 + i * 1.35, i * 77, 0.8 + i % 3 * 0.2) end),  -- the end of the way
    },
    Object "Cave" {
        LocalPosition = {CaveX, 0, 0},
        Object "Hollow" {Layer = "ShadowReceive", shown "Cave"},
        Object "Gate" {LocalPosition = {0, 0, 5.2}, shown "Gate"},
        crystal(-4.6, 4, 0, 1.2), crystal(5.2, 3.8, 70, 1), crystal(-11.5, 3.6, 130, 1.3), crystal(12.5, 3.2, 200, 1.4), crystal(-8, -4.4, 30, 0.7), crystal(8.4, -4.6, 100, 0.6),
    },

    Object "Spots" {
        spot("Start", 0, 0, 90), spot("Monster 1", 20, 0.4, 250), spot("Person 1", 36, 1.2, 200) {Object "Words" {Active = false, LocalPosition = {0, 1.5, 0}, Bubble.Title(0, 1) {IsTitle = false}}}, spot("Monster 2", CaveX + 7, 0.6, 250),
        spot("Door 1", 26, 2.2, 180), spot("Door 2", CaveX, 2, 180),
        spot("Woods left", -20, 0), spot("Woods right", 44, 0), spot("Cave left", CaveX - 24, 0), spot("Cave right", CaveX + 24, 0),
    },
    Object "EventRootNode" {
        range("Monster 1", 19, 0, 8, 8), range("Monster 2", CaveX + 6, 0, 6, 8), range("Person 1", 36, 2.6, 5, 10),
        range("Door 1", 26, 5.4, 2.4, 1.4, 232, {0, 1.1, -0.4}), range("Door 2", CaveX, 5, 2.4, 1.4, 233, {0, 1.1, -0.6}),
        range("Landing", -14, 0, 1.6, 8, 231, {0.6, 0.2, 0.4}),
    },
    Object "Pollen" {LocalPosition = {12, 2, 2}, ParticleSystem {
        SharedMaterials = {"effects/Dot"}, Shape = "Box", ShapeSize = {60, 4, 12}, Rate = 16, LifeTime = {5, 8},
        Speed = {-0.15, 0.15}, Gravity = -0.003, Size = {0.05, 0.12}, Colors = {"#fffbe000", "#fffbe0b0", "#fffbe000"},
    }},
}
