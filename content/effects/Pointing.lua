local Smooth = require "parts/Smooth"

local closing = {{0, 1.4}, {0.7, 0.7}, {0.9, 0.7}}
return {
    AnimationClip "Rings" {Wrap = "Loop", Nodes = {{Node = "Ring", ScaleX = closing, ScaleY = closing}}},
    AnimationClip "Arrow" {Wrap = "Loop", Nodes = {{PositionY = Smooth(0.9, {0.5, 0.85, 0.5}), RotationY = {{0, 0}, {0.9, 90}}}}},
}
