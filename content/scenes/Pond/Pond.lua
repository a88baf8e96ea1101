-- Beside the meadow, where the evening comes first. Nobody hatches here: two have come to look at the water.
local function guest(name, position, yaw, scale)
    return Copy("monsters/" .. name) {LocalPosition = position, LocalRotation = {0, yaw, 0}, LocalScale = scale}
end

return {
    Object "Sun" {LocalPosition = {3.3, 2.35, 4}, LocalScale = 1.7, SpriteRenderer {Sprite = "resources/Shapes/Disc", Color = "#fff1c9"}},
    Object "Water" {
        LocalPosition = {0, 0, 3}, LocalScale = 2.68, SpriteRenderer {Sprite = "Water"},
        -- On high screens, the water goes on below.
        Object "Deep" {LocalPosition = {0, -2.5, 0.1}, LocalScale = {12, 3, 1}, SpriteRenderer {Sprite = "resources/Shapes/Disc", Color = "#3f7f96"}},
        Object "Left" {LocalPosition = {-6.4, 0, 0}, SpriteRenderer {Sprite = "Water", FlipX = true}},  -- on very wide screens
        Object "Right" {LocalPosition = {6.4, 0, 0}, SpriteRenderer {Sprite = "Water", FlipX = true}},
    },
    guest("Sproutling", {-0.25, -2.45, 0}, 160, 0.8), guest("Pebblet", {2.25, -1.42, 0}, 205, 0.6),
    Object "Fireflies" {LocalPosition = {0, -0.4, 1}, ParticleSystem {
        SharedMaterials = {"effects/Dot"}, Shape = "Box", ShapeSize = {11, 3, 2}, Rate = 7, LifeTime = {3, 6},
        Speed = {-0.25, 0.25}, Gravity = -0.002, Size = {0.06, 0.13}, Colors = {"#fff3a000", "#fff3a0ff", "#ffe07060", "#fff3a0ff", "#fff3a000"},
    }},
}
