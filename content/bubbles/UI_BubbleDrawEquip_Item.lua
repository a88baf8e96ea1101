-- The prices of one draw of equipment and of ten draws.
local Bubble, Controls = require "parts/Bubble", require "parts/Controls"

return Bubble.Item "UI_BubbleDrawEquip_Item" {
    Bubble.Node "Node_Bubble" {
        LocalScale = 0.45,
        Bubble.Frame("Image_OneBG", {-115, 0, 210, 56}) {Bubble.Words("Text_Message", {0, -20, 190, 40}, 24)},
        Bubble.Frame("Image_TenBG", {115, 0, 210, 56}, Controls.Sun) {Bubble.Words("Text_Message", {0, -20, 190, 40}, 24)},
    },
}
