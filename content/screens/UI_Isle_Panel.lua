-- The panel over the isle: who is there, and pointers to those who are out of view.
local Controls = require "parts/Controls"

return Controls.Whole "UI_Isle_Panel" {
    Controls.FadesIn(0.2), UIIsleCtrl {_pointerParent = "Pointers", _pointerPrefab = "screens/WayMark", _cellScroll = "List"},
    -- Pointers stand on the edge of the rectangle "Border", clear of the list and the buttons at the edges of the screen.
    -- lua/Places/Isle.lua gives the collider the size of the rectangle.
    Controls.Whole "Screen" {
        AutoAdjustAllScreen {Align = "LEFT_AND_RIGHT"},
        Object "Border" {
            Layer = "UI", RectTransform {AnchorMin = {0, 0}, AnchorMax = {1, 1}, AnchoredPosition = {70, -36}, SizeDelta = {-292, -232}}, BoxCollider2D,
        },
    },
    Controls.Whole "Pointers",
    Object "List" {
        RectTransform {AnchorMin = {0, 0}, AnchorMax = {0, 1}, Pivot = {0, 0.5}, AnchoredPosition = {36, -57}, SizeDelta = {118, -162}},
        AutoAdjustAllScreen {Align = "LEFT"}, RectMask, BlockingGraphic, ScrollRect {Content = "Cells", Horizontal = false},
        Object "Cells" {
            RectTransform {AnchorMin = {0, 1}, AnchorMax = {0, 1}, Pivot = {0, 1}, SizeDelta = {118, 0}},
            GridLayoutGroup {CellSize = {118, 122}, Spacing = {0, 12}}, PrefabHelper {prefabObj = "screens/Walker", hasGrid = true},
        },
    },
    -- Seen while there are more people below.
    Object "More" {
        Active = false, RectTransform {AnchorMin = {0, 0}, AnchorMax = {0, 0}, AnchoredPosition = {95, 30}, SizeDelta = {44, 44}}, AutoAdjustAllScreen {Align = "LEFT"},
        Image {Sprite = "resources/Shapes/Disc", Color = Controls.Sun, RaycastTarget = false},
        Controls.Whole "Sign" {Text {Text = "▼", FontSize = 24, Color = Controls.Ink, Alignment = "MiddleCenter", RaycastTarget = false}},
    },
    Controls.KeyCursor(),
}
