-- A shot: a glowing ball with a tail and sparks, which stay behind for a moment.
local Model = require "parts/Model"

return Object "Comet" {
    Layer = "EffectSkill",
    Object "Ball" {Layer = "EffectSkill", LocalScale = 0.34, Model.Still "effects/CometBall"},
    Object "Shine" {Layer = "EffectSkill", ParticleSystem {
        SharedMaterials = {"effects/Dot"}, PlaysAutomatically = false, Rate = 40, Shape = "Sphere", ShapeSize = {0, 0, 0},
        Speed = {0, 0}, LifeTime = {0.08, 0.08}, Size = {0.8, 1}, Colors = {"#ffdf8a60"},
    }},
    Object "Tail" {Layer = "EffectSkill", TrailRenderer {
        SharedMaterials = {"effects/Glow"}, Time = 0.22, Width = {0.3, 0}, Colors = {"#fff3b0e0", "#ffb84d00"},
    }},
    Object "Sparks" {Layer = "EffectSkill", ParticleSystem {
        SharedMaterials = {"effects/Star"}, PlaysAutomatically = false, WorldSpace = true, Rate = 60, Shape = "Sphere", ShapeSize = {0.2, 0.2, 0.2},
        Speed = {0.2, 0.8}, LifeTime = {0.25, 0.5}, Size = {0.08, 0.2}, SizeOverLife = {{0, 1}, {1, 0}}, Colors = {"#fff6c9", "#ffd23f", "#ffbe33"},
    }},
}
