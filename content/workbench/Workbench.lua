-- For developers: the controls that no screen of this game needs, to touch and to copy. tools/Workbench.lua opens it.
local Controls = require "parts/Controls"
local show, tips = require "parts/Bench" ()
local Finger, Ink, Paper, Shade, Green, Sun = Controls.Finger, Controls.Ink, Controls.Paper, Controls.Shade, Controls.Green, Controls.Sun
local Round = "resources/Shapes/Round"

local function picture(name, place, sprite, look)
    return Controls.Middle(name, place) {Image {Sprite = sprite, PreservesAspect = true, RaycastTarget = false} (look or {})}
end

-- A find beside the slot. A touch on it puts its picture into the slot.
local function find(name, x, color)
    return Controls.Frame(name .. " place", {x, 43, Finger, Finger}, Paper) {
        Button {Colors = Controls.States, OnClick = {
            {Target = "Slot", Method = "changeContent", What = "Object", Other = name}, {Target = "Slot", Method = "onChoosed", What = "Nothing"},
        }},
        picture(name, {15, 15, 60, 60}, "finds/" .. name, {Color = color}),
    }
end

local finds = {
    {"Leaf", "#6fb557"}, {"Shell", "#f0a35a"}, {"Flower", "#ff9db5"}, {"Acorn", "#d9995c"}, {"Clover", "#8fc95a"}, {"Crystal", "#86c8ff"},
    {"Berries", "#f0705f"}, {"Feather", "#c9a6ff"}, {"Mushroom", "#ffb92e"},
}

return Controls.Page("Workbench", {
    Controls.Label("Title", {32, 20, 300, Finger}, "Workbench", 36, {Style = "Bold"}), Controls.Arrow("More", 330, 20, "▶"),
    Clock, Controls.Label("Place", {700, 5, 460, 120}, "", 16, {Alignment = "MiddleRight"}), UI_TestFull_Panel {Text_Desc = "Place", Button_Close = "Close"},

    show("VantorEngine.UI.SpriteButton", Controls.Frame("Open", {56, 4, 190, 160}, Paper) {
        VantorEngine.UI.SpriteButton {
            Colors = Controls.States, _otherSprites = {{Image = "Letter", State = {Pressed = "ui/meadow/OpenLetter"}}},
        },
        picture("Letter", {35, 20, 120, 120}, "ui/meadow/Letter"),
    }),
    show("Motiva.uPlayTween", {
        Controls.Area("Walk", {0, 0, 302, 176}) {BlockingGraphic, Motiva.uPlayTween {tweenTarget = "Pip", playDirection = "Toggle"}},
        picture("Pip", {16, 92, 76, 76}, "ui/login/Sproutling") {
            Motiva.uTweenPath {Enabled = false, path = {{54, -130, 0}, {118, -46, 0}, {180, -130, 0}, {248, -46, 0}}, duration = 1.2},
        },
    }),
    show("Motiva.ToggleActiveObjects", {
        Controls.Frame("Sky", {11, 4, 280, 160}, "#9fd4e8") {
            Toggle {Colors = Controls.States, IsOn = true}, Motiva.ToggleActiveObjects {actives = {"Day"}, inactives = {"Night"}},
            Controls.Whole "Day" {Controls.Disc("Sun", {96, 36, 88, 88}, Sun)},
            Controls.Whole "Night" {
                Image {Sprite = Round, Type = "Sliced", Color = "#39436e", RaycastTarget = false},
                Controls.Disc("Moon", {96, 36, 88, 88}, "#f5efd6"), Controls.Disc("Shadow", {120, 26, 80, 80}, "#39436e"),
            },
        },
    }),
    show("UI_Item_Container", {
        find("Acorn", 6, "#d9995c"), find("Shell", 106, "#f0a35a"),
        Controls.Area("Slot", {206, 43, Finger, Finger}) {UI_Item_Container {BottomImage = "Plate", TopMarkImage = "Ring"}},
        Controls.Middle("Plate", {206, 43, Finger, Finger}) {Image {Sprite = Round, Type = "Sliced", Color = "#d8c7a6", RaycastTarget = false}},
        picture("Key", {221, 58, 60, 60}, "finds/Key", {Color = "#d9a05c"}),
        Controls.Middle("Ring", {206, 43, Finger, Finger}) {
            Controls.Disc("Dot", {60, 4, 26, 26}, Green),
        },
    }),

    show("UILevelScrollView", Controls.Frame("Levels", {11, 0, 280, 176}, Paper) {
        ScrollRect {Content = "Rows", Viewport = "View", VerticalBar = "Bar", Horizontal = false}, UILevelScrollView,
        UIWarpContent {
            scrollRect = "Levels", content = "Rows", goItemPrefab = "workbench/Level", arrangement = "Vertical", cellWidth = 236, cellHeight = 72,
            cellHeightSpace = 8, viewCount = 4,
        },
        Controls.Area("View", {10, 8, 236, 160}) {RectMask, Controls.Area("Rows", {0, 0, 236, 0})},
        Controls.Bar("Bar", {256, 12, 12, 152}),
    }),
    show("BottomScrollViewLayout", Controls.Area("Strip", {0, 0, 302, 176}) {
        BlockingGraphic, RectMask, ScrollRect {Content = "Finds", Vertical = false}, BottomScrollViewLayout {scrollRect = "Strip", anchorObject = "Middle"},
        Controls.Area("Finds", {0, 0, 100 * #finds, 176}) {
            Repeat(#finds, function(i) return picture(finds[i][1], {100 * i - 100, 30, 100, 100}, "finds/" .. finds[i][1], {Color = finds[i][2]}) end),
        },
        Object "Middle" {RectTransform {SizeDelta = {0, 0}}},
    }),
    show("AutoLayoutGridView", Controls.Area("Grid", {7, 0, 288, 172}) {
        GridLayoutGroup, AutoLayoutGridView {col = 4, row = 2},
        Repeat(8, function(i)
            return Object("Cell " .. i) {
                RectTransform, Controls.Whole("Tile", 4) {Image {Sprite = Round, Type = "Sliced", Color = i % 3 == 1 and Green or Paper, RaycastTarget = false}},
            }
        end),
    }),
    show("UIImageMirror", {
        -- A picture of one leaf, mirrored to four. RectFixedScale makes the rectangle square.
        Controls.Middle("Leaves", {67, 0, 168, 168}) {
            Image {Sprite = "finds/Leaf", Color = Green, RaycastTarget = false}, UIImageMirror {_direction = "Quater"}, RectFixedScale {StandSize = {1, 1}},
        },
    }),

    tips,
})
