-- Sparks that rise round somebody who gathers strength.
return Object "Gather" {
    Layer = "EffectSkill",
    Object "Sparks" {Layer = "EffectSkill", LocalRotation = {-90, 0, 0}, ParticleSystem {
        SharedMaterials = {"effects/Star"}, PlaysAutomatically = false, WorldSpace = true, Rate = 60, ShapeSize = {1.2, 0.1, 0}, Angle = 0,
        Speed = {1.2, 2.6}, LifeTime = {0.3, 0.55}, Size = {0.12, 0.28}, SizeOverLife = {{0, 0.3}, {0.3, 1}, {1, 0}}, Colors = {"#ffffff", "#ff9a3c", "#ff6a2a00"},
    }},
}
