local Fall = require "parts/Fall"
local Hop = require "parts/Hop"
local Smooth = require "parts/Smooth"

local lunge = Smooth(0.84, {0, -0.1, -0.16, 0.42, 0.3, 0.1, 0.02, 0})

return {
    -- Breathes, sways and blinks. The curves with a single key reset bones that other clips have moved, for instance in a fall.
    AnimationClip "Ani_Sproutling_Idle_01" {Wrap = "Loop", Nodes = {
        {Node = "Root", RotationZ = {{0, 0}}, PositionX = {{0, 0}}, PositionY = {{0, 0}}, PositionZ = {{0, 0}}},
        {Node = "Shadow", PositionZ = {{0, 0}}},
        {Node = "Trunk", RotationX = {{0, 0}}, PositionY = {{0, 0}},
         ScaleX = Smooth(2, {1, 1.03, 1}), ScaleY = Smooth(2, {1, 0.95, 1}), ScaleZ = Smooth(2, {1, 1.03, 1})},
        {Node = "Crown", RotationZ = Smooth(4, {0, 7, 0, -7, 0})},
        {Node = "Leaf right", RotationZ = Smooth(4, {0, 10, -4, 10, 0})},
        {Node = "Leaf left", RotationZ = Smooth(4, {0, -10, 4, -10, 0})},
        {Node = "Eyes", ScaleY = {{0, 1}, {3.1, 1}, {3.18, 0.1}, {3.26, 1}, {4, 1}}},
    }},
    -- Shrinks back with its eyes shut.
    AnimationClip "Ani_Sproutling_Hurt_01" {Nodes = {
        {Node = "Root", RotationZ = Smooth(0.6, {0, -16, 9, -5, 0}), PositionX = Smooth(0.6, {0, 0.14, -0.06, 0.03, 0})},
        {Node = "Trunk", PositionY = {{0, 0}}, ScaleX = Smooth(0.6, {1, 1.16, 0.94, 1.03, 1}), ScaleY = Smooth(0.6, {1, 0.78, 1.08, 0.98, 1})},
        {Node = "Leaf right", RotationZ = Smooth(0.6, {0, 35, -15, 5, 0})},
        {Node = "Leaf left", RotationZ = Smooth(0.6, {0, -35, 15, -5, 0})},
        {Node = "Eyes", ScaleY = {{0, 1}, {0.08, 0.1}, {0.42, 0.1}, {0.5, 1}}},
    }},
    -- Rolls onto its side and lies still.
    AnimationClip "Ani_Sproutling_Death_01" {Nodes = {
        Fall(0.42, 90),
        {Node = "Trunk", PositionY = {{0, 0}}, ScaleX = {{0, 1}}, ScaleY = {{0, 1}}, ScaleZ = {{0, 1}}},
        {Node = "Crown", RotationZ = Smooth(2, {0, -12, 6, 20, 20})},
        {Node = "Leaf right", RotationZ = Smooth(2, {0, 20, -10, -20, -20})},
        {Node = "Leaf left", RotationZ = Smooth(2, {0, -20, 10, 25, 25})},
        {Node = "Eyes", ScaleY = {{0, 1}, {0.3, 1}, {0.45, 0.1}, {2, 0.1}}},
    }},
    -- Crouches, flies, lands softly.
    AnimationClip "Ani_Sproutling_DrawCard_Jump_01" {Nodes = {
        {Node = "Trunk",
         PositionY = {{0, 0}, {0.2, 0, 0, 5}, {0.5, 0.75, 0, 0}, {0.8, 0, -5, 0}, {1.1, 0}},
         ScaleX = Smooth(1.1, {1, 1.15, 0.93, 0.95, 0.93, 1.18, 0.98, 1}),
         ScaleY = Smooth(1.1, {1, 0.75, 1.15, 1.05, 1.12, 0.7, 1.05, 1}),
         ScaleZ = Smooth(1.1, {1, 1.15, 0.93, 0.95, 0.93, 1.18, 0.98, 1})},
        {Node = "Leaf right", RotationZ = Smooth(1.1, {0, -15, 30, 5, -35, 25, -8, 0})},
        {Node = "Leaf left", RotationZ = Smooth(1.1, {0, 15, -30, -5, 35, -25, 8, 0})},
    }},
    -- Hops, with its leaves flapping.
    AnimationClip "Ani_Sproutling_Run_01" {Wrap = "Loop", Nodes = {
        Hop(0.36, 0.34),
        {Node = "Trunk", RotationX = Smooth(0.36, {14, 4, -2, 4, 14}),
         ScaleX = Smooth(0.36, {1.12, 0.96, 0.95, 0.96, 1.12}), ScaleY = Smooth(0.36, {0.8, 1.1, 1.04, 1.1, 0.8}),
         ScaleZ = Smooth(0.36, {1.12, 0.96, 0.95, 0.96, 1.12})},
        {Node = "Leaf right", RotationZ = Smooth(0.36, {-25, 20, 5, -20, -25})},
        {Node = "Leaf left", RotationZ = Smooth(0.36, {25, -20, -5, 20, 25})},
    }},
    -- Gathers itself, and throws itself forward with its leaves in front.
    AnimationClip "Ani_Sproutling_Atk_01" {Nodes = {
        {Node = "Root", PositionX = {{0, 0}}, PositionY = {{0, 0}}, PositionZ = lunge},
        {Node = "Shadow", PositionZ = lunge},
        {Node = "Trunk", RotationX = Smooth(0.84, {0, -12, -18, 30, 14, 0, -3, 0}),
         ScaleX = Smooth(0.84, {1, 1.08, 1.14, 0.9, 1.08, 0.98, 1, 1}), ScaleY = Smooth(0.84, {1, 0.88, 0.8, 1.16, 0.92, 1.04, 0.99, 1}),
         ScaleZ = Smooth(0.84, {1, 1.08, 1.14, 0.9, 1.08, 0.98, 1, 1})},
        {Node = "Crown", RotationX = Smooth(0.84, {0, -8, -14, 18, 14, -6, 2, 0})},
        {Node = "Leaf right", RotationZ = Smooth(0.84, {0, 15, 30, -35, -20, 8, -3, 0})},
        {Node = "Leaf left", RotationZ = Smooth(0.84, {0, -15, -30, 35, 20, -8, 3, 0})},
        {Node = "Eyes", ScaleY = {{0, 1}, {0.12, 0.5}, {0.5, 0.5}, {0.6, 1}}},
    }},
    -- A jump for joy, another one all the way round, and there it stands, pleased.
    AnimationClip "Ani_Sproutling_Won_01" {Nodes = {
        {Node = "Root", RotationY = {{0, 0}, {0.8, 0, 0, 0}, {1.44, 360, 0, 0}},
         PositionY = {{0, 0}, {0.3, 0, 0, 5}, {0.46, 0.4, 0, 0}, {0.62, 0, -5, 0}, {0.8, 0, 0, 4.7}, {1.12, 0.75, 0, 0}, {1.44, 0, -4.7, 0}}, PositionZ = {{0, 0}}},
        {Node = "Trunk",
         ScaleX = Smooth(2.2, {1, 1.15, 0.94, 1.16, 0.94, 0.96, 0.94, 1.18, 0.95, 0.98, 1}),
         ScaleY = Smooth(2.2, {1, 0.76, 1.12, 0.76, 1.12, 1.05, 1.1, 0.7, 1.1, 1.03, 1}),
         ScaleZ = Smooth(2.2, {1, 1.15, 0.94, 1.16, 0.94, 0.96, 0.94, 1.18, 0.95, 0.98, 1})},
        {Node = "Leaf right", RotationZ = Smooth(2.2, {0, -15, 30, -20, 30, 5, -30, 25, -22, -10, 0})},
        {Node = "Leaf left", RotationZ = Smooth(2.2, {0, 15, -30, 20, -30, -5, 30, -25, 22, 10, 0})},
        {Node = "Eyes", ScaleY = {{0, 1}, {0.15, 0.12}, {0.75, 0.12}, {0.85, 1}, {1.6, 1}, {1.7, 0.12}, {2.1, 0.12}, {2.2, 1}}},
    }},
}
