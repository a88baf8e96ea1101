-- A hint that a new letter has come. A touch on it opens the letter. It disappears by itself.
local Controls = require "parts/Controls"

return Object "Hint" {
    RectTransform {SizeDelta = {560, 84}},
    Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = "#fffaf0f0"},
    Button {Colors = Controls.States, Navigation = {Mode = "None"}},
    Shadow {EffectColor = "#3f5a2f60", EffectDistance = {0, -5}},
    Animation {Clips = {"ui/login/ComeAndGo"}, PlaysAutomatically = true},
    Controls.Picture("Face", {18, 10, 64, 64}),
    Controls.Label("Words", {100, 0, 440, 84}, "", 30, {Style = "Bold", RichText = false, BestFit = true, BestFitMin = 18, BestFitMax = 30}),
}
