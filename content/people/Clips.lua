local Smooth = require "parts/Smooth"

return {
    -- Breathes, looks about a little and blinks.
    AnimationClip "Ani_Person_Idle_01" {Wrap = "Loop", Nodes = {
        {Node = "Root", PositionY = {{0, 0}}},
        {Node = "Trunk", RotationX = {{0, 0}}, RotationZ = {{0, 0}}, ScaleY = Smooth(2, {1, 0.975, 1})},
        {Node = "Head", RotationX = {{0, 0}}, RotationY = Smooth(4, {0, 9, 4, -9, 0})},
        {Node = "Arm right", RotationX = {{0, 0}}, RotationZ = Smooth(2, {0, -5, 0})},
        {Node = "Arm left", RotationX = {{0, 0}}, RotationZ = Smooth(2, {0, 5, 0})},
        {Node = "Leg right", RotationX = {{0, 0}}},
        {Node = "Leg left", RotationX = {{0, 0}}},
        {Node = "Eyes", ScaleY = {{0, 1}, {2.7, 1}, {2.78, 0.1}, {2.86, 1}, {4, 1}}},
    }},
    -- Two quick steps, leaning forward.
    AnimationClip "Ani_Person_Run_01" {Wrap = "Loop", Nodes = {
        {Node = "Root", PositionY = Smooth(0.5, {0, 0.1, 0, 0.1, 0})},
        {Node = "Trunk", RotationX = {{0, 10}}, RotationZ = Smooth(0.5, {0, 4, 0, -4, 0}), ScaleY = Smooth(0.5, {0.96, 1.03, 0.96, 1.03, 0.96})},
        {Node = "Head", RotationX = {{0, -8}}, RotationY = {{0, 0}}},
        {Node = "Arm right", RotationX = Smooth(0.5, {0, 55, 0, -55, 0}), RotationZ = {{0, -8}}},
        {Node = "Arm left", RotationX = Smooth(0.5, {0, -55, 0, 55, 0}), RotationZ = {{0, 8}}},
        {Node = "Leg right", RotationX = Smooth(0.5, {0, -50, 0, 50, 0})},
        {Node = "Leg left", RotationX = Smooth(0.5, {0, 50, 0, -50, 0})},
    }},
    -- Waves with one arm, beside the head.
    AnimationClip "Ani_Person_Wave_01" {Wrap = "Loop", Nodes = {
        {Node = "Root", PositionY = Smooth(0.8, {0, 0.04, 0})},
        {Node = "Trunk", RotationX = {{0, -4}}, RotationZ = Smooth(0.8, {3, 6, 3}), ScaleY = {{0, 1}}},
        {Node = "Head", RotationX = {{0, -10}}, RotationY = {{0, 0}}},
        {Node = "Arm right", RotationX = {{0, 0}}, RotationZ = Smooth(0.8, {-70, -115, -70})},
        {Node = "Arm left", RotationX = {{0, 0}}, RotationZ = {{0, 0}}},
        {Node = "Leg right", RotationX = {{0, 0}}},
        {Node = "Leg left", RotationX = {{0, 0}}},
    }},
}
