-- Covers the screen while the player has to wait. The client shows the egg only after a moment, and the words only when it waits for the
-- game servers.
local Controls = require "parts/Controls"

return Controls.Screen("UI_NetConnecting_Panel", 4) {
    FloatDelayCtrl,
    -- Takes all touches, even before the egg is seen, so that nothing is pressed twice.
    Controls.Whole "Button_Recover" {BlockingGraphic, AutoAdjustAllScreen {Align = "LEFT_AND_RIGHT"}},
    Controls.Whole "Image_BG" {
        Controls.Whole "Shade" {Image {Color = "#1d1a2670", RaycastTarget = false}, AutoAdjustAllScreen {Align = "LEFT_AND_RIGHT"}},
        Object "Image" {
            RectTransform {AnchoredPosition = {0, 40}, SizeDelta = {200, 200}},  -- so high that its words stand above the login's button
            Image {Sprite = "resources/Shapes/Disc", Color = Controls.Sun, RaycastTarget = false},
            Shadow {EffectColor = "#1d1a2680", EffectDistance = {0, -8}},
            Animation {Clips = {"resources/UIPrefab/Rock"}, PlaysAutomatically = true},
            Object "Egg" {
                RectTransform {AnchorMin = {0.5, 0}, AnchorMax = {0.5, 0}, Pivot = {0.5, 0.06}, AnchoredPosition = {0, 32}, SizeDelta = {140, 140}},
                Image {Sprite = "resources/UIPrefab/Egg", RaycastTarget = false},
            },
            Controls.Label("Text", {-350, 216, 900, 50}, 108, 32, {Style = "Bold", Color = Controls.Paper, Alignment = "MiddleCenter"}) {
                Outline {EffectColor = "#1d1a26c0", EffectDistance = {2, 2}},
            },
        },
    },
}
