-- The world as one sees it from the balloon: the islands, and who guards them. Drags to the side move the camera along the curve "Way",
-- which leads from west to east.
--
-- Bosses have numbers. For boss 1, there are three objects "boss_1": below "Signs" what is touched on the map, with a flag; below "Bosses"
-- the boss's place; below "CameraAnchors" the camera's position before the boss.
local Bubble, shown = require "parts/Bubble", require "parts/Model".Still

local function thing(mesh, x, z, yaw, size, y)
    return Object(mesh:match "[^/]+$") {LocalPosition = {x, y or 0.78, z}, LocalRotation = {0, yaw, 0}, LocalScale = size, shown(mesh)}
end
local function trees(mesh, x, z, places, size)
    return Repeat(#places, function(i) return thing(mesh, x + places[i][1], z + places[i][2], i * 77, size * (1 + i * 7 % 5 * 0.08)) end)
end
local function town(mesh, x, z, yaw) return thing("scenes/Town/" .. mesh, x, z, yaw, 0.3) end

local function title(text, high, size, seenFrom)
    return Bubble.Title(text, size) {CheckCameraCanViewLength = seenFrom, UIOffset = {0, high, 0}}
end

-- Where each boss stands, and the number of its island's name in the table StringConfig_Interface. The text that the boss
-- says has a number that is higher by 3.
local Bosses = {{-8, 4, 241}, {8, 0, 242}, {24, 3.4, 243}}
local function each(what) return Repeat(#Bosses, function(i) return what("boss_" .. i, Bosses[i][1], Bosses[i][2], Bosses[i][3]) end) end

local function stop(name, x, y, z, pitch, yaw)
    return Object(name) {
        LocalPosition = {x, y, z}, BezierPoint {_curve = "Way", _handle1 = {-4, 0, 0}, _handle2 = {4, 0, 0}, _direction = {pitch, yaw, 0}},
    }
end

return {
    Object "Eye" {
        LocalPosition = {-15.5, 18, -18}, LocalRotation = {38, 3, 0}, ResetCameraTransform,
        Camera {IsMain = true, Near = 1, FieldOfView = 45, CullingMask = 2^32 - 1 - 2^5 - 2^8}, SkyBox {Material = "Sky"},
    },
    Object "Ombrevale" {AdventureMapCtrl {IsCanMoveCamera = true, m_Curve = "Way"}},
    Object "Way" {
        BezierCurve {points = {"West", "Meadows", "Mountains", "East"}},
        stop("West", -15.5, 18, -18, 38, 3), stop("Meadows", -6, 16.5, -15, 37, 1), stop("Mountains", 6, 17.5, -18, 37, -1),
        stop("East", 15.5, 17, -15.5, 38, -3),
    },
    Object "Day" {EnvLightingUpdater {AmbientColor = "#767c80", ResetWhenDisable = true}},
    Object "Sun" {LocalRotation = {52, -30, 0}, Light {Color = "#fff6df", Intensity = 0.72}},

    Object "Land" {
        shown "Ground",
        town("RoseHouse", -27, 4.4, 10), town("GreenHouse", -23, 5.4, -8), town("PlumHouse", -19.6, 3.4, -20), town("HallWalls", -28.2, 1, 60),
        town("Fountain", -24, 1.2, 0), town("HomeWalls", -21.4, -1, -30),
        Object "Balloon" {
            LocalPosition = {-22.4, 0.9, -4.6}, LocalScale = 0.42,
            Object "Floating" {Animation {Clips = {"scenes/Town/Swaying"}, PlaysAutomatically = true}, shown "scenes/Town/Balloon"},
        },
        trees("scenes/Town/Tree", -24, 2, {{-6.4, 3}, {-5.4, 4.6}, {-2.6, 4.8}, {2.4, 5}, {6.6, 2.6}, {5.6, 4}, {-3.6, -3}, {-5.6, 0}, {3.8, -1.2}, {-1.4, -4.4}}, 0.42),
        trees("Blossom", -8, 6, {{-3.4, 0.6}, {-2.6, 2.8}, {0.2, 3.7}, {2.8, 3.2}, {5, 2.8}, {5.8, 0.8}, {-5.2, -1}, {3.4, 0.2}}, 0.85),
        trees("scenes/Town/Tree", -8, 6, {{-1.4, 3.4}, {4, 3.9}, {-5, -2.2}, {-4, 0.6}}, 0.42),
        trees("scenes/Battlefield/Stone", 8, 1.5, {{-3, -1.6}, {-4.6, 0.6}, {3.4, -1.6}, {4.6, 0.8}, {5.8, 2.2}, {-5.4, 2.4}}, 0.7),
        trees("Palm", 24, 5, {{-4.8, 2}, {-3.4, 3.6}, {-1, 3.6}, {2, 4.6}, {4.6, 4.4}, {5.4, 2.2}, {3.8, -0.6}, {-4.4, -0.4}, {0.8, 3}}, 1),
        Repeat(8, function(i)
            return Object "Cloud" {
                LocalPosition = {-52 + i * 12.4, 6 + i * 7 % 3 * 1.4, 17 + i * 5 % 4 * 4.5}, LocalScale = 1.1 + i % 3 * 0.35,
                Object "Drifting" {Animation {Clips = {"Drifting"}, PlaysAutomatically = true}, shown "Cloud"},
            }
        end),
    },

    Object "Challenges" {
        LerpMoveCamera {m_fSpeed = 0.12},
        AdvChallengeCtrl {m_kMapCtrl = "Ombrevale", m_kMapFuncEnter = "Signs", m_kBossAnchors = "Bosses", m_kCamLerp = "Challenges"},
        Object "CameraAnchors" {each(function(name, x, z) return Object(name) {LocalPosition = {x - 1, 4, z - 9.5}, LocalRotation = {7, 6, 0}} end)},
        -- What is touched on the map
        Object "Signs" {each(function(name, x, z, text)
            return Object(name) {
                LocalPosition = {x, 0.75, z}, BoxCollider {Center = {0.4, 2, 0}, Size = {6, 5, 4}}, title(text, 4.2, 1.3, 0),
                Object "Flag" {LocalPosition = {2.6, 0, -0.6}, shown "Flag"},
            }
        end)},
        -- What is touched when the camera is before a boss
        Object "Bosses" {
            Active = false,
            each(function(name, x, z, text)
                return Object(name) {
                    LocalPosition = {x, 0.8, z}, Layer = "MapObjects", BoxCollider {Center = {0, 1.7, 0}, Size = {3.6, 3.6, 3}}, title(text + 3, 3.8, 1.15, 13),
                }
            end),
            Object "Beyond" {LocalPosition = {0, 0, 40}, Layer = "MapObjects", BoxCollider {Size = {400, 400, 1}}},  -- for all other taps
        },
    },
}
