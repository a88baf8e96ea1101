local Smooth = require "parts/Smooth"

return {
    AnimationClip "Closed" {Nodes = {{Node = "Left wing", RotationY = {{0, 0}}}, {Node = "Right wing", RotationY = {{0, 180}}}}},
    AnimationClip "Open" {Nodes = {
        {Node = "Left wing", RotationY = Smooth(0.8, {0, -30, -82, -90, -86})}, {Node = "Right wing", RotationY = Smooth(0.8, {180, 210, 262, 270, 266})},
    }},
    AnimationClip "Shut" {Nodes = {
        {Node = "Left wing", RotationY = Smooth(0.6, {-86, -50, -6, 0})}, {Node = "Right wing", RotationY = Smooth(0.6, {266, 230, 186, 180})},
    }},
}
