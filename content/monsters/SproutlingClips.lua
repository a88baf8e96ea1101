local Smooth = require "parts/Smooth"

return {
    -- Breathes, sways and blinks.
    AnimationClip "Ani_Sproutling_Idle_01" {Wrap = "Loop", Nodes = {
        {Node = "Body", ScaleX = Smooth(2, {1, 1.03, 1}), ScaleY = Smooth(2, {1, 0.95, 1}), ScaleZ = Smooth(2, {1, 1.03, 1})},
        {Node = "Crown", RotationZ = Smooth(4, {0, 7, 0, -7, 0})},
        {Node = "Leaf right", RotationZ = Smooth(4, {0, 10, -4, 10, 0})},
        {Node = "Leaf left", RotationZ = Smooth(4, {0, -10, 4, -10, 0})},
        {Node = "Eyes", ScaleY = {{0, 1}, {3.1, 1}, {3.18, 0.1}, {3.26, 1}, {4, 1}}},
    }},
    -- Crouches, flies, lands softly.
    AnimationClip "Ani_Sproutling_DrawCard_Jump_01" {Nodes = {
        {Node = "Body",
         PositionY = {{0, 0}, {0.2, 0, 0, 5}, {0.5, 0.75, 0, 0}, {0.8, 0, -5, 0}, {1.1, 0}},
         ScaleX = Smooth(1.1, {1, 1.15, 0.93, 0.95, 0.93, 1.18, 0.98, 1}),
         ScaleY = Smooth(1.1, {1, 0.75, 1.15, 1.05, 1.12, 0.7, 1.05, 1}),
         ScaleZ = Smooth(1.1, {1, 1.15, 0.93, 0.95, 0.93, 1.18, 0.98, 1})},
        {Node = "Leaf right", RotationZ = Smooth(1.1, {0, -15, 30, 5, -35, 25, -8, 0})},
        {Node = "Leaf left", RotationZ = Smooth(1.1, {0, 15, -30, -5, 35, -25, 8, 0})},
    }},
}
