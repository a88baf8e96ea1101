-- Somebody is hit: a flash, and stars that fly off to all sides.
return Object "Hit" {
    Layer = "EffectSkill",
    Object "Flash" {Layer = "EffectSkill", LocalPosition = {0, 0, 0.45}, ParticleSystem {
        SharedMaterials = {"effects/Dot"}, PlaysAutomatically = false, Loop = false, Duration = 0.1, Rate = 0, Bursts = {{Count = 1}},
        Speed = {0, 0}, LifeTime = {0.16, 0.16}, Size = {1.5, 1.5}, SizeOverLife = {{0, 0.4}, {0.35, 1}, {1, 0.6}}, Colors = {"#fffdf0f0", "#ffe9a000"},
    }},
    Object "Stars" {Layer = "EffectSkill", LocalPosition = {0, 0, 0.45}, ParticleSystem {
        SharedMaterials = {"effects/Star"}, PlaysAutomatically = false, Loop = false, Duration = 0.1, Rate = 0, Bursts = {{Count = 11}},
        WorldSpace = true, Shape = "Sphere", ShapeSize = {0.3, 0.3, 0.3}, Speed = {2.2, 4.6}, Gravity = 0.35, LifeTime = {0.3, 0.6},
        Size = {0.14, 0.34}, SizeOverLife = {{0, 0.6}, {0.2, 1}, {1, 0}}, Colors = {"#ffffff", "#ffe27a", "#ff9d45"},
    }},
}
