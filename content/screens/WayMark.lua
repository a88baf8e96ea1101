-- A pointer to somebody on the isle who is out of view. Its arrow points down until scripts turn it.
local Controls = require "parts/Controls"
local Finger = Controls.Finger

local function disc(size, color) return {RectTransform {SizeDelta = {size, size}}, Image {Sprite = "resources/Shapes/Disc", Color = color, RaycastTarget = false}} end

return Object "WayMark" {
    RectTransform {SizeDelta = {Finger, Finger}}, BlockingGraphic, Button {Colors = Controls.States, TargetGraphic = "Disc"}, Controls.Clicks(),
    Object "Arrow" {
        RectTransform {SizeDelta = {0, 0}},
        Object "Tip" {
            RectTransform {AnchoredPosition = {0, -36}, SizeDelta = {40, 40}}, Image {Color = Controls.Sun, RaycastTarget = false}, LocalRotation = {0, 0, 45},
        },
    },
    Object "Rim" {disc(80, Controls.Sun)}, Object "Disc" {disc(68, Controls.Paper)},
    Object "Face" {RectTransform {SizeDelta = {54, 54}}, Image {RaycastTarget = false}},
}
