-- Something that was said, and who said it. lua/Pages/Chat.lua gives the bubble its place and size.
local Controls = require "parts/Controls"

local function words(name, look)
    return Controls.Area(name, {96, 12, 560, 36}) {
        EmojiText {Material = "ui/emoji/Emoji", FontSize = 28, Downwards = "Overflow"} (look),
    }
end

return Controls.Area("Line", {0, 0, 790, 64}) {
    Controls.Area("Speaker", {0, 0, 600, 64}) {
        BlockingGraphic, Button {Transition = "None", Navigation = {Mode = "None"}},
        Controls.Picture("Face", {0, 0, 64, 64}),
    },
    Controls.Area("Bubble", {76, 0, 600, 64}) {Image {Sprite = "resources/Shapes/Round", Type = "Sliced", RaycastTarget = false}},
    words("Name", {Color = "#3f7a2f", RaycastTarget = false}),
    words("Words", {Color = Controls.Ink}),
}
