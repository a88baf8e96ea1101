-- Two suns circle each other, and two worlds circle both. A slider makes time slower.
local Controls = require "parts/Controls"
local Demo = require "parts/Demo"

-- speed: with which the body sets out, at a right angle to the pull of the others. Without it, the body would fall into them.
local function body(name, mesh, size, mass, at, speed, more)
    return Object(name) {
        LocalPosition = {at, 0, 0}, LocalScale = size,
        Rigidbody {Mass = mass}, Body, StartForce {force = {0, 0, mass * speed}},
        TrailRenderer {SharedMaterials = {"demos/Trail"}, Time = 2.4, Width = {0.5, 0}, Colors = {"#ffffff70", "#ffffff00"}},
        Object "Shape" {Demo.Shown(mesh), more or {}},
    }
end

return {
    Object "Eye" {LocalPosition = {0, 26, -36}, LocalRotation = {41, 0, 0}, Demo.Eye {FieldOfView = 46, Background = "#171f38"}},
    Demo.Sun(40, -30),
    -- The four don't drift away together: their masses times their speeds add up to 0.
    body("Sun", "demos/Sun", 2.6, 10, -2, 3.87), body("Ember", "demos/Ember", 2.6, 10, 2, -3.879),
    body("Sea", "demos/Sea", 1.5, 0.1, 11, 4.7, Rotate), body("Moor", "demos/Moor", 1.9, 0.1, -17, -3.8, Rotate),
    Object "Stars" {LocalPosition = {0, -14, 0}, ParticleSystem {
        SharedMaterials = {"effects/Dot"}, Shape = "Box", ShapeSize = {90, 1, 60}, Rate = 12, LifeTime = {6, 12},
        Speed = {-0.1, 0.1}, Size = {0.1, 0.35}, Colors = {"#ffffff00", "#ffffff90", "#ffffff00"},
    }},

    -- The name is that of a table in lua/Places/Demos.lua, which sets the time scale to 1 again when the scene closes.
    Object "DemoOrbits" {
        World, VantorFramework.LuaBehaviour,
        Object "Screen" {
            Canvas, CanvasScaler {ScaleMode = "ScaleWithScreenSize", ReferenceResolution = {1334, 750}, MatchWidthOrHeight = 1}, CanvasCaster,
            Object "Time" {
                RectTransform {AnchorMin = {0.5, 0}, AnchorMax = {0.5, 0}, Pivot = {0.5, 0}, AnchoredPosition = {0, 24}, SizeDelta = {520, 104}},
                Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Controls.Paper},
                Controls.Slider("Speed", {30, 8, 460, 88}, "Time", {Value = 1, OnValueChanged = {{Target = "DemoOrbits", Method = "ChangeTime"}}}),
            },
        },
    },
}
