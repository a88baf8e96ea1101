-- Wherever the player walks about: a joystick below the left thumb, which is seen while it is held.
local Controls = require "parts/Controls"

local function picture(name, size, more)
    return Object(name) {RectTransform {SizeDelta = size} (more or {}), Image {Sprite = "ui/town/" .. name, RaycastTarget = false}}
end

return Controls.Whole "UI_Joystick_Panel" {
    -- Shows players where the joystick is, until they have used it
    Object "Rest" {
        Active = false,
        RectTransform {AnchorMin = {0, 0}, AnchorMax = {0, 0}, AnchoredPosition = {180, 180}, SizeDelta = {0, 0}},
        AutoAdjustAllScreen {Align = "LEFT"}, CanvasGroup {Alpha = 0.6}, picture("Base", {240, 240}), picture("Stick", {110, 110}),
    },
    Object "Joystick" {
        RectTransform {AnchorMin = {0, 0}, AnchorMax = {0.4, 0.8}, SizeDelta = {0, 0}},
        UI_Joystick_Ctrl {Image_Bg = "Base", Image_Fg = "Stick", Image_Point = "Pointer"}, JoystickSteering,
        picture("Base", {240, 240}) {picture("Pointer", {0, 40}, {Pivot = {1, 0.5}}), picture("Stick", {110, 110})},
    },
}
