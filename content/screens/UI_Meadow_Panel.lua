-- Over the meadow and the pond.
local Controls = require "parts/Controls"

return Controls.Whole "UI_Meadow_Panel" {
    Controls.Button("Open book", {36, 24, 300, Controls.Finger}, 101) {AutoAdjustAllScreen {Align = "LEFT"}},
    Controls.Button("To pond", {36, 138, 300, Controls.Finger}, 109, Controls.Quiet) {AutoAdjustAllScreen {Align = "LEFT"}},
    Controls.Button("To meadow", {36, 24, 300, Controls.Finger}, 110, Controls.Quiet) {Active = false, AutoAdjustAllScreen {Align = "LEFT"}},
    Controls.KeyCursor(),
}
