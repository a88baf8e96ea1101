-- A stall in a meadow of its own, where a publisher's SDK is tried out. lua/Places/Market.lua leads here.
local shown = require "parts/Model".Still

local function somebody(name, at, yaw, scale)
    return Copy("monsters/" .. name) {LocalPosition = at, LocalRotation = {0, yaw, 0}, LocalScale = scale}
end

local function goods(name, x, color)
    return Object(name) {LocalPosition = {x, 1.1, -0.4}, LocalScale = 0.45, SpriteRenderer {Sprite = "finds/" .. name, Color = color}}
end

return {
    Object "Hills" {
        LocalPosition = {0, 0, 3}, LocalScale = 2.68, SpriteRenderer {Sprite = "scenes/Meadow/Hills", FlipX = true},
        Object "Grass" {LocalPosition = {0, -2.5, 0.1}, LocalScale = {12, 3, 1}, SpriteRenderer {Sprite = "resources/Shapes/Disc", Color = "#86c058"}},
        Object "Left" {LocalPosition = {-6.4, 0, 0}, SpriteRenderer {Sprite = "scenes/Meadow/Hills"}},
        Object "Right" {LocalPosition = {6.4, 0, 0}, SpriteRenderer {Sprite = "scenes/Meadow/Hills"}},
    },
    -- The name is that of a table in lua/Places/Market.lua, which closes the publisher's pages when this scene is unloaded.
    Object "Stall" {
        LocalPosition = {-1.5, -1.75, 0}, LocalRotation = {0, -8, 0}, LocalScale = 0.93, shown "Stall", VantorFramework.LuaBehaviour,
        Object "Shade" {LocalPosition = {0, 0.01, 0.1}, LocalRotation = {90, 0, 0}, LocalScale = {5, 2, 1}, SpriteRenderer {Sprite = "resources/Shapes/Disc", Color = "#20401c48"}},
        somebody("Pebblet", {0, 0.72, 0.35}, 180, 0.95),
        goods("Berries", -1.5, "#e4566e"), goods("Crystal", -0.9, "#8fd3f2"), goods("Flower", 0.9, "#ffb3cf"), goods("Mushroom", 1.5, "#f08a5d"),
    },
    somebody("Sproutling", {0.75, -2, -0.9}, 215, 0.8),
    Object "Pollen" {LocalPosition = {0, -0.6, 1}, ParticleSystem {
        SharedMaterials = {"effects/Dot"}, Shape = "Box", ShapeSize = {11, 3, 2}, Rate = 8, LifeTime = {5, 8},
        Speed = {-0.1, 0.1}, Gravity = -0.003, Size = {0.05, 0.11}, Colors = {"#fffbe000", "#fffbe0b0", "#fffbe000"},
    }},
}
