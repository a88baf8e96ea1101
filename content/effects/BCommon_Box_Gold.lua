-- What a treasure holds: gold that jumps out and falls down again.
return Object "BCommon_Box_Gold" {Object "Gold" {
    LocalPosition = {0, 0.4, 0}, LocalRotation = {-90, 0, 0},
    ParticleSystem {
        SharedMaterials = {"effects/Star"}, PlaysAutomatically = false, Loop = false, Duration = 0.4, Rate = 30, Bursts = {{Count = 18}},
        WorldSpace = true, ShapeSize = {0.5, 0.1, 0}, Angle = 30, Speed = {3, 4.6}, Gravity = 0.9, LifeTime = {0.9, 1.3}, Size = {0.16, 0.3},
        SizeOverLife = {{0, 0.3}, {0.15, 1}, {0.8, 1}, {1, 0}}, Colors = {"#fff6c9", "#ffd23f", "#e89b1c"},
    },
}}
