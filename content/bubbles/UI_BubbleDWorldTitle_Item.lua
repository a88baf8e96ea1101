-- The title of a place to go to, above a frame with a description. While the place is closed, the frame is gray, and says
-- at which level the place opens.
local Bubble, Controls = require "parts/Bubble", require "parts/Controls"

local function look(node, frame, line, color)
    return Bubble.Node(node) {
        Bubble.Frame(frame, {0, 0, 320, 52}, color) {Bubble.Words(line, {0, -20, 290, 40}, 24)},
        Bubble.Words("Text_Title", {0, 58, 400, 46}, 34, {Style = "Bold", Color = Controls.Paper, Sideways = "Overflow"}) {
            Shadow {EffectColor = "#3b312880", EffectDistance = {0, -4}}, Outline {EffectColor = "#3b3128d0", EffectDistance = {2, 2}},
        },
    }
end

return Bubble.Item "UI_BubbleDWorldTitle_Item" {
    Bubble.Node "Node_Bubble" {
        LocalScale = 0.45,
        look("Node_BubbleBG", "Image_BubbleBG", "Text_Desc", Controls.Paper),
        look("Node_BubbleBGGray", "Image_BubbleBGGray", "Text_Unlock_Level", "#c9c5bf"),
    },
}
