-- Somebody's words, above their name; also the title over a place. The frame is as large as the words, and is drawn over houses.
local Bubble, Controls = require "parts/Bubble", require "parts/Controls"

local Overlay = "resources/Material/MatOverlay"

return Bubble.Item "UI_BubbleWord_Item" {
    Bubble.Node("Node_Bubble", {0, 56, 0, 0}) {
        Bubble.Node "Image_BG" {
            Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Controls.Paper, Material = Overlay, RaycastTarget = false},
            PreferredAutoSize {FindText = true, ApplyWidth = true, ApplyHeight = true, MaxWidth = 380, NeedUpdate = true, Offset = {44, 28}},
            Object "Tip" {
                LocalRotation = {0, 0, 45}, RectTransform {AnchorMin = {0.5, 0}, AnchorMax = {0.5, 0}, AnchoredPosition = {0, 2}, SizeDelta = {20, 20}},
                Image {Color = Controls.Paper, Material = Overlay, RaycastTarget = false},
            },
            Object "Text_Word" {
                RectTransform {SizeDelta = {380, 0}},
                Text {
                    FontSize = 28, Color = Controls.Ink, Alignment = "MiddleCenter", Downwards = "Overflow", RichText = false, Material = Overlay,
                    RaycastTarget = false,
                },
            },
        },
    },
}
