-- The message box that is there before any pack is.
local Controls = require "parts/Controls"

return Controls.Whole "UI_MessageBox_Local" {
    UI_MessageBox_Update {
        node_dialog = "Dialog", btn_bg = "Anywhere", btn_close = "Close",
        btn_ok = "OK", text_btn_ok = "OK/Caption", image_btn_icon_obj = "OK/Icon", image_btn_icon = "OK/Icon",
        btn_cancel = "Cancel", text_btn_cancel = "Cancel/Caption",
        text_title_obj = "Title", text_title = "Title", text_content = "Content",
    },
    Controls.Whole "Shade" {Image {Color = "#1d1a26d0"}, AutoAdjustAllScreen {Align = "LEFT_AND_RIGHT"}},
    Object "Dialog" {
        RectTransform {AnchoredPosition = {0, -20}, SizeDelta = {680, 350}},
        Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Controls.Paper},
        Shadow {EffectColor = "#1d1a2680", EffectDistance = {0, -8}},
        Animation {Clips = {"Rock"}, PlayAutomatically = true},
        Object "Egg" {
            RectTransform {AnchorMin = {0.5, 1}, AnchorMax = {0.5, 1}, Pivot = {0.5, 0.06}, AnchoredPosition = {0, -62}, SizeDelta = {150, 150}},
            Image {Sprite = "Egg", RaycastTarget = false},
        },
        Controls.Label("Title", {48, 20, 200, 40}, "", 24, {FontStyle = "Bold"}),
        Controls.Label("Content", {48, 84, 584, 150}, "", 28, {
            Alignment = "MiddleCenter", BestFit = true, BestFitMin = 16, BestFitMax = 28,
        }),
        Controls.Area("Buttons", {48, 254, 584, 66}) {
            GridLayoutGroup {CellSize = {270, 66}, Spacing = {36, 0}, ChildAlignment = "MiddleCenter"},
            Controls.Button("Cancel", {0, 0, 270, 66}, "", Controls.Quiet),
            Controls.Button("OK", {0, 0, 270, 66}, "") {Controls.Picture("Icon", {24, 20, 26, 26}, "Tick")},
        },
        Controls.Close {612, 20, 48, 48},
    },
    -- In place of all buttons.
    Controls.Whole "Anywhere" {
        Image {Color = "#00000000"}, Button {Transition = "None"}, AutoAdjustAllScreen {Align = "LEFT_AND_RIGHT"},
        Object "More" {
            RectTransform {AnchoredPosition = {0, -150}, SizeDelta = {80, 60}},
            Text {Text = "▼", FontSize = 40, Color = Controls.Green, Alignment = "MiddleCenter", RaycastTarget = false},
        },
    },
}
