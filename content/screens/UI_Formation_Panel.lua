-- Before a fight: the player's monsters, each with its name over it and its head to be dragged to another place. A finger may also take a
-- monster itself.
local Controls = require "parts/Controls"

local Most, Wide, High = 6, 110, 130

return Controls.Whole "UI_Formation_Panel" {
    Controls.FadesIn(0.2),
    Object "Names" {
        RectTransform {SizeDelta = {0, 0}},
        Repeat(Most, function(i)
            local place, body = Object("Place " .. i) {}, Object("Body " .. i) {}  -- places in the scene, over the monster and on it
            return {place, body, Object("Reach " .. i) {
                Active = false, RectTransform {SizeDelta = {120, 120}}, UI_WorldText_Update {target = body}, BlockingGraphic, UIDragCtrl {SweepLayer = 2^17},
            }, Object("Name " .. i) {
                Active = false, RectTransform {SizeDelta = {200, 64}}, UI_WorldText_Update {target = place},
                Text {
                    FontSize = 26, Style = "Bold", BestFit = true, BestFitMin = 14, BestFitMax = 26, Color = Controls.Paper, Alignment = "MiddleCenter",
                    RichText = false, RaycastTarget = false,
                },
                Outline {EffectColor = "#3f5a2fc0", EffectDistance = {2, 2}},
            }}
        end),
    },
    Object "Below" {
        RectTransform {AnchorMin = {0.5, 0}, AnchorMax = {0.5, 0}, AnchoredPosition = {0, 88}, SizeDelta = {0, 0}},
        Controls.Line("Hint", 102, 181),
        Object "Way" {RectTransform {SizeDelta = {240, Controls.Finger}}, Controls.Button("Go", {0, 0, 240, Controls.Finger}, 182)},
        Repeat(Most, function(i)
            return Object("Head " .. i) {
                Active = false, RectTransform {SizeDelta = {Wide, High}}, UIDragCtrl {SweepLayer = 2^17},
                Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Controls.Paper}, Shadow {EffectColor = "#3f5a2f80", EffectDistance = {0, -5}},
                Controls.Picture("Face", {12, 8, Wide - 24, Wide - 24}),
                Controls.Label("Name", {6, 94, Wide - 12, 30}, "", 22, {
                    Style = "Bold", Alignment = "MiddleCenter", BestFit = true, BestFitMin = 10, BestFitMax = 22, RichText = false,
                }),
            }
        end),
    },
    Controls.KeyCursor(),
}
