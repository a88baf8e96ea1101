-- The talk in the meadow. lua/Pages/Chat.lua fills it. What the player types stands high, since a phone's keyboard takes the lower half.
local Controls = require "parts/Controls"
local Finger, Ink, Shade = Controls.Finger, Controls.Ink, Controls.Shade

return Controls.Page("Chat", {
    Controls.Head("ui/meadow/Chat", 123, 700),

    Controls.Frame("List", {24, 122, 838, 568}, Shade) {
        ReScrollRect {Content = "Lines", Viewport = "View", VerticalBar = "Bar", Horizontal = false},
        UIDiffSizeWarpContent {itemPrefab = "chat/Line", spacing = {0, 12}},
        Controls.Area("View", {12, 10, 790, 548}) {
            RectMask,
            Controls.Area("Lines", {0, 0, 790, 0}),
        },
        Controls.Bar("Bar", {814, 14, 12, 540}),
        -- A button that leads to the end of the list. Only active while there are new lines below.
        Controls.Area("Down", {706, 468, Finger, Finger}) {
            Active = false, BlockingGraphic, Button {Colors = Controls.States, TargetGraphic = "Disc"},
            Controls.Disc("Disc", {11, 11, 68, 68}, "#e8743b") {
                Controls.Whole "Caption" {Text {Text = "▼", FontSize = 48, Color = Controls.Paper, Alignment = "MiddleCenter", RaycastTarget = false}},
            },
        },
    },
    Controls.Frame("Draft", {300, 32, 562, 66}, "#cce8ba") {
        Active = false,
        Controls.Area("Words", {20, 0, 522, 66}) {
            EmojiText {
                Material = "ui/emoji/Emoji", FontSize = 28, Color = Ink, Alignment = "MiddleLeft", BestFit = true, BestFitMin = 12, BestFitMax = 28,
                RaycastTarget = false,
            },
        },
    },
    -- Shows nothing: scripts ask it how large a line will be.
    Controls.Area("Measure", {0, 0, 560, 0}) {EmojiText {FontSize = 28, RaycastTarget = false}},

    Controls.Frame("Field", {886, 122, 384, Finger}, Shade) {
        ReInputField {Colors = Controls.States, TextComponent = "Text", Placeholder = "Nothing", CharacterLimit = 60}, CaretPosRecorder,
        Controls.Label("Text", {20, 0, 344, Finger}, "", 30),
        Controls.Label("Nothing", {20, 0, 344, Finger}, 128, 28, {Color = Ink .. "80"}),
    },
    Controls.Button("Send", {886, 222, 384, Finger}, 129),
    Controls.Area("Emoji", {886, 330, 384, 4 * Finger}) {
        GridLayoutGroup {CellSize = {96, Finger}}, PrefabHelper {prefabObj = "chat/Emoji"},
    },
})
