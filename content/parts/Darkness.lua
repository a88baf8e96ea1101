-- The black screen behind which the game changes to something else. Only messages and the waiting screen lie over it.
local Controls = require "parts/Controls"

return function(name)
    return Controls.Screen(name, 3) {
        UI_FadeInOut_Update {m_Image_Black = "Black"},
        Controls.Whole "Black" {Image {Color = "#00000000", RaycastTarget = false}, AutoAdjustAllScreen {Align = "LEFT_AND_RIGHT"}},
    }
end
