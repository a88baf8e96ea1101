-- A map on a table, with places to go to. Fingers drag it as far as the objects "South-west" and "North-east", and the camera follows the
-- player's character, who stands on the map like a piece in a game.
--
-- Each object that can be tapped has the name of the place to which it leads, as in lua/Places/Places.lua.
local Bubble, shown = require "parts/Bubble", require "parts/Model".Still

local function thing(mesh, x, z, yaw, size)
    return Object(mesh:match "[^/]+$") {LocalPosition = {x, 0.03, z}, LocalRotation = {0, yaw, 0}, LocalScale = size, shown(mesh)}
end
local function town(mesh, x, z, yaw) return thing("scenes/Town/" .. mesh, x, z, yaw, 0.24) end
local function tree(x, z, size) return thing("scenes/Town/Tree", x, z, x * 77, size) end

-- text: the number of the place's title in the table StringConfig_Interface.
local function place(name, x, z, text, size)
    return function(things)
        return Object(name) {
            LocalPosition = {x, 0, z}, Layer = "MapObjects", BoxCollider {Center = {0, 0.8, 0}, Size = {size, 2.2, size * 0.8}},
            Bubble.Title(text, 0.9) {UIOffset = {0, 2.4, 0}},
            things,
        }
    end
end

return {
    Object "Eye" {
        LocalPosition = {0, 12.6, -9}, LocalRotation = {55, 0, 0}, ResetCameraTransform,
        Camera {IsMain = true, Near = 1, FieldOfView = 45, CullingMask = 2^32 - 1 - 2^5 - 2^8, Clearing = "Color", Background = "#8a5f3f"},
    },
    Object "Chart" {
        HeadLookCamera,
        HeadLookCameraConfigObj {m_Config = {m_PitchAngle = 55, m_YawAngle = 0, m_DistancePectMin = 0, m_ChangeSpeed = 10}},
        GenericMapSceneCtrl {
            CameraCtrl = {_camFollow = "Chart", _headLookObj = "Chart", _playerLookPoint = {0, 0.5, 0}, EventLayer = 2^17, DragSpeed = 0.017},
            ModelRoot = "Map", _PointLB = "South-west", _PointRT = "North-east",
        },
        -- The near end of the path is where the camera looks from.
        Object "CurveRoot" {
            BezierCurve {points = {"Near", "Far"}},
            Object "Near" {LocalPosition = {0, 0, -15.4}, BezierPoint {_curve = "CurveRoot"}},
            Object "Far" {LocalPosition = {0, 0, -24}, BezierPoint {_curve = "CurveRoot"}},
        },
    },
    Object "Day" {EnvLightingUpdater {AmbientColor = "#7c7468", ResetWhenDisable = true}},
    Object "Lamp" {LocalRotation = {55, -35, 0}, Light {Color = "#ffeecb", Intensity = 0.72}},

    Object "Map" {
        shown "Paper",
        Object "South-west" {LocalPosition = {-16, 0, -9}}, Object "North-east" {LocalPosition = {16, 0, 8}},
        place("Town", -8.6, -0.6, 136, 6) {
            town("HallWalls", -2.4, 0.9, 50), town("RoseHouse", 0, 1.9, 0), town("GreenHouse", 2.4, 1, -30), town("PlumHouse", 2.6, -1.1, -60),
            town("Fountain", 0, -0.2, 0),
            tree(-3.2, -0.9, 0.34), tree(1.3, 2.5, 0.3), tree(-1.4, 2.4, 0.32),
        },
        place("Meadow", 2.4, -7, 110, 5) {
            thing("Nest", -0.9, 0, 0, 0.8), thing("Nest", 1.1, -0.5, 70, 0.7), tree(-2.4, 1, 0.36), tree(2.6, 0.8, 0.32),
        },
        place("Pond", 11.6, -6.6, 109, 5) {
            thing("scenes/Pond/Lily", -0.6, 0.1, 0, 1.4), thing("scenes/Pond/Lily", 0.9, -0.6, 40, 1), tree(-2.8, 1.2, 0.36),
        },
        place("Level", -14.6, 7.4, 233, 6) {
            Repeat(12, function(i) return tree(math.sin(i * 2.4) * (0.7 + i * 0.24), math.cos(i * 2.4) * (0.5 + i * 0.18), 0.34 + i % 3 * 0.05) end),
        },
        place("Isle", 15.6, 6.6, 251, 5) {
            thing("scenes/World/Palm", -0.8, 0.4, 0, 0.8), thing("scenes/World/Palm", 0.7, 0.8, 130, 0.65), thing("scenes/Battlefield/Stone", 1.2, -0.5, 30, 0.3),
        },
        place("World", -2, 7.8, 252, 3.4) {
            Object "Floating" {Animation {Clips = {"scenes/Town/Swaying"}, PlaysAutomatically = true}, town("Balloon", 0, 0, 0)},
        },
    },
}
