-- Stars that rise for as long as somebody sings. The client sets the rotation of the outer object, so the particles
-- have an object of their own.
return Object "Singing" {Object "Stars" {
    LocalRotation = {-90, 0, 0},
    ParticleSystem {
        SharedMaterials = {"effects/Star"}, PlaysAutomatically = false, WorldSpace = true, Rate = 9, ShapeSize = {0.9, 0.1, 0}, Angle = 20,
        Speed = {0.7, 1.2}, LifeTime = {1.2, 1.8}, Size = {0.16, 0.3}, SizeOverLife = {{0, 0}, {0.15, 1}, {0.7, 1}, {1, 0}},
        Colors = {"#fff6c9", "#ffd23f", "#ff9ec7"},
    },
}}
