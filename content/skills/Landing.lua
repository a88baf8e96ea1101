-- The camera's way while an attacker lands: it sees all opponents, with room before them, where the attacker comes down. x points
-- towards them.
return AnimationClip "Landing" {Wrap = "ClampForever", Nodes = {{
    PositionX = {{0, -1.9}, {0.6, -1.5}, {1.5, -1.1}}, PositionY = {{0, 3}, {0.6, 2.5}, {1.5, 2.7}}, PositionZ = {{0, -7.8}, {0.6, -6.9}, {1.5, -7.3}},
    RotationX = {{0, 20}, {0.6, 18}, {1.5, 18}}, RotationY = {{0, 10}, {0.6, 8}, {1.5, 5}},
}}}
