-- The monster book: a list, the chosen monster, and what can be changed about it. lua/Pages/MonsterBook.lua is its script.
local Controls = require "parts/Controls"
local Finger, Ink, Paper, Shade, Green = Controls.Finger, Controls.Ink, Controls.Paper, Controls.Shade, Controls.Green

local colors = {
    "#ffffff", "#ffc07a", "#ff9db5", "#c9a6ff", "#86c8ff", "#ffe873", "#7fe8c0", "#ff8a6b", "#c3e57c", "#e2b98f", "#a9bccb", "#f0a3ec",
}
local stage = {392, 224, 470, 466}

return Controls.Page("Book", {
    Controls.Head("ui/meadow/Book", 101, 256),

    -- The kind of monsters that the list shows, and the list
    Controls.Frame("Kinds", {392, 20, 344, Finger}, Shade) {
        Dropdown {Colors = Controls.States, Caption = "Chosen", Template = "Choices"},
        Controls.Label("Chosen", {20, 0, 270, Finger}, "", 28),
        Controls.Label("Arrow", {298, 0, 30, Finger}, "▼", 30),
        -- As high as the screen allows. Of a longer list, half a line at the edge says that there is more.
        Controls.Frame("Choices", {0, Finger + 4, 344, 6.5 * Finger}, Paper) {
            Shadow {EffectColor = "#54463a60", EffectDistance = {0, -4}}, RectMask, ScrollRect {Content = "All", Horizontal = false},
            Controls.Area("All", {0, 0, 344, Finger}) {
                Controls.Frame("Choice", {0, 0, 344, Finger}, Paper) {
                    DropdownItem {Colors = Controls.States, Caption = "Caption", Mark = "Tick"},
                    Controls.Label("Caption", {20, 0, 270, Finger}, "", 28),
                    Controls.Label("Tick", {298, 0, 30, Finger}, "•", 32),
                },
            },
        },
    },
    Controls.Frame("List", {24, 122, 344, 568}, Shade) {
        ScrollRect {Content = "Rows", Viewport = "View", VerticalBar = "Bar", Horizontal = false},
        UIWarpContent {
            scrollRect = "List", content = "Rows", goItemPrefab = "book/Row",
            arrangement = "Vertical", cellWidth = 304, cellHeight = 96, cellHeightSpace = 10, viewCount = 7, visibleCount = 5,
        },
        Controls.Area("View", {10, 10, 304, 548}) {
            RectMask,
            Controls.Area("Rows", {0, 0, 304, 0}),
        },
        Controls.Bar("Bar", {322, 14, 12, 540}),
    },

    -- The chosen monster
    Controls.Stage("Stage", stage, Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = "#cfe8f0", RaycastTarget = false}),
    Controls.Area("Closer", {772, 224, Controls.Finger, Controls.Finger}) {
        BlockingGraphic, Button {Colors = Controls.States, TargetGraphic = "Glass"},
        Controls.Picture("Glass", {17, 17, 56, 56}, "book/Glass"),
    },
    -- High up, since a phone's keyboard takes the lower half
    Controls.Frame("Name", {392, 122, 470, Finger}, Shade) {
        ReInputField {Colors = Controls.States, TextComponent = "Text", Placeholder = "Nameless"}, UICharLimit,
        Controls.Label("Text", {20, 0, 430, Finger}, "", 34, {Style = "Bold", Alignment = "MiddleCenter"}),
        Controls.Label("Nameless", {20, 0, 430, Finger}, 103, 30, {Color = "#54463a80", Alignment = "MiddleCenter"}),
    },

    -- What the chosen monster is like
    Controls.Area("Tabs", {886, 122, 384, Finger}) {
        TabNavigator {_Selectable = {"Looks", "Nature"}, FirstSelect = "Looks"},
        Controls.Tab("Looks", {0, 0, 186, Finger}, 153, "What it looks like"), Controls.Tab("Nature", {198, 0, 186, Finger}, 154, "How it is"),
    },
    Controls.Area("What it looks like", {886, 226, 384, 360}) {
        Controls.Area("Colors", {0, 4, 3 * 98, 2 * Finger}) {
            BlockingGraphic, RectMask, ToggleGroup, ScrollRect {Content = "All", VerticalBar = "Bar", Horizontal = false},
            UI_ScrollerCtrl {button_U = "Up", button_D = "Down", obj_Content = "All", move_offset = 2 * Finger},
            Controls.Area("All", {0, 0, 3 * 98, #colors / 3 * Finger}) {
                GridLayoutGroup {CellSize = {98, Finger}},
                Repeat(#colors, function(i)
                    return Object("Color " .. i) {
                        BlockingGraphic, Toggle {Colors = Controls.States, TargetGraphic = "Disc", Mark = "Mark", Group = "Colors"},
                        Controls.Disc("Disc", {11, 7, 76, 76}, colors[i]) {
                            Shadow {EffectColor = "#54463a50", EffectDistance = {0, -3}},
                            Controls.Disc("Mark", {25, 25, 26, 26}, Ink),
                        },
                    }
                end),
            },
            -- An invisible scroll bar, which lets the arrows appear and disappear: see UI_ScrollerCtrl.
            Controls.Area("Bar", {0, 0, 0, 100}) {Scrollbar {Direction = "BottomToTop", Navigation = {Mode = "None"}}},
        },
        Controls.Arrow("Up", 294, 4, "▲") {Active = false, Controls.Clicks()},
        Controls.Arrow("Down", 294, 4 + Finger, "▼") {Controls.Clicks()},
        Controls.Slider("Size", {0, 230, 384, Finger}, 105),
    },
    Controls.Area("How it is", {886, 226, 384, 360}) {
        Active = false,
        Controls.Slider("Mood", {0, 40, 384, Finger}, 104) {
            Motiva.uSliderColors {target = "Fill", colors = {"#86c8ff", Green, "#ffb92e"}},
        },
        Controls.Tick("Jumps", {0, 230, 384, Finger}, 106),
    },
    Controls.Button("Jump", {886, 600, 384, Finger}, 107),
}, stage)
