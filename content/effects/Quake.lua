-- Something heavy has come down: a wave of light and dust runs over the ground, and stars fly up.
local function burst(name, look)
    return Object(name) {
        Layer = "EffectSkill", LocalPosition = {0, 0.1, 0}, LocalRotation = {-90, 0, 0},
        ParticleSystem {PlaysAutomatically = false, Loop = false, Duration = 0.1, Rate = 0, WorldSpace = true} (look),
    }
end

return Object "Quake" {
    Layer = "EffectSkill", Animation {Clips = {"effects/QuakeClip"}, PlaysAutomatically = true},
    Object "Wave" {
        Layer = "EffectSkill", LocalPosition = {0, 0.06, 0}, LocalRotation = {90, 0, 0}, SpriteRenderer {Sprite = "effects/Ring", Color = "#ffe9a0"},
    },
    burst("Dust", {
        SharedMaterials = {"effects/Dot"}, Bursts = {{Count = 26}}, ShapeSize = {0.8, 0.8, 0}, Angle = 75, Speed = {1, 3}, LifeTime = {0.6, 1.1}, Gravity = -0.03,
        Size = {0.4, 0.9}, SizeOverLife = {{0, 0.4}, {0.4, 1}, {1, 1.2}}, Colors = {"#f6ecd2a0", "#efe2c250", "#efe2c200"},
    }),
    burst("Stars", {
        SharedMaterials = {"effects/Star"}, Bursts = {{Count = 24}}, ShapeSize = {1, 1, 0}, Angle = 55, Speed = {4, 8}, LifeTime = {0.7, 1.2}, Gravity = 0.9,
        Size = {0.2, 0.45}, SizeOverLife = {{0, 0.6}, {0.2, 1}, {0.7, 1}, {1, 0}}, Colors = {"#ffffff", "#ffe27a", "#ff9d45"},
    }),
}
