-- The player's own room. Objects below "Things" can be touched, and scripts get their names. The camera stands where the object "View" is.
local shown, solid = require "parts/Model".Still, require "parts/Solid"

return {
    require "parts/Indoors"({0, 5.4, -10.8}, 20),
    Object "Home" {GameHomeSceneControl {m_OwnHeroRoot = "Own", m_SceneObjsRoot = "Places"}},
    Object "Own" {LocalPosition = {0.2, 0, -0.9}, LocalRotation = {0, 180, 0}},
    Object "Ground" {
        NavMeshSurface,
        Object "Room" {Layer = "ShadowReceive", shown "Room"},
        Object "Floor" {BoxCollider {Center = {0, -0.25, 0}, Size = {11, 0.5, 7.4}}},
        Object "Rug" {LocalPosition = {0.2, 0, -0.9}, Layer = "ShadowReceive", shown "Rug"},
        Object "Cushion" {LocalPosition = {2.3, 0, 1.6}, LocalScale = {0.42, 4, 0.42}, Layer = "ShadowReceive", shown "Rug"},  -- the pet's
        Object "Places" {Object "Things" {
            solid("Bed", "Bed", -4.4, 1.9, 0, {1.8, 1.3, 2.7}), solid("Fireplace", "Fireplace", 4.2, 3.2, 0, {2.4, 3.6, 0.9}), solid("Shelf", "Shelf", -1.9, 3.4, 0, {1.9, 2.4, 0.5}),
            solid("Chest", "Chest", -4.7, -1.4, -90, {1.2, 0.8, 0.8}), solid("Table", "Table", 3.7, -0.6, 0, {1.7, 1.1, 1.1}),
        }},
        Object "Stool" {LocalPosition = {2.5, 0, -0.7}, LocalRotation = {0, 80, 0}, shown "Stool"},
        Object "Stool" {LocalPosition = {3.9, 0, -1.7}, LocalRotation = {0, 10, 0}, shown "Stool"},
        Object "Plant" {LocalPosition = {2.5, 0, 3.1}, shown "Plant"},
        Object "Plant" {LocalPosition = {5, 0, -3}, LocalScale = 0.9, shown "Plant"},
    },
    Object "Hearth" {LocalPosition = {4.2, 0.3, 3.05}, Copy "effects/Fire"},
}
