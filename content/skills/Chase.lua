-- The camera's way during an attack: it runs beside the attacker, and comes closer for the hit. x points ahead of the attacker, z to
-- the left. When an enemy attacks, the client mirrors the clip.
return AnimationClip "Chase" {Wrap = "ClampForever", Nodes = {{
    PositionX = {{0, 0.8}, {0.6, 1.1}, {0.85, 1.4}}, PositionY = {{0, 1.9}, {0.85, 1.6}}, PositionZ = {{0, -5.4}, {0.85, -4.6}, {1.25, -4.8}},
    RotationX = {{0, 10}, {0.85, 7.5}}, RotationY = {{0, 6}, {0.85, -4}},
}}}
