-- The guild hall: tables, a fire, and a board with notes. The camera stands where the object "View" is, and sees the whole
-- hall from there.
local shown, solid = require "parts/Model".Still, require "parts/Solid"

return {
    require "parts/Indoors"({0, 9.5, -18}, 24),
    Object "Guild" {GameGuildSceneControl {m_OtherHeroRoot = "Members", MoveIsUseTimeDelta = true}},
    Object "Members",
    Object "Ground" {
        NavMeshSurface,
        Object "Hall" {Layer = "ShadowReceive", shown "Hall"},
        Object "Floor" {BoxCollider {Center = {0, -0.25, 0}, Size = {20, 0.5, 12}}},
        Object "Rug" {LocalPosition = {0, 0, -0.6}, Layer = "ShadowReceive", shown "Rug"},
        Repeat(2, function(i) return Object "Garland" {LocalPosition = {i == 1 and -5 or 5, 4.7, 5.2}, shown "scenes/Town/Garland"} end),
        Object "Things" {
            solid("Fire", "Fireplace", 0, 5.5, 0, {3.6, 3.6, 1}), solid("Board", "scenes/Town/Board", -8.6, 2.6, -62, {2.4, 2.4, 0.4}),
            solid("Left table", "Table", -6, -0.8, 0, {4.4, 1, 1.2}), solid("Right table", "Table", 6, -0.8, 0, {4.4, 1, 1.2}),
            solid("Chest", "scenes/Home/Chest", 8.8, 3.2, 70, {1.2, 0.8, 0.8}), solid("Shelf", "scenes/Home/Shelf", 2.9, 5.6, 0, {1.9, 2.4, 0.5}),
        },
        Repeat(4, function(i)
            return Object "Bench" {
                LocalPosition = {i > 2 and 6 or -6, 0, i % 2 == 0 and 0.35 or -1.95}, shown "Bench", BoxCollider {Center = {0, 0.25, 0}, Size = {4, 0.5, 0.5}},
            }
        end),
        Repeat(2, function(i) return Object "Plant" {LocalPosition = {i == 1 and -9.3 or 9.3, 0, 5.3}, LocalScale = 1.3, shown "scenes/Home/Plant"} end),
    },
    Copy "effects/Fire" {LocalPosition = {0, 0.35, 5.3}, LocalScale = 1.4},
}
