-- A ball on a path that never ends. Its trail shows where it has come from, and the dots how deep the space is.
local Demo = require "parts/Demo"

return {
    Object "Eye" {
        LocalPosition = {38, 30, -112}, LocalRotation = {15, -19, 0}, Demo.Eye {FieldOfView = 52, Background = "#171f38"},
    },
    Demo.Sun(40, -30),
    Object "Ball" {
        LocalScale = 5, Demo.Shown "demos/Sun", SphereBehaviour,
        TrailRenderer {
            SharedMaterials = {"demos/Trail"}, Time = 14, MinDistance = 0.5, Width = {0.5, 0.06}, Colors = {"#ffd873", "#f08a5dc0", "#8d5a9e00"},
        },
    },
    Repeat(7, function(x) return Repeat(7, function(y) return Repeat(7, function(z)
        return Object "Dot" {
            LocalPosition = {(x - 4) * 16, (y - 4) * 16, (z - 4) * 16}, LocalScale = 0.5,
            SpriteRenderer {Sprite = "resources/Shapes/Disc", Color = "#7f93c890"},
        }
    end) end) end),
}
