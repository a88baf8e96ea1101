-- Over the meadow and the pond.
local Controls = require "parts/Controls"

-- Whatever a player is called, and however rich he is, it fits.
local line = {BestFit = true, BestFitMin = 12, BestFitMax = 28, RichText = false}

return Controls.Whole "UI_Meadow_Panel" {
    Controls.Button("Open book", {36, 24, 300, Controls.Finger}, 101) {AutoAdjustAllScreen {Align = "LEFT"}},
    Controls.Button("To pond", {36, 138, 300, Controls.Finger}, 109, Controls.Quiet) {AutoAdjustAllScreen {Align = "LEFT"}},
    Controls.Button("To meadow", {36, 24, 300, Controls.Finger}, 110, Controls.Quiet) {Active = false, AutoAdjustAllScreen {Align = "LEFT"}},
    Controls.Frame("Player", {938, 24, 360, 72}, Controls.Paper) {
        Active = false, AutoAdjustAllScreen {Align = "RIGHT"},
        Controls.Label("Name", {24, 8, 190, 56}, "", 28, line),
        Controls.Disc("Coin", {222, 20, 32, 32}, Controls.Sun),
        Controls.Label("Money", {262, 8, 82, 56}, "", 28, line),
    },
    Controls.KeyCursor(),
}
