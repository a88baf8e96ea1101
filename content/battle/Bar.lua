-- How much life somebody has left, with his name, over his head.
local Controls = require "parts/Controls"
local Overlay, wide, high = "resources/Material/MatOverlay", 124, 13

-- Gets narrower to the left.
local function part(name, color)
    return Object(name) {
        RectTransform {Pivot = {0, 0.5}, AnchoredPosition = {-wide / 2, 0}, SizeDelta = {wide, high}},
        Image {Color = color, Material = Overlay, RaycastTarget = false},
    }
end

return Object "Bar" {Object "Face" {
    Active = false,  -- until it hangs on somebody
    Layer = "Bubble3DUI", RectTransform {SizeDelta = {wide, high}}, LocalScale = 0.007,
    HpBarFollow3DGameObject, Canvas {Mode = "World"}, CanvasGroup {BlocksRaycasts = false},
    Controls.Whole("Frame", -3.5) {Image {Sprite = "resources/Shapes/Thin", Type = "Sliced", Color = "#3e2418", Material = Overlay, RaycastTarget = false}},
    part("Lost", "#fff3cf"), part("Life", "#ffffff"),
    Object "Name" {
        RectTransform {AnchoredPosition = {0, 28}, SizeDelta = {170, 36}},
        Text {
            FontSize = 28, Style = "Bold", BestFit = true, BestFitMin = 16, BestFitMax = 28, Color = Controls.Paper, Alignment = "MiddleCenter",
            RichText = false, Material = Overlay, RaycastTarget = false,
        },
        Outline {EffectColor = "#3e2418", EffectDistance = {1.8, 1.8}},
    },
}}
