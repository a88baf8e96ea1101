-- The panel over the pond: the way down and up, and for how long the player's air will last.
local Controls = require "parts/Controls"

return Controls.Whole "UI_Pond_Panel" {
    Controls.FadesIn(0.2),
    Controls.Button("Dive", {36, 138, 300, Controls.Finger}, 151) {AutoAdjustAllScreen {Align = "LEFT"}},
    -- lua/Places/Pond.lua copies this for each dive.
    Controls.Frame("Air", {96, 252, 180, 64}, "#fffaf0d0") {
        Active = false, AutoAdjustAllScreen {Align = "LEFT"},
        Controls.Disc("Bubble", {14, 12, 40, 40}, "#5fb4c9") {Controls.Disc("Shine", {9, 8, 11, 11}, "#ffffffd0")},
        Controls.Label("Time", {60, 0, 112, 64}, "00 : 45", 28, {Style = "Bold", Alignment = "MiddleCenter"}) {UITimer {LeftTime = 45, AutoStart = true}},
    },
}
