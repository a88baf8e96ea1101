-- What there is at a place: a title and a message.
local Bubble = require "parts/Bubble"

return Bubble.Item "UI_BubbleInfo_Item" {
    Bubble.Node "Node_Bubble" {
        LocalScale = 0.45,
        Bubble.Frame("Image_BubbleBG", {0, 0, 340, 108}) {
            Bubble.Words("Text_Title", {0, 2, 300, 40}, 30, {Style = "Bold", BestFit = true, BestFitMin = 16, BestFitMax = 30}),
            Bubble.Words("Text_Message", {0, -42, 300, 40}, 24, {BestFit = true, BestFitMin = 16, BestFitMax = 24}),
        },
    },
}
