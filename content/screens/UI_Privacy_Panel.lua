-- What the privacy policy says, over the login screen. lua/UICtrlManager.lua opens it.
local Controls = require "parts/Controls"

return Controls.Whole "UI_Privacy_Panel" {
    BackKey {Buttons = {"Done"}},
    Controls.Whole "Shade" {Image {Color = "#1d1a26a0"}, AutoAdjustAllScreen {Align = "LEFT_AND_RIGHT"}},
    Object "Page" {
        RectTransform {SizeDelta = {820, 500}},
        Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Controls.Paper},
        Shadow {EffectColor = "#1d1a2680", EffectDistance = {0, -8}},
        Controls.Label("Title", {40, 32, 740, 56}, 1215, 38, {Style = "Bold", Alignment = "MiddleCenter"}),
        Controls.Label("Words", {60, 104, 700, 250}, 1216, 30, {BestFit = true, BestFitMin = 18, BestFitMax = 30}),
        Controls.Button("Done", {230, 372, 360, Controls.Finger}, 1204),
    },
}
