-- A monster of the book alone on the screen. lua/Pages/Closeup.lua shows it.
local Controls = require "parts/Controls"

return Controls.Whole "Closeup" {
    Controls.FadesIn(0.2),
    BackKey {Buttons = {"Close"}},
    Controls.Whole "Sky" {Image {Color = "#cfe8f0", RaycastTarget = false}, AutoAdjustAllScreen {Align = "LEFT_AND_RIGHT"}},
    -- The ground below the monster. On high screens, the grass goes on below the hill.
    Object "Grass" {
        RectTransform {AnchoredPosition = {0, -1330}, SizeDelta = {4000, 2000}}, Image {Color = "#86c058", RaycastTarget = false},
    },
    Object "Hill" {
        RectTransform {AnchoredPosition = {0, -190}, SizeDelta = {2800, 420}}, Image {Sprite = "screens/Hill", RaycastTarget = false},
    },
    Object "Page" {
        RectTransform {SizeDelta = {1294, 714}},
        Controls.Label("Name", {247, 10, 800, 72}, "", 52, {Style = "Bold", Alignment = "MiddleCenter", RichText = false}),
        Controls.Label("Kind", {247, 78, 800, 40}, "", 28, {Alignment = "MiddleCenter"}),
        Object "Shadow" {
            RectTransform {AnchoredPosition = {0, -268}, SizeDelta = {380, 64}},
            Image {Sprite = "resources/Shapes/Disc", Color = "#20401c48", RaycastTarget = false},
        },
        Object "Stage" {RectTransform {AnchoredPosition = {0, -262}, SizeDelta = {0, 0}}, PelokinRotateController {CanUICamera = true}},
        Controls.Close(1234, 62),
        Controls.KeyCursor(),
    },
}
