-- A small town around a fountain. The player lives in the north, the market is in the east, the guild hall in the west.
--
-- The places below "Places" have names of the enum SceneObjEnum, by which scripts ask for them. Cameras look north here, so most things
-- face south.
local Bubble, shown = require "parts/Bubble", require "parts/Model".Still

local function solid(size, center) return BoxCollider {Size = size, Center = center or {0, size[2] / 2, 0}} end

local function shade(width, depth)
    return Object "Shade" {
        LocalPosition = {0.3, 0.08, -0.2}, LocalRotation = {90, 0, 0}, LocalScale = {width, depth, 1},
        SpriteRenderer {Sprite = "resources/Shapes/Disc", Color = "#20401c38"},
    }
end

-- If a house with the tag "Block_01" hides the player, the camera moves in front of the house. Taps reach what is behind it.
local function house(name, x, z, yaw, size)
    return Object(name) {
        LocalPosition = {x, 0, z}, LocalRotation = {0, yaw, 0}, Tag = "Block_01",
        shown(name), solid(size), shade(size[1] * 1.35, size[3] * 1.5),
    }
end

local function tree(x, z, yaw, size, more)
    return Object "Tree" {LocalPosition = {x, 0, z}, LocalRotation = {0, yaw, 0}, LocalScale = size, shown "Tree", shade(3, 2.8), more or {}}
end

local function thing(mesh, x, z, yaw, size)
    return Object(mesh) {LocalPosition = {x, 0, z}, LocalRotation = {0, yaw, 0}, shown(mesh), solid(size)}
end

-- A place to walk to. what: Center and Size of the area that fingers touch for it, such as the whole house behind it; the camera's Distance
-- when a touch has led the player there; and a Title, which hangs in front of that area, `High` above the ground, or at the offset `Over`.
local function place(name, x, z, what)
    local touched = what and {
        BoxCollider {IsTrigger = true, Center = what.Center, Size = what.Size},
        HeadLookCameraConfigObj {m_Config = {m_HeadLookCameraType = "Point", m_Distance = what.Distance, m_PitchAngle = 14, m_YawAngle = 0}},
    }
    local title = what and what.Title and Bubble.Title(what.Title, 1.2) {
        UIOffset = what.Over or {what.Center[1], what.High, what.Center[3] - what.Size[3] / 2 - 1.1},
    }
    return Object(name) {LocalPosition = {x, 0.07, z}, touched or {}, title or {}}
end

-- The place of a character who always stands there. When a touch has led the player there, the camera looks at this character from a
-- distance of `away`: northwards, or `side` degrees clockwise of that.
local function stand(number, x, z, yaw, away, side)
    return Object("Npc_" .. number) {
        LocalPosition = {x, 0.07, z}, LocalRotation = {0, yaw, 0}, solid {0.8, 1.7, 0.8},
        BoxCollider {IsTrigger = true, Size = {1.4, 2.4, 1.4}, Center = {0, 1.2, 0}},  -- larger than the body, since a finger is wide
        HeadLookCameraConfigObj {m_Config = {
            m_HeadLookCameraType = "Point", m_Distance = away or 7, m_PitchAngle = 12, m_YawAngle = side or 0, m_CameraLookOffset = {0, 0.7, 0},
        }},
    }
end

local function stall(x, z, yaw)
    return Object "Stall" {
        LocalPosition = {x, 0, z}, LocalRotation = {0, yaw, 0}, LocalScale = 1.15, shown "scenes/Market/Stall", solid {4, 2, 1.8},
        Object "Goods" {shown "Goods"}, shade(5.4, 3),
    }
end

local function lantern(number, x, z)
    return Object("Lantern " .. number) {
        LocalPosition = {x, 0, z}, shown "Lantern", solid {0.4, 2, 0.4},
        Object("Glow " .. number) {
            LocalPosition = {0, 2.65, 0}, LocalScale = 0,
            Object "Halo" {LocalPosition = {0, 0, -0.3}, LocalRotation = {20, 0, 0}, LocalScale = 4, SpriteRenderer {Sprite = "effects/Dot", Color = "#ffe28aa0"}},
            Object "Pool" {LocalPosition = {0, -2.52, 0}, LocalRotation = {90, 0, 0}, LocalScale = 11, SpriteRenderer {Sprite = "effects/Dot", Color = "#ffd87050"}},
        },
    }
end

local AllButScreens = 2^32 - 1 - 2^5 - 2^8

return {
    Object "Town" {
        HeadLookCamera {IsUseCameraBlock = true, m_ZoomScale = 0.12},
        HeadLookCameraConfigObj {m_Config = {m_HeadLookCameraType = "Player", m_PitchAngle = 34, m_CameraLookOffset = {0, 1.2, 0}}},
        GameTownSceneControl {
            m_OwnHeroRoot = "Own", m_OtherHeroRoot = "Others", m_SceneObjsRoot = "Places", hologramMat = "resources/Material/S_GT_Town_01",
            m_HomeDoorAnimator = "Town_Door", m_CameraMoveAnimator = "Flight", m_RuntimeAnimatorController = "Leaving",
            CheckCameraCanViewLength = 32,  -- names further from the camera are hidden. The player is 17 units away, and 30 at most
        },
        GameTownShaderControl {hologramMat = "resources/Material/S_GT_Town_01"},
    },
    -- The flights of this animator move the camera itself. At all other times, the HeadLookCamera above does.
    Object "Flight" {
        Animator {Controller = "Arriving"},
        Object "Eye" {
            LocalPosition = {-30, 17, -34}, LocalRotation = {22, 32, 0}, ResetCameraTransform,
            Camera {IsMain = true, Near = 0.3, FieldOfView = 45, CullingMask = AllButScreens}, SceneCaster, SkyBox {Material = "Sky"},
        },
    },
    Object "Day" {EnvLightingUpdater {AmbientColor = "#70757a", ResetWhenDisable = true}},
    -- Says which way shadows fall. The light itself comes from the scene Scenes_Login, and is kept: see Places.LeaveLogin.
    Object "Sun" {LocalRotation = {50, -30, 0}},
    require "parts/Shadows" "Sun",
    Object "People" {Object "Own", Object "Others"},

    Object "Streets" {
        NavMeshSurface,
        Object "Ground" {Layer = "ShadowReceive", shown "Ground"},
        Object "Walk" {MeshCollider {Mesh = "Walk"}},
        Object "Grass" {BoxCollider {IsTrigger = true, Size = {90, 0.1, 90}}},  -- a tap on it leads as near as one can walk
        Object "Flowers" {shown "Flowers"}, Object "Hedges" {shown "Hedges"},

        Object "Home" {
            LocalPosition = {0, 0, 24}, Tag = "Block_01", shown "HomeWalls",
            solid({3.1, 4, 6}, {-2.65, 2, 0}), solid({3.1, 4, 6}, {2.65, 2, 0}), solid({8.4, 4, 2.8}, {0, 2, 1.6}),
            shade(11.4, 9),
        },
        Object "Hall" {
            LocalPosition = {-18, 0, 7.4}, Tag = "Block_01", shown "HallWalls", solid {10, 4, 7}, shade(13.5, 10.5),
            Object "Banners" {shown "Banners"},
        },
        house("RoseHouse", 12.3, 9.5, 0, {6.4, 4, 5}), house("GreenHouse", -8.6, 15.5, -12, {5.8, 4, 5}),
        house("PlumHouse", 11.5, 19, 10, {7, 4, 5.2}),
        house("RoseHouse", -12.5, -33.6, -80, {6.4, 4, 5}),
        house("PlumHouse", 14, -39.5, 0, {7, 4, 5.2}),

        Object "Fountain" {
            LocalPosition = {0, 0.07, 0}, shown "Fountain", solid {4.6, 0.9, 4.6},
            Object "Spray" {LocalPosition = {0, 1.7, 0}, LocalRotation = {-90, 0, 0}, ParticleSystem {
                SharedMaterials = {"effects/Dot"}, ShapeSize = {0.9, 0.9, 0}, Rate = 26, LifeTime = {0.7, 0.9}, Angle = 28, Speed = {1.6, 2.2},
                Gravity = 0.6, Size = {0.07, 0.14}, Colors = {"#ffffff", "#c9f0fa", "#c9f0fa00"},
            }},
        },
        thing("Signpost", -2.7, 11.4, 0, {0.4, 2, 0.4}) {
            Object "Sign" {LocalPosition = {0, 1.75, 0}, LocalRotation = {0, 270, 0}, TutorialLookAt, shown "Sign"},
            Object "Goal" {LocalPosition = {-10, 0, 0}},  -- where the sign points to; scripts move it
        },
        thing("Board", -5.6, 6.2, -18, {2.4, 2.4, 0.4}),
        thing("Bench", 5.2, 6.4, 30, {2, 1, 0.6}), thing("Bench", -7.4, -3.4, -100, {2, 1, 0.6}), thing("Bench", 7.3, -3.6, 105, {2, 1, 0.6}),
        thing("Bench", -4.9, 15.9, -40, {2, 1, 0.6}),
        -- On the right of the street to the player's home, only the door has a lantern: the camera flies and looks from that side.
        thing("Lantern", -2.6, 10.2, 0, {0.4, 2, 0.4}), Repeat(2, function(i) return thing("Lantern", i == 1 and -2.6 or 2.6, 18.6, 0, {0.4, 2, 0.4}) end),
        thing("Fence", 0, -28.6, 0, {3, 1, 0.2}),  -- the gate to the south
        Repeat(2, function(i) return thing("Fence", i == 1 and 10.6 or 17.4, -43, 0, {3, 1, 0.2}) end),
        Repeat(2, function(i) return thing("Fence", -4.6 - i * 3, 21.6, 0, {3, 1, 0.2}) end),

        Object "Market" {
            Animator {Controller = "Lanterns"},
            stall(15.4, 5, -8), stall(21, 5.6, 10), stall(25.6, 1.6, 62),
            Object "Garland" {LocalPosition = {18.1, 3, 3.6}, LocalRotation = {0, -10, 0}, LocalScale = {1.16, 1, 1}, shown "Garland"},
            lantern(1, 12.4, 2.6), lantern(2, 12.4, -2.6), lantern(3, 18.2, 4.6), lantern(4, 18.2, -5.4), lantern(5, 23.8, 4.6), lantern(6, 24, -4.5),
        },
        Object "Balloon" {
            LocalPosition = {-20, 0, -13}, solid {1.8, 2, 1.8},
            Object "Floating" {Animation {Clips = {"Swaying"}, PlaysAutomatically = true}, shown "Balloon"},
            Object "Envelope" {LocalPosition = {0, 6.6, 0}, Tag = "Block_01", BoxCollider {IsTrigger = true, Size = {5.4, 6.4, 5.4}}},
        },
        Object "Harbour" {
            Object "Pier" {LocalPosition = {15.8, 0, -13}, LocalRotation = {0, 90, 0}, shown "Pier"},
            Object "Boat" {
                LocalPosition = {22, 0.1, -9.9}, LocalRotation = {0, -24, 0}, LocalScale = 0.85, solid {2.4, 0.8, 4.6},
                Object "Floating" {Animation {Clips = {"Rocking"}, PlaysAutomatically = true}, shown "Boat"},
            },
        },
        Repeat(48, function(i)
            local angle, away = i * 2.39996, 30 + i * 7 % 12
            local x, z = math.sin(angle) * away, math.cos(angle) * away
            if z < -18 and x > -26 and x < 30 then return {} end  -- the camera is there when the player is in the south
            if z < -4 and x > 14 then return {} end              -- there is the lake
            return tree(x, z, i * 77, 1 + i * 7 % 5 * 0.13)
        end),
        Repeat(5, function(i)
            local x, z, size = unpack(({{-10.5, -16, 0.9}, {10.8, 14.2, 0.8}, {28, 7.5, 1.05}, {-15.5, 18, 1.1}, {22, 12.5, 1}})[i])
            return tree(x, z, i * 70, size, solid {0.8, 2, 0.8})
        end),

        Object "Places" {
            Object "PF_root" {
                place("PF_Born", 0, 17), place("PF_Start", 0, -6),
                place("PF_Home", 0, 18.6, {Center = {0, 2.8, 5.4}, Size = {8.6, 5.6, 6.2}, Distance = 12, Title = 137, High = 2.7}),
                place("PF_RankList", -5, 4.4, {Center = {-0.6, 1.3, 1.8}, Size = {2.6, 2.6, 0.8}, Distance = 8}),
                place("PF_Statue", 0, -4, {Center = {0, 0.5, 4}, Size = {4.8, 1, 4.8}, Distance = 13}) {
                    -- The fountain's column: a tap beside it is for what lies behind the fountain.
                    BoxCollider {IsTrigger = true, Center = {0, 2, 4}, Size = {1.8, 3.6, 1.8}},
                },
                place("PF_AirShip", -18, -14.6, {Center = {-2, 1.8, 1.6}, Size = {2.4, 3.6, 2.4}, Distance = 18}) {
                    -- The balloon above the basket. The area around the basket is smaller, since players can walk on the lawn there.
                    BoxCollider {IsTrigger = true, Center = {-2, 6.6, 1.6}, Size = {4.8, 6, 4.8}},
                },
                place("PF_Island", 21, -13, {Center = {1, 0.4, 3.05}, Size = {3.6, 1, 4.4}, Distance = 15, Title = 221, Over = {1.1, 3.95, 2.5}}) {
                    -- The sail: a tap beside it is for the market.
                    BoxCollider {IsTrigger = true, Center = {0.8, 1.6, 3.5}, Size = {1.2, 1.6, 2}},
                    BoxCollider {IsTrigger = true, Center = {1, 3.1, 3.1}, Size = {0.9, 1.6, 1.2}},
                },
                place("PF_Institute", -18, 2.2, {Center = {0, 3, 5.2}, Size = {10.2, 6, 7.2}, Distance = 14, Title = 138, High = 2.8}),
                place("PF_Businessman", 15.4, 2.6, {Center = {0, 2.4, 2.2}, Size = {4.4, 4.8, 2}, Distance = 9, Title = 139, High = 3.9}),
            },
            Object "Npc_root" {stand(1, 20.4, 3, 180), stand(2, -15, 2.8, 170), stand(3, 4.6, 3.6, 215), stand(4, -3.2, 15.2, 165, 9, -35)},
            Object "Other_root" {
                Object "Other_Born0" {LocalPosition = {0, 0.07, 22.4}},
                Object "Other_BornPet" {LocalPosition = {2.4, 0.07, 19.6}},
                Object "Other_StatueAnchor" {LocalPosition = {0, 2, 0}},
                Object "Other_Door" {LocalPosition = {0, 0, 21.1}, Object "Town_Door" {
                    Animator {Controller = "Door"},
                    Object "Left wing" {LocalPosition = {-1.1, 0, 0}, shown "Leaf"},
                    Object "Right wing" {LocalPosition = {1.1, 0, 0}, LocalRotation = {0, 180, 0}, shown "Leaf"},
                    Object "Door_Obstacle" {NavMeshObstacle {Center = {0, 1, 0}, Size = {2.6, 2, 0.8}}},
                }},
            },
        },
    },

    -- The client only notices the player here once a script has made the NodeRange's collider, as lua/Places/Town.lua does.
    Object "Market area" {
        LocalPosition = {18.5, 2, 0}, NodeRange {m_RangeType = "Box", m_RangeLength = 12, m_RangeLengthY = 15, m_RangeLengthZ = 4},
        AreaEffectConfigObj {m_Configs = {{m_EffectAnimator = "Market", m_StartDelayTime = 0.3, m_StopDelayTime = 1}}},
        HeadLookCameraConfigObj {m_Config = {
            m_HeadLookCameraType = "Area", m_Level = 1, m_PitchAngle = 26, m_YawAngle = 8, m_CameraFOV = 38, m_CameraLookOffset = {0, 1.6, 0},
        }},
    },
    Object "Pollen" {LocalPosition = {0, 2, 0}, ParticleSystem {
        SharedMaterials = {"effects/Dot"}, Shape = "Box", ShapeSize = {40, 4, 40}, Rate = 14, LifeTime = {5, 8},
        Speed = {-0.15, 0.15}, Gravity = -0.003, Size = {0.05, 0.12}, Colors = {"#fffbe000", "#fffbe0b0", "#fffbe000"},
    }},
}
