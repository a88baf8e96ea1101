-- A puff of dust where somebody sets off in a hurry.
return Object "Dust" {
    Layer = "EffectSkill",
    Object "Puff" {Layer = "EffectSkill", LocalPosition = {0, 0.12, -0.2}, LocalRotation = {-25, 180, 0}, ParticleSystem {
        SharedMaterials = {"effects/Dot"}, PlaysAutomatically = false, Loop = false, Duration = 0.1, Rate = 0, Bursts = {{Count = 9}},
        WorldSpace = true, ShapeSize = {0.5, 0.2, 0}, Angle = 40, Speed = {0.5, 1.8}, Gravity = -0.03, LifeTime = {0.35, 0.7},
        Size = {0.2, 0.5}, SizeOverLife = {{0, 0.4}, {0.4, 1}, {1, 1.1}}, Colors = {"#f6ecd2b0", "#efe2c260", "#efe2c200"},
    }},
}
