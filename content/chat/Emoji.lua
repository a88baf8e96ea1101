-- An emoji to choose.
local Controls = require "parts/Controls"

return Controls.Area("Emoji", {0, 0, 96, Controls.Finger}) {
    BlockingGraphic, Button {Colors = Controls.States, TargetGraphic = "Tile"},
    Controls.Frame("Tile", {4, 3, 88, 84}, Controls.Shade) {
        -- The picture is drawn where the text of its code, which is wider, would begin. So this text is aligned to the
        -- left, not centred.
        Controls.Area("Picture", {14, 0, 74, 84}) {
            EmojiText {Material = "ui/emoji/Emoji", FontSize = 48, Alignment = "MiddleLeft", Sideways = "Overflow", RaycastTarget = false},
        },
    },
}
