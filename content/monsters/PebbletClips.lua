local Fall = require "parts/Fall"
local Hop = require "parts/Hop"
local Smooth = require "parts/Smooth"

local lunge = Smooth(0.84, {0, -0.06, -0.04, 0.38, 0.32, 0.14, 0.03, 0})

return {
    -- Rocks from foot to foot, and blinks slowly. The curves with a single key reset bones that other clips have
    -- moved, for instance in a fall.
    AnimationClip "Ani_Pebblet_Idle_01" {Wrap = "Loop", Nodes = {
        {Node = "Root", RotationZ = {{0, 0}}, PositionX = {{0, 0}}, PositionY = {{0, 0}}, PositionZ = {{0, 0}}},
        {Node = "Shadow", PositionZ = {{0, 0}}},
        {Node = "Trunk", RotationZ = Smooth(3, {0, 5, 0, -5, 0}), ScaleX = {{0, 1}}, ScaleY = Smooth(3, {1, 0.97, 1, 0.97, 1})},
        {Node = "Foot right", RotationX = Smooth(3, {0, 0, 0, -14, 0}), PositionY = Smooth(3, {0.05, 0.05, 0.05, 0.09, 0.05})},
        {Node = "Foot left", RotationX = Smooth(3, {0, -14, 0, 0, 0}), PositionY = Smooth(3, {0.05, 0.09, 0.05, 0.05, 0.05})},
        {Node = "Eyes", ScaleY = {{0, 1}, {1.9, 1}, {2.05, 0.1}, {2.5, 0.1}, {2.6, 1}, {3, 1}}},
    }},
    -- Takes a hit almost unmoved, and blinks.
    AnimationClip "Ani_Pebblet_Hurt_01" {Nodes = {
        {Node = "Root", PositionX = Smooth(0.6, {0, 0.09, -0.05, 0.02, 0}), PositionY = {{0, 0}}},
        {Node = "Trunk", RotationZ = Smooth(0.6, {0, -9, 6, -3, 0}), ScaleY = Smooth(0.6, {1, 0.86, 1.04, 0.99, 1})},
        {Node = "Eyes", ScaleY = {{0, 1}, {0.08, 0.1}, {0.42, 0.1}, {0.5, 1}}},
    }},
    -- Ends up upside down, with its feet in the air.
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
    -- Gallops, as far as a stone can.
    AnimationClip "Ani_Pebblet_Run_01" {Wrap = "Loop", Nodes = {
        Hop(0.4, 0.22),
        {Node = "Trunk", RotationX = Smooth(0.4, {12, -6, -10, 2, 12}), ScaleY = Smooth(0.4, {0.86, 1.06, 1, 1.05, 0.86})},
        {Node = "Foot right", RotationX = Smooth(0.4, {0, 45, 20, -35, 0})},
        {Node = "Foot left", RotationX = Smooth(0.4, {0, 30, 35, -25, 0})},
    }},
    -- Rears up, and comes down on whoever is there.
    AnimationClip "Ani_Pebblet_Atk_01" {Nodes = {
        {Node = "Root", PositionX = {{0, 0}}, PositionY = Smooth(0.84, {0, 0.08, 0.24, 0, 0, 0.03, 0, 0}), PositionZ = lunge},
        {Node = "Shadow", PositionZ = lunge},
        {Node = "Trunk", RotationX = Smooth(0.84, {0, -14, -26, 26, 18, 3, -2, 0}), ScaleX = Smooth(0.84, {1, 0.98, 0.95, 1.1, 1.03, 1, 1, 1}),
         ScaleY = Smooth(0.84, {1, 0.96, 1.06, 0.8, 1.02, 0.98, 1, 1})},
        {Node = "Foot right", RotationX = Smooth(0.84, {0, -10, -35, 5, 0, 0, 0, 0})},
        {Node = "Foot left", RotationX = Smooth(0.84, {0, -10, -35, 5, 0, 0, 0, 0})},
        {Node = "Eyes", ScaleY = {{0, 1}, {0.12, 0.5}, {0.5, 0.5}, {0.6, 1}}},
    }},
    -- Stamps from foot to foot, jumps for once, and looks pleased.
    AnimationClip "Ani_Pebblet_Won_01" {Nodes = {
        {Node = "Root", PositionY = {{0, 0}, {1.2, 0, 0, 4.4}, {1.45, 0.5, 0, 0}, {1.7, 0, -4.4, 0}}, PositionZ = {{0, 0}}},
        {Node = "Trunk", RotationZ = Smooth(2.2, {0, 14, -14, 14, -14, 10, 0, 0, 0, 0, 0, 0}),
         ScaleX = Smooth(2.2, {1, 1, 1, 1, 1, 1, 1.1, 0.95, 0.96, 1.14, 0.98, 1}), ScaleY = Smooth(2.2, {1, 0.95, 1, 0.95, 1, 0.95, 0.82, 1.1, 1.06, 0.74, 1.06, 1})},
        {Node = "Foot right", RotationX = Smooth(2.2, {0, 0, -30, 0, -30, 0, 0, 30, 30, 0, 0, 0}),
         PositionY = Smooth(2.2, {0.05, 0.05, 0.14, 0.05, 0.14, 0.05, 0.05, 0.05, 0.05, 0.05, 0.05, 0.05})},
        {Node = "Foot left", RotationX = Smooth(2.2, {0, -30, 0, -30, 0, -20, 0, 30, 30, 0, 0, 0}),
         PositionY = Smooth(2.2, {0.05, 0.14, 0.05, 0.14, 0.05, 0.1, 0.05, 0.05, 0.05, 0.05, 0.05, 0.05})},
        {Node = "Eyes", ScaleY = {{0, 1}, {0.15, 0.12}, {1, 0.12}, {1.1, 1}, {1.75, 1}, {1.85, 0.12}, {2.1, 0.12}, {2.2, 1}}},
    }},
}
