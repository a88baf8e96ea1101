local Smooth = require "parts/Smooth"
return AnimationClip {Wrap = "Loop", Nodes = {{PositionY = Smooth(4, {0, 0.06, 0}), RotationX = Smooth(4, {0, 2, 0, -2, 0}), RotationZ = Smooth(4, {-3, 3, -3})}}}
