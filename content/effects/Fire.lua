-- A fire that burns for ever.
return Object "Fire" {LocalRotation = {-90, 0, 0}, ParticleSystem {
    SharedMaterials = {"effects/Dot"}, ShapeSize = {0.5, 0.2, 0}, Rate = 24, LifeTime = {0.4, 0.8}, Angle = 6, Speed = {0.7, 1.2}, Size = {0.25, 0.45},
    SizeOverLife = {{0, 0.6}, {0.3, 1}, {1, 0.1}}, Colors = {"#ffe98ac0", "#ffa53ec0", "#e8543b00"},
}}
