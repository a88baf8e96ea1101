-- The bar over a fighter's head: the name, and how much life is left. lua/Battle/Bars.lua fills it.
local CombatText, Controls = require "parts/CombatText", require "parts/Controls"
local Overlay, wide, high = "resources/Material/MatOverlay", 124, 13

-- A coloured strip over the whole width. Its left end stays in place when scripts make it narrower.
local function part(name, color)
    return Object(name) {
        RectTransform {Pivot = {0, 0.5}, AnchoredPosition = {-wide / 2, 0}, SizeDelta = {wide, high}},
        Image {Color = color, Material = Overlay, RaycastTarget = false},
    }
end

return Object "Bar" {Object "Face" {
    Layer = "Bubble3DUI", RectTransform {SizeDelta = {wide, high}},
    HpBarFollow3DGameObject, Canvas {Mode = "World"}, CanvasGroup {BlocksRaycasts = false},
    Controls.Whole("Frame", -3.5) {Image {Sprite = "resources/Shapes/Thin", Type = "Sliced", Color = "#3e2418", Material = Overlay, RaycastTarget = false}},
    part("Lost", "#fff3cf"), part("Life", "#ffffff"),
    -- Long names take two lines. The lower one stays close to the bar.
    CombatText.Sharp("Name", 43, {340, 128}, 56, {BestFit = true, BestFitMin = 24, BestFitMax = 56, Alignment = "LowerCenter", Color = Controls.Paper}),
}}
