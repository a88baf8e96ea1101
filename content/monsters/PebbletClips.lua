local Fall = require "parts/Fall"
local Smooth = require "parts/Smooth"

return {
    -- Rocks from foot to foot, and closes its eyes for long. Stands upright again, whatever has happened to it.
    AnimationClip "Ani_Pebblet_Idle_01" {Wrap = "Loop", Nodes = {
        {Node = "Root", RotationZ = {{0, 0}}, PositionX = {{0, 0}}, PositionY = {{0, 0}}},
        {Node = "Trunk", RotationZ = Smooth(3, {0, 5, 0, -5, 0}), ScaleY = Smooth(3, {1, 0.97, 1, 0.97, 1})},
        {Node = "Foot right", RotationX = Smooth(3, {0, 0, 0, -14, 0}), PositionY = Smooth(3, {0.05, 0.05, 0.05, 0.09, 0.05})},
        {Node = "Foot left", RotationX = Smooth(3, {0, -14, 0, 0, 0}), PositionY = Smooth(3, {0.05, 0.09, 0.05, 0.05, 0.05})},
        {Node = "Eyes", ScaleY = {{0, 1}, {1.9, 1}, {2.05, 0.1}, {2.5, 0.1}, {2.6, 1}, {3, 1}}},
    }},
    -- Takes it almost unmoved, and blinks.
    AnimationClip "Ani_Pebblet_Hurt_01" {Nodes = {
        {Node = "Root", PositionX = Smooth(0.6, {0, 0.09, -0.05, 0.02, 0}), PositionY = {{0, 0}}},
        {Node = "Trunk", RotationZ = Smooth(0.6, {0, -9, 6, -3, 0}), ScaleY = Smooth(0.6, {1, 0.86, 1.04, 0.99, 1})},
        {Node = "Eyes", ScaleY = {{0, 1}, {0.08, 0.1}, {0.42, 0.1}, {0.5, 1}}},
    }},
    -- Ends up on its back, with its feet in the air.
    AnimationClip "Ani_Pebblet_Death_01" {Nodes = {
        Fall(0.38, 180),
        {Node = "Trunk", RotationZ = {{0, 0}}, ScaleY = {{0, 1}}},
        {Node = "Foot right", RotationX = Smooth(2, {0, -30, 40, 10, 15})},
        {Node = "Foot left", RotationX = Smooth(2, {0, 40, -30, 25, 15})},
        {Node = "Eyes", ScaleY = {{0, 1}, {0.3, 1}, {0.45, 0.1}, {2, 0.1}}},
    }},
    -- Heavy: up a little, down with a thud.
    AnimationClip "Ani_Pebblet_DrawCard_Jump_01" {Nodes = {
        {Node = "Root", PositionY = {{0, 0}, {0.2, 0, 0, 2.5}, {0.4, 0.28, 0, 0}, {0.6, 0, -3.5, 0}}},
        {Node = "Trunk", ScaleX = Smooth(1, {1, 1.07, 0.96, 1.12, 0.99, 1}), ScaleY = Smooth(1, {1, 0.86, 1.08, 0.78, 1.03, 1})},
        {Node = "Foot right", RotationX = Smooth(1, {0, 0, 35, 0, 0, 0})},
        {Node = "Foot left", RotationX = Smooth(1, {0, 0, 35, 0, 0, 0})},
    }},
}
