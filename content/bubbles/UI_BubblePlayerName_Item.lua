-- The name over a player or another person.
local Bubble, Controls = require "parts/Bubble", require "parts/Controls"

return Bubble.Item "UI_BubblePlayerName_Item" {
    Bubble.Node "Node_Bubble" {
        Bubble.Words("Text_UserName", {0, 0, 400, 40}, 28, {Style = "Bold", Color = Controls.Paper, Sideways = "Overflow"}) {
            Outline {EffectColor = "#3b3128d0", EffectDistance = {1.5, 1.5}},
        },
    },
}
