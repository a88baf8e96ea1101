-- The panel over the battlefield: the player's cards, a countdown, and the buttons.
local Card = require "parts/Card"
local Controls = require "parts/Controls"

-- A round button in the lower right corner, within reach of the thumb.
local function corner(name, x, inside)
    return Object(name) {
        Active = false, RectTransform {AnchorMin = {1, 0}, AnchorMax = {1, 0}, AnchoredPosition = {-x, 78}, SizeDelta = {Controls.Finger, Controls.Finger}},
        AutoAdjustAllScreen {Align = "RIGHT"},
        Image {Sprite = "resources/Shapes/Disc", Color = Controls.Paper}, Shadow {EffectColor = "#3f5a2f80", EffectDistance = {0, -5}},
        Button {Colors = Controls.States}, Controls.Grows(),
        inside,
    }
end

local function sign(name, text)
    return Controls.Whole(name) {Text {Text = text, FontSize = 38, Style = "Bold", Color = Controls.Ink, Alignment = "MiddleCenter", RaycastTarget = false}}
end

-- A line of text. part: how high it stands on a screen of any shape, from 0 to 1.
local function line(name, part, size)
    return Object(name) {
        RectTransform {AnchorMin = {0.5, part}, AnchorMax = {0.5, part}, SizeDelta = {1000, 110}},
        Text {FontSize = size, Style = "Bold", BestFit = true, BestFitMin = 20, BestFitMax = size, Color = Controls.Paper, Alignment = "MiddleCenter", RaycastTarget = false},
        Outline {EffectColor = "#3f5a2fe0", EffectDistance = {size / 22, size / 22}},  -- square screens have bright sky behind the text
    }
end

return Controls.Whole "UI_Battle_Panel" {
    Controls.FadesIn(0.2),
    Object "Countdown" {
        Active = false, RectTransform {AnchorMin = {0.5, 1}, AnchorMax = {0.5, 1}, AnchoredPosition = {0, -69}, SizeDelta = {90, 90}},
        Image {Sprite = "resources/Shapes/Disc", Color = Controls.Paper, RaycastTarget = false}, Shadow {EffectColor = "#3f5a2f80", EffectDistance = {0, -5}},
        Controls.Whole "Seconds" {
            BattleCountDown, Text {FontSize = 46, Style = "Bold", Color = Controls.Ink, Alignment = "MiddleCenter", RaycastTarget = false},
        },
    },
    -- Cards can be dropped on an enemy: lua/Battle/Hand.lua lays a copy of the object "Enemy" over each.
    Object "Enemies" {
        RectTransform {SizeDelta = {0, 0}},
        Object "Enemy" {Active = false, RectTransform {Pivot = {0.5, 0.6}, SizeDelta = {130, 170}}, BlockingGraphic, DropHandCard},
    },
    Object "Hand" {
        Active = false, RectTransform {AnchorMin = {0.5, 0}, AnchorMax = {0.5, 0}, Pivot = {0.5, 0}}, CanvasGroup,
        ReScrollRect {Content = "Row", Viewport = "View", Vertical = false},
        Controls.Whole "View" {
            RectMask, Object "Row" {RectTransform {AnchorMin = {0.5, 0}, AnchorMax = {0.5, 0}, Pivot = {0.5, 0}}, BlockingGraphic, Card {Active = false}},
        },
    },
    corner("Pause", 190, {sign("Running", "II"), sign("Waiting", "▶") {Active = false}}),
    corner("Speed", 81, {sign("Usual", "×1"), sign("Fast", "×2") {Active = false}}),
    Controls.Line("Waiting", 190, 108) {Active = false},
    Controls.Whole "End" {
        Active = false,
        line("Title", 0.78, 80), line("News", 0.68, 38),
        Controls.Below("Way", 78, {300, Controls.Finger}) {Controls.Button("Back", {0, 0, 300, Controls.Finger}, 132)},
    },
    Object "Air" {RectTransform {SizeDelta = {0, 0}}},  -- for cards that are dragged or fly to their targets
    Controls.KeyCursor(),
}
