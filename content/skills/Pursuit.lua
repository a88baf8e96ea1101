-- The camera's way during a shot: it looks at the shooter, goes round to the back, and follows the shot. x points ahead of the
-- shooter, z to the left. When an enemy shoots, the client mirrors the clip.
return AnimationClip "Pursuit" {Wrap = "ClampForever", Nodes = {{
    PositionX = {{0, 3.3}, {0.55, 2.9}, {0.75, 1.6}, {0.9, -0.8}, {1.1, -2.8}, {2, -3}},
    PositionY = {{0, 0.9}, {0.55, 0.9}, {1.1, 1.6}, {2, 1.7}},
    PositionZ = {{0, -2.4}, {0.55, -2.3}, {0.75, -3.2}, {0.9, -3}, {1.1, -1.3}, {2, -1.5}},
    RotationX = {{0, 3.5}, {0.55, 5}, {1.1, 10}, {2, 8}},
    RotationY = {{0, -52}, {0.55, -51}, {0.75, -26}, {0.9, 15}, {1.1, 72}, {2, 70}},
}}}
