-- Looks at the shooter, goes round behind him, and follows his shot. Before him is x, z to his left.
return AnimationClip "Pursuit" {Wrap = "ClampForever", Nodes = {{
    PositionX = {{0, 2.7}, {0.55, 2.3}, {0.75, 1.3}, {0.9, -0.7}, {1.1, -2.6}, {2, -2.8}},
    PositionY = {{0, 0.9}, {0.55, 0.8}, {1.1, 1.5}, {2, 1.6}},
    PositionZ = {{0, -2}, {0.55, -1.8}, {0.75, -2.7}, {0.9, -2.7}, {1.1, -1.2}, {2, -1.4}},
    RotationX = {{0, 5}, {0.55, 5}, {1.1, 10}, {2, 10}},
    RotationY = {{0, -50}, {0.55, -50}, {0.75, -25}, {0.9, 15}, {1.1, 72}, {2, 70}},
}}}
