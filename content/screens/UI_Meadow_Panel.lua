-- Over the meadow.
local Controls = require "parts/Controls"

return Controls.Whole "UI_Meadow_Panel" {
    Controls.Button("Open book", {36, 24, 300, Controls.Finger}, 101) {AutoAdjustAllScreen {Align = "LEFT"}},
    Controls.KeyCursor(),
}
