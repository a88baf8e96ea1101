-- Says that the game server has accepted the login, but doesn't let the player in. lua/EnterGame.lua opens it.
local Controls = require "parts/Controls"

return Controls.Screen("UI_NoEntry_Panel", 2) {
    BackKey {Buttons = {"Done"}},
    Controls.Whole "Shade" {Image {Color = "#1d1a26a0"}, AutoAdjustAllScreen {Align = "LEFT_AND_RIGHT"}},
    Object "Page" {
        RectTransform {AnchoredPosition = {0, -56}, SizeDelta = {820, 440}},
        Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Controls.Paper},
        Shadow {EffectColor = "#1d1a2680", EffectDistance = {0, -8}},
        Controls.Label("Words", {40, 60, 740, 200}, "", 36, {Alignment = "MiddleCenter", BestFit = true, BestFitMin = 20, BestFitMax = 36}),
        Controls.Button("Done", {230, 312, 360, Controls.Finger}, 1204),
    },
}
