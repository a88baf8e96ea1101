-- The camera's way while an attacker gathers strength: it rises from the ground and looks into the attacker's face. x points ahead
-- of the attacker, z to the left. When an enemy attacks, the client mirrors the clip.
return AnimationClip "Rising" {Wrap = "ClampForever", Nodes = {{
    PositionX = {{0, 3.7}, {0.75, 3.1}}, PositionY = {{0, 0.3}, {0.75, 0.7}}, PositionZ = {{0, -1.7}, {0.75, -1.4}},
    RotationX = {{0, -2}, {0.45, 3}, {0.75, 3}}, RotationY = {{0, -65}, {0.75, -65}}, RotationZ = {{0, 8}, {0.75, -3}},
}}}
