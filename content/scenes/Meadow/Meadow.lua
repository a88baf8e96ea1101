-- Where the monsters live. Main.lua loads it beside the first scene.
local Controls = require "parts/Controls"
local Nest = require "parts/Nest"

return {
    Object "Click" {AudioSource {Clip = "sounds/Click"}},
    Object "Music" {AudioSource {Clip = "music/Morning", Loop = true, Volume = 0.5}},
    Object "Hills" {Position = {0, 0, 3}, Scale = 3.3, SpriteRenderer {Sprite = "Hills"}},
    Nest("Sproutling", 3, {-2, -1, 0}),
    Nest("Pebblet", 3, {2, -1, 0}),
    -- Draws what is in its layer into the book.
    Object "Painter" {Camera {
        Enabled = false, TargetTexture = "book/Portrait", CullingMask = 512, ClearFlags = "SolidColor", BackgroundColor = "#00000000", FieldOfView = 33,
    }},
    Object "Interface" {
        Canvas, CanvasCaster, CanvasScaler {UiScaleMode = "ScaleWithScreenSize", ReferenceResolution = {1334, 750}},
        Controls.Button("Open book", {28, 28, 240, 60}, "Monster book"),
    },
}
