-- Covers everything while the game changes to something else. Only what the program has to say lies over it.
local Controls = require "parts/Controls"

return function(name)
    return Controls.Screen(name, 3) {
        UI_FadeInOut_Update {m_Image_Black = "Black"},
        Controls.Whole "Black" {Image {Color = "#00000000", RaycastTarget = false}, AutoAdjustAllScreen {Align = "LEFT_AND_RIGHT"}},
    }
end
