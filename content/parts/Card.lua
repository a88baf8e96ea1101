-- A card of the player's hand. Under a finger, only its face rises: the card itself, which reacts to the finger, stays in place.
local Controls = require "parts/Controls"

local wide, high = 150, 190
local function inside(name, size, y, look)
    return Object(name) {RectTransform {AnchoredPosition = {0, y}, SizeDelta = size}, look}
end
local function round(color) return Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = color, RaycastTarget = false} end

return Object "Card" {
    RectTransform {SizeDelta = {wide, high}},
    BlockingGraphic, Button {Transition = "None"}, ClickHandCard {receivingObject = "Glow"}, DragHandCard,
    inside("Face", {wide, high}, 0, CanvasGroup) {
        inside("Glow", {wide + 14, high + 14}, 0, round(Controls.Sun)) {Active = false},
        Controls.Whole "Paper" {round(Controls.Paper), Shadow {EffectColor = "#3f5a2f80", EffectDistance = {0, -5}}},
        inside("Back", {wide - 16, 124}, 25, round(Controls.Shade)),
        inside("Picture", {96, 96}, 26, Image {PreservesAspect = true, RaycastTarget = false}),
        Controls.Disc("By", {-6, -10, 56, 56}, Controls.Paper) {Controls.Picture("Head", {4, 3, 48, 48})},
        Controls.Disc("Force", {wide - 40, -8, 46, 46}, Controls.Sun) {
            Controls.Label("Power", {1, 1, 44, 44}, "", 26, {Style = "Bold", Alignment = "MiddleCenter"}),
        },
        Controls.Label("Name", {8, 148, wide - 16, 36}, "", 24, {Style = "Bold", Alignment = "MiddleCenter", BestFit = true, BestFitMin = 12, BestFitMax = 24}),
    },
}
