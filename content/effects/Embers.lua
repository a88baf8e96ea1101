-- The ground bursts below all fighters of one side: embers and dust fly up everywhere among them.
local function burst(name, look)
    return Object(name) {
        Layer = "EffectSkill", LocalPosition = {0, 0.1, 0}, LocalRotation = {-90, 0, 0},
        ParticleSystem {PlaysAutomatically = false, Loop = false, Duration = 0.3, Rate = 0, WorldSpace = true, Shape = "Box", ShapeSize = {4.6, 5.6, 0}} (look),
    }
end

return Object "Embers" {
    Layer = "EffectSkill",
    burst("Glow", {
        SharedMaterials = {"effects/Dot"}, Bursts = {{Count = 14}, {Time = 0.1, Count = 14}, {Time = 0.2, Count = 14}}, Speed = {2.5, 5.5}, Gravity = 0.7,
        LifeTime = {0.6, 1.1}, Size = {0.12, 0.34}, SizeOverLife = {{0, 1}, {0.6, 0.8}, {1, 0}}, Colors = {"#fff0b0", "#ff9d45", "#e0452a00"},
    }),
    burst("Dust", {
        SharedMaterials = {"effects/Dot"}, Bursts = {{Count = 18}}, Speed = {0.4, 1.2}, LifeTime = {0.7, 1.3}, Gravity = -0.02,
        Size = {0.6, 1.1}, SizeOverLife = {{0, 0.3}, {0.4, 1}, {1, 1.2}}, Colors = {"#f6ecd270", "#efe2c238", "#efe2c200"},
    }),
}
