-- A page over the login screen that asks for one line of text. It stands high, since a phone's keyboard takes the lower
-- half. Scripts and templates refer to "Title", "Tips", "Field", "Quiet" and "Go" by these names.
local Controls = require "parts/Controls"
local Finger, Ink = Controls.Finger, Controls.Ink
-- Enter and Escape are enough: arrow keys would lead to the login.
local Stays = {Navigation = {Mode = "None"}}

return function(name, texts)
    return Controls.Screen(name, 1) {
        Controls.FadesIn(0.2),
        BackKey {Buttons = {"Quiet"}},
        Controls.Whole "Shade" {
            Image {Color = "#1d1a26a0"}, Button {Transition = "None", Navigation = {Mode = "None"}},
            AutoAdjustAllScreen {Align = "LEFT_AND_RIGHT"},
        },
        Object "Page" {
            RectTransform {AnchoredPosition = {0, 60}, SizeDelta = {820, 440}},
            Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Controls.Paper},
            Shadow {EffectColor = "#1d1a2680", EffectDistance = {0, -8}},
            Controls.Label("Title", {40, texts.Tips and 32 or 60, 740, 56}, texts.Title, 38, {Style = "Bold", Alignment = "MiddleCenter"}),
            Controls.Label("Tips", {40, 96, 740, 44}, texts.Tips or "", 26, {Alignment = "MiddleCenter"}),
            Controls.Frame("Field", {110, 164, 600, Finger}, Controls.Shade) {
                InputField {Colors = Controls.States, TextComponent = "Text", Placeholder = "Nothing", CharacterLimit = texts.Limit} (Stays),
                Controls.Label("Text", {24, 0, 552, Finger}, "", 34, {Style = "Bold"}),
                Controls.Label("Nothing", {24, 0, 552, Finger}, texts.Nothing, 30, {Color = Ink .. "80"}),
            },
            Controls.Button("Quiet", {40, 312, 352, Finger}, 117, Controls.Quiet, Stays),
            Controls.Button("Go", {428, 312, 352, Finger}, texts.Go, nil, Stays),
        },
    }
end
