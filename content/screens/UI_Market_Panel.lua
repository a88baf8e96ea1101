-- The panel beside the stall: its buttons try out what a publisher's SDK offers, signing in, paying and rating.
local Controls = require "parts/Controls"
local Finger = Controls.Finger

local Wide, Inner = 420, 364

return Controls.Whole "UI_Market_Panel" {
    Controls.FadesIn(0.2),
    Object "Board" {
        RectTransform {AnchorMin = {1, 0.5}, AnchorMax = {1, 0.5}, Pivot = {1, 0.5}, AnchoredPosition = {-48, -16}, SizeDelta = {Wide, 508}},
        Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Controls.Paper}, Shadow {EffectColor = "#3f5a2f80", EffectDistance = {0, -7}},
        AutoAdjustAllScreen {Align = "RIGHT"},
        Controls.Area("Goods", {(Wide - 104) / 2, 34, 104, 104}) {Image {Sprite = "finds/Crystal", Color = "#8fd3f2", RaycastTarget = false}},
        Controls.Button("Sign in", {28, 148, Inner, Finger}, ""),
        Controls.Button("Pay", {28, 254, Inner, Finger}, "", {Color = Controls.Sun, Edge = "#c98f2b", Caption = Controls.Ink}),
        Controls.Button("Rate", {28, 360, Inner, Finger}, 161, Controls.Quiet),
        Controls.Label("Rated", {28, 458, Inner, 34}, "", 20, {Color = Controls.Ink .. "90", Alignment = "MiddleCenter"}),
        -- Seen while an account is signed in, or remembered from an earlier run
        Controls.Frame("Hint", {70, -28, Wide - 140, 56}, "#3f7a2f") {
            Text {FontSize = 26, Style = "Bold", Color = Controls.Paper, Alignment = "MiddleCenter", RaycastTarget = false},
        },
    },
    Example {SignInBtn = "Sign in", PayBtn = "Pay", RatingBtn = "Rate", Hint = "Hint", Text = "Rated"},
    LauangeChange {hint = {"Hint"}, signIn = {"Sign in/Caption"}, pay = {"Pay/Caption"}},
    Controls.KeyCursor(),
}
