-- Stars before the eyes of somebody who was hit on the head. The client sets the rotation of the outer object, so the
-- particles have an object of their own.
return Object "Dizzy" {Object "Stars" {
    LocalRotation = {-90, 0, 0},
    ParticleSystem {
        SharedMaterials = {"effects/Star"}, PlaysAutomatically = false, Loop = false, Duration = 0.3, Rate = 0, Bursts = {{Count = 7}},
        ShapeSize = {0.3, 0.1, 0}, Angle = 70, Speed = {0.7, 1.1}, LifeTime = {0.6, 0.9}, Size = {0.12, 0.2},
        SizeOverLife = {{0, 0.3}, {0.2, 1}, {0.7, 1}, {1, 0}}, Colors = {"#fff6c9", "#ffd23f", "#ffffff"},
    },
}}
