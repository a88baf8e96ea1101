-- Darkens the screen but for the button that the player should press now, and points at that. lua/Story/Guide.lua says which one it is.
local Controls = require "parts/Controls"

local Dark = "#2b3a2cc0"

return Controls.Whole "UI_Guide_Panel" {
    SortingLayerController {fixedPanelId = 3},  -- over all pages
    TutorialHelper {m_hollowMask = "Mask", m_transProxy = "Hole", m_arrowParent = "Arrow", m_arrowOffset = {60, 60}},
    Controls.Whole "Cover" {
        Active = false, Controls.FadesIn(0.3),
        Controls.Whole "Mask" {VantorEngine.UI.HollowOutMask {Color = Dark}, AutoAdjustAllScreen {Align = "LEFT_AND_RIGHT"}},
        Object "Hole" {RectTransform, Controls.Whole "Corners" {Image {Sprite = "ui/meadow/Hole", Type = "Sliced", Color = Dark, RaycastTarget = false}}},
        Object "Arrow" {
            RectTransform {SizeDelta = {0, 0}},
            Object "Picture" {
                RectTransform {SizeDelta = {90, 90}}, Image {Sprite = "ui/meadow/Here", RaycastTarget = false},
                Motiva.uTweenLocalPosition {from = {0, 0, 0}, to = {0, 22, 0}, duration = 0.45, style = "PingPong"},
            },
        },
    },
}
