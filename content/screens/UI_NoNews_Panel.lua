-- Says over the login screen that there is no news, and disappears by itself. lua/UICtrlManager.lua shows it.
local Controls = require "parts/Controls"

return Controls.Whole "UI_NoNews_Panel" {
    Object "Bar" {
        RectTransform {AnchoredPosition = {0, 60}, SizeDelta = {760, 90}},
        Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = "#fffaf0f0", RaycastTarget = false},
        Shadow {EffectColor = "#3f5a2f60", EffectDistance = {0, -5}},
        Animation {Clips = {"ui/login/ComeAndGo"}, PlaysAutomatically = true},
        UI_MessageInfo_Update {m_ani = "Bar"},
        Controls.Label("Text", {20, 0, 720, 90}, 1214, 32, {Style = "Bold", Alignment = "MiddleCenter"}),
    },
}
