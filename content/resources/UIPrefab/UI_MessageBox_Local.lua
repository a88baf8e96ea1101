-- The message box. It is built in, since it may be needed before there are packs.
local Controls = require "parts/Controls"
local Finger = Controls.Finger
-- Enter and Escape are enough: arrow keys would lead to what the box covers.
local Stays = {Navigation = {Mode = "None"}}

return Controls.Screen("UI_MessageBox_Local", 5) {
    UI_MessageBox_Update {
        node_dialog = "Dialog", btn_bg = "Anywhere", btn_close = "Close",
        btn_ok = "OK", text_btn_ok = "OK/Caption", image_btn_icon_obj = "OK/Icon", image_btn_icon = "OK/Icon",
        btn_cancel = "Cancel", text_btn_cancel = "Cancel/Caption",
        text_title_obj = "Title", text_title = "Title", text_content = "View/Content",
    },
    BackKey {Buttons = {"Cancel", "OK", "Anywhere"}},
    Controls.Whole "Shade" {Image {Color = "#1d1a26d0"}, AutoAdjustAllScreen {Align = "LEFT_AND_RIGHT"}},
    Object "Dialog" {
        RectTransform {AnchoredPosition = {0, -56}, SizeDelta = {820, 440}},
        Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Controls.Paper},
        Shadow {EffectColor = "#1d1a2680", EffectDistance = {0, -8}},
        Animation {Clips = {"Rock"}, PlaysAutomatically = true},
        Object "Egg" {
            RectTransform {AnchorMin = {0.5, 1}, AnchorMax = {0.5, 1}, Pivot = {0.5, 0.06}, AnchoredPosition = {0, -62}, SizeDelta = {170, 170}},
            Image {Sprite = "Egg", RaycastTarget = false},
        },
        Controls.Label("Title", {48, 20, 240, 44}, "", 28, {Style = "Bold"}),
        -- A text that doesn't fit even in the smallest size scrolls. The view then ends in the middle of a line, so that players notice.
        Controls.Area("View", {40, 84, 740, 212}) {
            BlockingGraphic, RectMask, ScrollRect {Content = "Content", Horizontal = false},
            Controls.Label("Content", {0, 0, 740, 212}, "", 20, {Alignment = "MiddleCenter", BestFit = true, BestFitMin = 20, BestFitMax = 36}),
        },
        Controls.Area("Buttons", {40, 312, 740, Finger}) {
            GridLayoutGroup {CellSize = {352, Finger}, Spacing = {36, 0}, Alignment = "MiddleCenter"},
            Controls.Button("Cancel", {0, 0, 352, Finger}, "", Controls.Quiet, Stays),
            Controls.Button("OK", {0, 0, 352, Finger}, "", nil, Stays) {Controls.Picture("Icon", {28, 28, 34, 34}, "Tick")},
        },
        Controls.Close(766, 54),
    },
    -- Takes the place of all buttons: a touch anywhere goes on.
    Controls.Whole "Anywhere" {
        BlockingGraphic, Button {Transition = "None"} (Stays), AutoAdjustAllScreen {Align = "LEFT_AND_RIGHT"},
        Object "More" {
            RectTransform {AnchoredPosition = {0, -170}, SizeDelta = {80, 60}},
            Text {Text = "▼", FontSize = 48, Color = Controls.Green, Alignment = "MiddleCenter", RaycastTarget = false},
        },
    },
}
