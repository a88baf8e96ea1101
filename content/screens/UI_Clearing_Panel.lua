-- The panel over the clearing, where somebody performs: the words of the song, and buttons to pause it and to say thanks.
local Controls = require "parts/Controls"

-- The words are the same in all languages.
local song = {"♪ Piu, piu piu!", "♪ Piu-u-u, pi pi piu!", "♪ Pi piu, pi piu...", "♪ Piu piu? Piu!"}

return Controls.Whole "UI_Clearing_Panel" {
    Controls.FadesIn(0.2),
    Controls.Below("Words", 180, {620, 56}) {
        RectMask,
        UIAutoScrollText {chatText = "Line", content = "Words", bornPoint = "Next", gonePoint = "Last", tempText = song},
        Controls.Below("Line", 28, {620, 56}, {
            Text {FontSize = 36, Style = "Bold", Color = Controls.Paper, Alignment = "MiddleCenter", RaycastTarget = false},
            Outline {EffectColor = Controls.Ink, EffectDistance = {2, 2}},
        }),
        Controls.Below("Next", -28, {0, 0}), Controls.Below("Last", 84, {0, 0}),
    },
    Controls.Below("Song", 80, {620, Controls.Finger}) {
        GridLayoutGroup {CellSize = {300, Controls.Finger}, Spacing = {20, 0}, Alignment = "MiddleCenter"},
        Controls.Button("Pause", {0, 0, 300, Controls.Finger}, 131, Controls.Quiet),
        Controls.Button("Thanks", {0, 0, 300, Controls.Finger}, 133),
    },
    Controls.KeyCursor(),
}
