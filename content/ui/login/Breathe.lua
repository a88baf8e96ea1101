local Smooth = require "parts/Smooth"

-- Both monsters on the login screen breathe, by turns.
return AnimationClip {Wrap = "Loop", Nodes = {
    {Node = "Sproutling", ScaleX = Smooth(4, {1, 1.025, 1, 1.025, 1}), ScaleY = Smooth(4, {1, 0.965, 1, 0.965, 1})},
    {Node = "Pebblet", ScaleX = Smooth(4, {1.012, 1, 1.03, 1, 1.012}), ScaleY = Smooth(4, {0.985, 1, 0.96, 1, 0.985})},
}}
