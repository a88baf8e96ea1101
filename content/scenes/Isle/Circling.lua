return AnimationClip {Wrap = "Loop", Nodes = {{RotationY = {{0, 0, 15, 15}, {24, 360, 15, 15}}}}}
