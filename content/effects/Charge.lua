-- Light from all around goes into somebody who is about to do something great.
local function flow(name, look)
    return Object(name) {Layer = "EffectSkill", ParticleSystem {PlaysAutomatically = false, Shape = "Sphere"} (look)}
end

return Object "Charge" {
    Layer = "EffectSkill",
    flow("Stars", {
        SharedMaterials = {"effects/Star"}, Rate = 75, ShapeSize = {1.9, 1.9, 1.9}, Speed = {-3.4, -2.2}, LifeTime = {0.35, 0.6}, Size = {0.1, 0.3},
        SizeOverLife = {{0, 0}, {0.4, 1}, {1, 0.2}}, Colors = {"#ffffff00", "#ffe27a", "#ff9d45"},
    }),
    flow("Shine", {
        SharedMaterials = {"effects/Dot"}, Rate = 16, ShapeSize = {0, 0, 0}, Speed = {0, 0}, LifeTime = {0.25, 0.4}, Size = {2, 3.2},
        SizeOverLife = {{0, 1}, {1, 0.2}}, Colors = {"#ffd87a00", "#ffe9a048"},
    }),
}
