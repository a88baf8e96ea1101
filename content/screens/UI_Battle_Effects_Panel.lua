-- The panel on which skills show effects. The client puts the effects below the node "Node_EffectsParent", which it finds by its name.
local Controls = require "parts/Controls"

return Controls.Whole "UI_Battle_Effects_Panel" {
    Object "Node_EffectsParent" {RectTransform {SizeDelta = {0, 0}}},
    Controls.Whole "Night" {Active = false, Image {Color = "#000000", RaycastTarget = false}, AutoAdjustAllScreen {Align = "LEFT_AND_RIGHT"}},
}
