-- Where the monsters live. lua/Places/Meadow.lua lets them hatch.
local Nest = require "parts/Nest"

return {
    Object "Hills" {
        LocalPosition = {0, 0, 3}, LocalScale = 2.68, SpriteRenderer {Sprite = "Hills"},
        -- On high screens, the grass goes on below.
        Object "Grass" {LocalPosition = {0, -2.5, 0.1}, LocalScale = {12, 3, 1}, SpriteRenderer {Sprite = "resources/Shapes/Disc", Color = "#86c058"}},
        Object "Left" {LocalPosition = {-6.4, 0, 0}, SpriteRenderer {Sprite = "Hills", FlipX = true}},  -- on very wide screens
        Object "Right" {LocalPosition = {6.4, 0, 0}, SpriteRenderer {Sprite = "Hills", FlipX = true}},
    },
    Object "Pollen" {LocalPosition = {0, -0.6, 1}, ParticleSystem {
        SharedMaterials = {"effects/Dot"}, Shape = "Box", ShapeSize = {11, 3, 2}, Rate = 8, LifeTime = {5, 8},
        Speed = {-0.1, 0.1}, Gravity = -0.003, Size = {0.05, 0.11}, Colors = {"#fffbe000", "#fffbe0b0", "#fffbe000"},
    }},
    Nest("Sproutling", 3, {-2, -1, 0}),
    Nest("Pebblet", 3, {2, -1, 0}),
}
