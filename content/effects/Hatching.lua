-- What flies about when an egg opens: pieces of its shell, and stars. Scripts start it.
local function Burst(name, look)
    return Object(name) {
        LocalRotation = {-90, 0, 0},
        ParticleSystem {
            SharedMaterials = {"effects/" .. name}, PlaysAutomatically = false, Loop = false, Duration = 0.1, Rate = 0, WorldSpace = true,
        } (look),
    }
end

return Object "Hatching" {
    Burst("Shell", {
        Bursts = {{Count = 12}}, ShapeSize = {0.4, 0.1, 0}, Angle = 60, Speed = {2, 3.6}, Gravity = 0.8,
        LifeTime = {0.5, 0.8}, Size = {0.08, 0.16}, Colors = {"#f8f1de", "#f8f1de", "#f8f1de00"},
    }),
    Burst("Star", {
        Bursts = {{Count = 9}}, ShapeSize = {0.7, 0.1, 0}, Angle = 65, Speed = {1.6, 3.2}, Gravity = 0.25,
        LifeTime = {0.6, 1.1}, Size = {0.2, 0.36}, SizeOverLife = {{0, 0.3}, {0.2, 1}, {0.6, 1}, {1, 0}},
        Colors = {"#fff6c9", "#ffd23f", "#ffbe33"},
    }),
}
