-- Over the clearing, where somebody performs: what the audience can say.
local Controls = require "parts/Controls"

return Controls.Whole "UI_Clearing_Panel" {
    Controls.Below("Song", 80, {620, Controls.Finger}) {
        GridLayoutGroup {CellSize = {300, Controls.Finger}, Spacing = {20, 0}, Alignment = "MiddleCenter"},
        Controls.Button("Pause", {0, 0, 300, Controls.Finger}, 131, Controls.Quiet),
        Controls.Button("Thanks", {0, 0, 300, Controls.Finger}, 133),
    },
}
