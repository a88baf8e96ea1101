local Smooth = require "parts/Smooth"
return AnimationClip {Wrap = "Loop", Nodes = {{PositionX = Smooth(50, {0, 5, 0, -5, 0}), PositionY = Smooth(50, {0, 0.4, 0})}}}
