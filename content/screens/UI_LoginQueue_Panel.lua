-- Shows the player's place in the queue before a game server that is full. The back key only asks whether to end the game. It doesn't press
-- "Leave", since a place that was given up is lost.
local Controls = require "parts/Controls"

return Controls.Screen("UI_LoginQueue_Panel", 1) {
    UI_LoginQueue_Panel_Update {m_TextContent = "Content", m_Btn = "Leave", m_TextBtn = "Leave/Caption"},
    Controls.Whole "Shade" {Image {Color = "#1d1a26a0"}, AutoAdjustAllScreen {Align = "LEFT_AND_RIGHT"}},
    Object "Page" {
        RectTransform {AnchoredPosition = {0, -56}, SizeDelta = {820, 400}},
        Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Controls.Paper},
        Shadow {EffectColor = "#1d1a2680", EffectDistance = {0, -8}},
        Animation {Clips = {"resources/UIPrefab/Rock"}, PlaysAutomatically = true},
        Object "Egg" {
            RectTransform {AnchorMin = {0.5, 1}, AnchorMax = {0.5, 1}, Pivot = {0.5, 0.06}, AnchoredPosition = {0, -62}, SizeDelta = {170, 170}},
            Image {Sprite = "resources/UIPrefab/Egg", RaycastTarget = false},
        },
        Controls.Label("Content", {40, 84, 740, 160}, "", 36, {Alignment = "MiddleCenter", BestFit = true, BestFitMin = 20, BestFitMax = 36}),
        Controls.Button("Leave", {210, 272, 400, Controls.Finger}, 112, Controls.Quiet),
    },
}
