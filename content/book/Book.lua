-- The monster book: a list, the chosen monster, and what can be changed about it. lua/MonsterBook.lua gives it life.
local Controls = require "parts/Controls"
local Ink, Paper, Shade, Green = Controls.Ink, Controls.Paper, Controls.Shade, Controls.Green

local colors = {"#ffffff", "#ffc07a", "#ff9db5", "#c9a6ff", "#86c8ff", "#ffe873", "#7fe8c0", "#ff8a6b"}

local function rises(height)
    return Motiva.uTweenLocalPosition {from = {0, height - 90, 0}, to = {0, height, 0}, duration = 0.3, method = "easeOutBack"}
end

return Controls.Whole "Book" {
    -- It comes by itself, and goes when the script plays this backwards.
    CanvasGroup {Alpha = 0},
    Motiva.uTweenAlpha {from = 0, to = 1, duration = 0.2},
    Controls.Whole "Twilight" {Image {Color = "#2b3a2c99"}, AutoAdjustAllScreen {Align = "LEFT_AND_RIGHT"}},
    -- The page's shadow. Only its lower edge can be seen, so only that is drawn.
    Object "Shadow" {
        RectTransform {AnchoredPosition = {0, -308}, SizeDelta = {1180, 60}},
        rises(-308),
        Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = "#2b3a2c80"},
    },
    Object "Page" {
        RectTransform {SizeDelta = {1180, 660}},
        rises(0),
        Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Paper},

        Controls.Label("Title", {32, 22, 500, 52}, "Monster book  <color=#6fb557>怪兽图鉴</color>", 34, {FontStyle = "Bold"}),
        Controls.Close {1100, 24, 48, 48},

        -- Who lives here
        Controls.Frame("Kinds", {32, 92, 320, 48}, Shade) {
            Dropdown {Colors = Controls.States, Caption = "Chosen", Template = "Choices", Entries = {{Caption = "Everyone  全部"}}},
            Controls.Label("Chosen", {18, 0, 250, 48}, "", 20),
            Controls.Label("Arrow", {280, 0, 24, 48}, "▼", 18),
            Controls.Frame("Choices", {0, 52, 320, 48}, Paper) {
                Shadow {EffectColor = "#54463a60", EffectDistance = {0, -4}},
                Controls.Frame("Choice", {0, 0, 320, 48}, Paper) {
                    DropdownItem {Colors = Controls.States, Caption = "Caption", Mark = "Tick"},
                    Controls.Label("Caption", {18, 0, 250, 48}, "", 20),
                    Controls.Label("Tick", {280, 0, 24, 48}, "•", 24),
                },
            },
        },
        Controls.Frame("List", {32, 152, 320, 476}, Shade) {
            ScrollRect {Content = "Rows", Viewport = "View", VerticalBar = "Bar", Horizontal = false},
            Controls.Area("View", {12, 12, 272, 452}) {
                RectMask2D,
                Controls.Area("Rows", {0, 0, 272, 0}) {
                    ToggleGroup,
                    GridLayoutGroup {CellSize = {272, 84}, Spacing = {0, 10}},
                },
            },
            Controls.Groove("Bar", {296, 12, 12, 452}, "#e2d3b8") {
                Scrollbar {Direction = "BottomToTop", Handle = "Grip"},
                Object "Grip" {
                    RectTransform {AnchorMin = {0, 0}, AnchorMax = {1, 1}, SizeDelta = {0, 0}},
                    Image {Sprite = "resources/Shapes/Thin", Type = "Sliced", Color = Green},
                },
            },
        },

        -- The chosen one
        Controls.Frame("Stage", {376, 92, 440, 464}, "#cfe8f0") {
            Controls.Area("Portrait", {0, 0, 440, 464}) {
                RawImage {Texture = "book/Portrait", Material = "resources/Material/UI_NoAlpha"},
                Turntable,
            },
        },
        Controls.Frame("Name", {376, 572, 440, 56}, Shade) {
            InputField {Colors = Controls.States, TextComponent = "Text", Placeholder = "Nameless", CharacterLimit = 14},
            Controls.Label("Text", {20, 0, 400, 56}, "", 26, {FontStyle = "Bold", Alignment = "MiddleCenter"}),
            Controls.Label("Nameless", {20, 0, 400, 56}, "Give me a name!", 24, {Color = "#54463a80", Alignment = "MiddleCenter"}),
        },

        -- What it is like
        Controls.Label("Color label", {840, 92, 308, 30}, "Colour", 20),
        Controls.Area("Colors", {840, 130, 308, 146}) {
            ToggleGroup,
            GridLayoutGroup {CellSize = {65, 65}, Spacing = {16, 16}},
            Repeat(#colors, function(i)
                return Object("Color " .. i) {
                    Image {Sprite = "resources/Shapes/Disc", Color = colors[i]},
                    Shadow {EffectColor = "#54463a50", EffectDistance = {0, -3}},
                    Toggle {Colors = Controls.States, Mark = "Mark", Group = "Colors"},
                    Controls.Area("Mark", {20, 20, 25, 25}) {Image {Sprite = "resources/Shapes/Disc", Color = Ink, RaycastTarget = false}},
                }
            end),
        },
        Controls.Label("Mood label", {840, 304, 308, 30}, "Calm or lively", 20),
        Controls.Slider("Mood", {840, 340, 308, 32}),
        Controls.Label("Size label", {840, 396, 308, 30}, "Small or big", 20),
        Controls.Slider("Size", {840, 432, 308, 32}),
        Controls.Frame("Jumps", {840, 498, 40, 40}, Shade) {
            Toggle {Colors = Controls.States, Mark = "Mark"},
            Controls.Area("Mark", {9, 9, 22, 22}) {Image {Sprite = "resources/Shapes/Disc", Color = Green, RaycastTarget = false}},
        },
        Controls.Label("Jumps label", {892, 498, 256, 40}, "Jumps for joy", 20),
        Controls.Button("Jump", {840, 572, 308, 52}, "Jump!"),

        Object "Cursor" {
            Active = false, RectTransform {Pivot = {1, 0.5}, SizeDelta = {30, 60}},
            Text {Text = "▶", FontSize = 36, Color = "#e8743b", Alignment = "MiddleCenter", RaycastTarget = false},
        },
    },
}
