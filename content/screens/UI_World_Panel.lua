-- The way back to the map, while the player is before a boss on the world map.
local Controls = require "parts/Controls"

local size = {0, 0, 400, Controls.Finger}

return Controls.Whole "UI_World_Panel" {
    BackKey {Buttons = {"Way/Back"}},
    Controls.Below("Way", 78, {size[3], size[4]}) {
        Active = false, Controls.Button("Back", size, 247, Controls.Quiet, {Navigation = {Mode = "None"}}),  -- the back key presses it
    },
}
