-- An isle in the sea. The camera looks at it from the south, 45 degrees downwards.
--
-- An object "To ..." has the name of the place that it leads to, as in lua/Places/Places.lua.
local Bubble, shown = require "parts/Bubble", require "parts/Model".Still

local function shade(x, z, wide, deep)
    return Object "Shade" {
        LocalPosition = {x, 0.07, z}, LocalRotation = {90, 0, 0}, LocalScale = {wide, deep, 1},
        SpriteRenderer {Sprite = "resources/Shapes/Disc", Color = "#20401c38", SortingOrder = -1},  -- below all titles
    }
end

local function thing(mesh, x, z, yaw, size, shadow)
    return Object(mesh:match "[^/]+$") {
        LocalPosition = {x, 0, z}, LocalRotation = {0, yaw, 0}, LocalScale = size or 1, shown(mesh), shadow and shade(0.3, -0.2, shadow, shadow) or {},
    }
end

-- An entrance to another place. Its child "Touch" has the collider that fingers touch, and the title, at the offset `over` from the child.
local function entrance(name, mesh, place, yaw, touch, title, over)
    return Object("To " .. name) {
        LocalPosition = place, LocalRotation = {0, yaw, 0}, shown(mesh),
        Object "Touch" {
            LocalPosition = touch.Center, BoxCollider {Size = touch.Size},
            Bubble.Title(title, 1.1) {IsAutoSize = true, m_NeedOverlayShader = true, UIOffset = over},
        },
    }
end

return {
    Object "Isle" {
        IsleOfConquestSceneControl {m_dollRoot = "Players", WalkSpeed = 2.6, RandomHeightList = {3, 4, 5}},  -- heights at which gulls fly
        HeadLookCamera {m_DistancePect_Init = 70},
        HeadLookCameraConfigObj {m_Config = {
            m_HeadLookCameraType = "Player", m_PitchAngle = 45, m_YawAngle = 0, m_CameraFOV = 52, m_CameraSpeed = 30, m_ChangeSpeed = 30,
        }},
        -- lua/Places/Isle.lua copies this object for each person. Fingers touch its collider, which is larger than the person, and the
        -- name hangs over it.
        Object "Reach" {
            Active = false, BoxCollider {Center = {0, 0.7, 0}, Size = {1.5, 2.2, 1.5}},
            BubbleInfo {EBubbleType = "BUBBLE_PLAYERNAME", RotateSameCamera = true, UIOffset = {0, 1.75, 0}},
        },
        Object "CurveRoot" {
            BezierCurve {points = {"Near", "Far"}},
            Object "Near" {BezierPoint {_curve = "CurveRoot"}}, Object "Far" {LocalPosition = {0, 0, -36}, BezierPoint {_curve = "CurveRoot"}},
        },
    },
    Object "Players", Object "View" {LocalPosition = {1.4, 0, 4.4}},  -- where the camera looks at first
    Object "Eye" {
        LocalPosition = {1.4, 18.8, -13.4}, LocalRotation = {45, 0, 0}, ResetCameraTransform,
        Camera {IsMain = true, Near = 4, Far = 400, FieldOfView = 52, Clearing = "Color", Background = "#4aa6cb", CullingMask = 2^32 - 1 - 2^5 - 2^8}, SceneCaster,
    },
    Object "Day" {EnvLightingUpdater {AmbientColor = "#70757a", ResetWhenDisable = true}},
    Object "Sun" {LocalRotation = {50, -30, 0}, Light {Color = "#fff4d6", Intensity = 0.7}},

    Object "Ways" {Repeat(#require "parts/IsleWays", function(i)
        return Object("Way " .. i) {Repeat(#require "parts/IsleWays"[i], function(corner)
            local x, z = unpack(require "parts/IsleWays"[i][corner])
            return Object "Corner" {LocalPosition = {x, 0.06, z}}
        end)}
    end)},

    Object "Sea" {LocalPosition = {0, -0.34, 0}, shown("Sea", "Waves"), Water {waveFrequency = 0.22, waveHeight = 0.08, waveLength = 9}},
    Object "Land" {shown "Ground"},
    entrance("Level", "Woods", {-11.8, 0, 11}, 0, {Center = {0, 1.5, -0.6}, Size = {3.4, 3, 1.6}}, 222, {0, 1.8, -1.2}),
    entrance("Chart", "Ruins", {17.2, 0, 8.8}, 0, {Center = {0, 2, 1}, Size = {6.4, 4.4, 3.6}}, 223, {0, 2.2, -1.4}),
    entrance("Town", "scenes/Town/Boat", {2.2, -0.2, -17.6}, 20, {Center = {0, 1.6, 0}, Size = {3, 4, 4.8}}, 136, {0, 3.4, 0}),
    Object "Pier" {LocalPosition = {0, 0, -14.2}, LocalRotation = {0, 180, 0}, shown "scenes/Town/Pier"},

    Repeat(13, function(i)
        local x, z, size = unpack(({
            {-24, 2, 1}, {-23.2, -3.4, 0.85}, {-25.2, 6.6, 1.1}, {-7.6, -14.2, 0.9}, {8.4, -13.6, 1.05}, {14.6, -11.2, 0.9}, {21.6, -7.4, 1.1},
            {25.2, 3.4, 0.95}, {24, 8.2, 1.1}, {3.4, 14.8, 0.9}, {-2.6, 15.2, 1.1}, {-19.8, 8.6, 1}, {10.8, 13.4, 0.85},
        })[i])
        return thing("Palm", x, z, i * 77, size, 2.8)
    end),
    Repeat(9, function(i)
        local x, z, size = unpack(({
            {-8.6, 1.6, 0.8}, {-16.8, 5, 0.9}, {1.2, 5.6, 1}, {4.6, 7.4, 0.75}, {13, 0.6, 0.9}, {-1.4, -4.4, 0.7}, {4.2, -4.4, 0.85}, {-17, -3.4, 0.7}, {11.4, -8, 0.8},
        })[i])
        return thing("scenes/Town/Tree", x, z, i * 70, size, 3)
    end),
    Repeat(8, function(i)
        local x, z, size = unpack(({
            {-27.6, -9, 0.8}, {-25, 11.8, 1}, {28.6, -5, 0.9}, {25.4, 13, 0.7}, {12.6, -16.6, 0.8}, {-14, -16.2, 0.6}, {7, 17.6, 0.9}, {-8, 18.2, 0.7},
        })[i])
        return thing("scenes/Battlefield/Stone", x, z, i * 77, size)
    end),
    Object "Gulls" {Repeat(3, function(i)
        return Object "Gull" {
            LocalRotation = {0, i * 125, 0},
            Object "Round" {
                Animation {Clips = {"Circling"}, PlaysAutomatically = true},
                Object "Bird" {LocalPosition = {8 + i * 4, 0, 0}, LocalRotation = {0, 180, 20}, shown "Gull"},
            },
        }
    end)},
}
