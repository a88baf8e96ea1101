local Smooth = require "parts/Smooth"
return AnimationClip {Wrap = "Loop", Nodes = {{PositionY = Smooth(6, {0.2, 0.7, 0.2}), RotationZ = Smooth(6, {0, 2.5, 0, -2.5, 0})}}}
