local Smooth = require "parts/Smooth"

-- The egg rocks now and then, as if somebody in it wanted to get out.
return AnimationClip {Wrap = "Loop", Nodes = {
    {Node = "Egg", RotationZ = Smooth(2.4, {0, 0, 7, -7, 5, -3, 0, 0, 0, 0, 0, 0, 0})},
}}
