-- One burst of stars that fly up and turn pink on their way.
return Object "Delight" {Object "Stars" {
    Layer = "EffectSkill", LocalRotation = {-90, 0, 0},
    ParticleSystem {
        SharedMaterials = {"effects/Star"}, PlaysAutomatically = false, Loop = false, Duration = 0.1, Rate = 0, Bursts = {{Count = 14}},
        WorldSpace = true, ShapeSize = {0.8, 0.1, 0}, Angle = 35, Speed = {2.4, 4}, Gravity = 0.3, LifeTime = {0.8, 1.3}, Size = {0.16, 0.32},
        SizeOverLife = {{0, 0.3}, {0.2, 1}, {0.6, 1}, {1, 0}}, Colors = {"#fff6c9", "#ff9ec7", "#ffd23f"},
    },
}}
