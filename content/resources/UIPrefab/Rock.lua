local Smooth = require "parts/Smooth"

-- Whoever is in the egg wants to get out.
return AnimationClip {Wrap = "Loop", Nodes = {
    {Node = "Egg", RotationZ = Smooth(2.4, {0, 0, 7, -7, 5, -3, 0, 0, 0, 0, 0, 0, 0})},
}}
