-- The panel with buttons that is open in all places. lua/Buttons.lua says what they do, and which ones are seen where.
local Controls = require "parts/Controls"

-- Looks of the texts with the player's name and money: long ones get smaller letters.
local called = {BestFit = true, BestFitMin = 10, BestFitMax = 28, RichText = false}
local money = {BestFit = true, BestFitMin = 10, BestFitMax = 28, Sideways = "Overflow"}

-- A picture to press, with a word below. Scripts can shake the picture, since its anchors are in the middle of its parent.
local function tile(name, x, sprite, text)
    return Controls.Middle(name, {x, 50, 128, 124}) {
        Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Controls.Paper},
        Button {Colors = Controls.States}, Controls.Grows(), Shadow {EffectColor = "#3f5a2f80", EffectDistance = {0, -5}},
        Object "Middle" {
            RectTransform {AnchoredPosition = {0, 12}, SizeDelta = {0, 0}},
            Object "Picture" {RectTransform {SizeDelta = {74, 74}}, Image {Sprite = sprite, RaycastTarget = false}},
        },
        Controls.Label("Word", {6, 88, 116, 32}, text, 24, {Style = "Bold", Alignment = "MiddleCenter", BestFit = true, BestFitMin = 14, BestFitMax = 24}),
    }
end

local function way(name, text) return Controls.Button(name, {0, 0, 300, Controls.Finger}, text, Controls.Quiet) end

return Controls.Whole "UI_Buttons_Panel" {
    Controls.FadesIn(0.2),
    -- Buttons to other places. In each place, only those are seen that lead on from there.
    Object "Ways" {
        RectTransform {AnchorMin = {0, 1}, AnchorMax = {0, 1}, Pivot = {0, 1}, AnchoredPosition = {36, -24}, SizeDelta = {624, 204}},
        AutoAdjustAllScreen {Align = "LEFT"}, GridLayoutGroup {CellSize = {300, Controls.Finger}, Spacing = {24, 24}, StartAxis = "Vertical"},
        way("To pond", 109), way("To clearing", 130), way("To fight", 171), way("To town", 136), way("To meadow", 110) {Active = false},
    },
    Object "Player" {
        Active = false,
        RectTransform {AnchorMin = {1, 1}, AnchorMax = {1, 1}, Pivot = {1, 1}, AnchoredPosition = {-36, -24}, SizeDelta = {360, 72}},
        Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Controls.Paper}, AutoAdjustAllScreen {Align = "RIGHT"},
        Controls.Label("Name", {24, 8, 150, 56}, "", 28, called),
        Controls.Disc("Coin", {184, 20, 32, 32}, Controls.Sun),
        Controls.Label("Money", {224, 8, 124, 56}, "", 28, money),
    },
    -- Within reach of the right thumb
    Object "Things" {
        RectTransform {AnchorMin = {1, 0}, AnchorMax = {1, 0}, Pivot = {1, 0}, AnchoredPosition = {-36, 24}, SizeDelta = {696, 174}},
        AutoAdjustAllScreen {Align = "RIGHT"}, CanvasGroup,
        tile("Book", 0, "ui/meadow/Book", 135), tile("Today", 142, "ui/meadow/Today", 140),
        tile("Compass", 142, "ui/meadow/Compass", 211) {Active = false}, tile("Chat", 284, "ui/meadow/Chat", 123),
        tile("Mail", 426, "ui/meadow/Letter", 122), tile("Bag", 568, "ui/meadow/Bag", 121),
        Controls.Frame("Next", {420, 32, 84, 36}, Controls.Sun) {
            Controls.Whole "Time" {
                Text {FontSize = 24, Style = "Bold", Color = Controls.Ink, Alignment = "MiddleCenter", RaycastTarget = false},
                CountDownTimer {timeFormat = "SecondMinute"},
            },
        },
        Controls.Disc("New", {518, 28, 44, 44}, "#e8743b") {
            Controls.Whole "Count" {Text {FontSize = 26, Style = "Bold", Color = Controls.Paper, Alignment = "MiddleCenter", RaycastTarget = false}},
        },
    },
    -- Hints about new letters, one after the other
    Object "Hints" {
        RectTransform {AnchorMin = {1, 1}, AnchorMax = {1, 1}, AnchoredPosition = {-316, -152}, SizeDelta = {0, 0}}, AutoAdjustAllScreen {Align = "RIGHT"},
        UIDisplayOneByOne {Prefab = "screens/Hint", MiniInterval = 2.6, AutoRecycleTime = 2.5},
    },
    Controls.KeyCursor(),
}
