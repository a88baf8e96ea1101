-- The screen between one place and another. lua/UI_Loading_Panel.lua shows how much is loaded.
local Controls = require "parts/Controls"

return Controls.Screen("UI_Loading_Panel", 2) {
    UI_Loading_Update,
    Animation {Clips = {"resources/UIPrefab/Rock"}, PlaysAutomatically = true},
    Controls.Whole "Sky" {Image {Color = "#9fd4e8"}, AutoAdjustAllScreen {Align = "LEFT_AND_RIGHT"}},
    Controls.Below("Hill", 130, {2000, 300}, Image {Sprite = "Hill", RaycastTarget = false}),
    Object "Egg" {
        RectTransform {AnchorMin = {0.5, 0}, AnchorMax = {0.5, 0}, Pivot = {0.5, 0.06}, AnchoredPosition = {0, 246}, SizeDelta = {210, 210}},
        Image {Sprite = "resources/UIPrefab/Egg", RaycastTarget = false},
    },
    Controls.Line("Status", 90, 111), Controls.Progress("Progress", 46),
}
