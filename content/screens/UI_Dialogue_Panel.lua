-- The panel on which somebody speaks: who it is, what is said, and what the player may answer. lua/Story/Speech.lua fills it.
local Controls = require "parts/Controls"
local Finger = Controls.Finger

local Gap = 18

-- A button for an answer. Number 1 is the lowest.
local function answer(number)
    return Object(tostring(number)) {
        Active = false,
        RectTransform {AnchorMin = {1, 1}, AnchorMax = {1, 1}, AnchoredPosition = {-270, Gap + Finger / 2 + (number - 1) * (Finger + Gap)}, SizeDelta = {540, Finger}},
        Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Controls.Paper}, Shadow {EffectColor = "#3f5a2f80", EffectDistance = {0, -5}},
        Button {Colors = Controls.States}, Controls.Grows(),
        Controls.Whole("Caption", 14) {
            Text {FontSize = 30, Style = "Bold", BestFit = true, BestFitMin = 18, BestFitMax = 30, Color = Controls.Ink, Alignment = "MiddleCenter", RaycastTarget = false},
        },
    }
end

return Controls.Whole "UI_Dialogue_Panel" {
    Controls.FadesIn(0.2),
    BackKey {Buttons = {"Touch"}},
    -- A touch anywhere on the screen completes the words, or leads to the next ones if they are complete and need no answer.
    Controls.Whole "Touch" {
        Image {Color = "#2b3a2c50"}, AutoAdjustAllScreen {Align = "LEFT_AND_RIGHT"}, Button {Transition = "None", Navigation = {Mode = "None"}},
    },
    -- lua/Story/Speech.lua makes the frame as high as the words need.
    Object "Frame" {
        RectTransform {AnchorMin = {0, 0}, AnchorMax = {1, 0}, Pivot = {0.5, 0}, AnchoredPosition = {0, 24}, SizeDelta = {-80, 190}},
        Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Controls.Paper, RaycastTarget = false},
        Shadow {EffectColor = "#3f5a2f80", EffectDistance = {0, -7}}, Button {Transition = "None"},  -- for the Enter key
        Object "Actor" {
            Active = false, RectTransform {AnchorMin = {0, 1}, AnchorMax = {0, 1}, Pivot = {0.5, 0}, AnchoredPosition = {230, 0}, SizeDelta = {460, 460}},
            RawImage {RaycastTarget = false},
        },
        Controls.Frame("Name", {36, -32, 260, 60}, Controls.Sun) {
            Controls.Whole("Word", 8) {
                Text {FontSize = 30, Style = "Bold", BestFit = true, BestFitMin = 16, BestFitMax = 30, Color = Controls.Ink, Alignment = "MiddleCenter", RaycastTarget = false},
            },
        },
        Object "Line" {
            RectTransform {AnchorMin = {0, 0}, AnchorMax = {1, 1}, AnchoredPosition = {0, -8}, SizeDelta = {-88, -64}},
            TextPic {FontSize = 34, Color = Controls.Ink, Downwards = "Overflow", RichText = false, RaycastTarget = false},
            DramaWordPlay {CallFinishedTime = 0},
        },
        -- Seen when a touch leads on: the words are complete, and need no answer.
        Object "More" {
            Active = false, RectTransform {AnchorMin = {1, 0}, AnchorMax = {1, 0}, AnchoredPosition = {-40, 32}, SizeDelta = {50, 60}},
            Text {Text = "▼", FontSize = 44, Color = Controls.Green, Alignment = "MiddleCenter", RaycastTarget = false},
            Motiva.uTweenScale {from = {1, 1, 1}, to = {0.7, 0.7, 1}, duration = 0.5, style = "PingPong"},
        },
        answer(1), answer(2), answer(3),
    },
    Controls.KeyCursor(),
}
