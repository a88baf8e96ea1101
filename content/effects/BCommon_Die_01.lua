-- The fallen vanish in a puff, and some stars are left of them. The client sets the rotation of an effect's outer
-- object, so the particles have objects of their own.
local function Burst(name, look)
    return Object(name) {
        LocalRotation = {-90, 0, 0},
        ParticleSystem {PlaysAutomatically = false, Loop = false, Duration = 1, Rate = 0, WorldSpace = true} (look),
    }
end

return Object "BCommon_Die_01" {
    Burst("Puff", {
        SharedMaterials = {"effects/Dot"}, Bursts = {{Time = 0.85, Count = 22}}, Shape = "Sphere", ShapeSize = {0.45, 0.45, 0.45},
        Speed = {0.5, 1.3}, LifeTime = {0.35, 0.9}, Size = {0.3, 0.7},
        SizeOverLife = {{0, 0.5}, {0.3, 1}, {1, 0.5}}, Colors = {"#ffffffe0", "#fbf7eec0", "#f3ecdc00"},
    }),
    Burst("Stars", {
        SharedMaterials = {"effects/Star"}, Bursts = {{Time = 0.9, Count = 6}}, ShapeSize = {0.5, 0.1, 0}, Angle = 40,
        Speed = {1.4, 2.4}, Gravity = 0.2, LifeTime = {0.7, 1.1}, Size = {0.14, 0.24}, SizeOverLife = {{0, 0.3}, {0.2, 1}, {0.6, 1}, {1, 0}},
        Colors = {"#fff6c9", "#ffd23f", "#ffbe33"},
    }),
}
