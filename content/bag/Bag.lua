-- The player's bag. lua/Pages/Bag.lua fills it.
local Controls = require "parts/Controls"
local Finger, Shade = Controls.Finger, Controls.Shade

return Controls.Page("Bag", {
    Controls.Head("ui/meadow/Bag", 121, 400),
    Controls.Label("Count", {562, 20, 286, Finger}, "", 30, {Alignment = "MiddleRight"}),
    Controls.Frame("List", {24, 122, 838, 568}, Shade) {
        ScrollRect {Content = "Cells", Viewport = "View", VerticalBar = "Bar", Horizontal = false},
        UIWarpContent {
            scrollRect = "List", content = "Cells", goItemPrefab = "bag/Cell",
            arrangement = "Vertical", maxPerLine = 7, cellWidth = 100, cellHeight = 100, cellWidthSpace = 8, cellHeightSpace = 8,
            viewCount = 7, visibleCount = 35,
        },
        Controls.Area("View", {14, 10, 748, 548}) {
            RectMask,
            Controls.Area("Cells", {0, 0, 748, 0}),
        },
        Controls.FastBar("Bar", {794, 55, 12, 458}),
    },

    -- The chosen find, and below it the kinds to choose from
    Controls.Frame("Stage", {886, 122, 384, 290}, "#cfe8f0") {
        Controls.Whole "Find" {
            Object "Picture" {RectTransform {AnchoredPosition = {0, 42}, SizeDelta = {160, 160}}, Image {PreservesAspect = true, RaycastTarget = false}},
            Controls.Label("Name", {12, 194, 360, 44}, "", 30, {Style = "Bold", Alignment = "MiddleCenter", BestFit = true, BestFitMin = 18, BestFitMax = 30}),
            Controls.Label("Number", {12, 238, 360, 36}, "", 24, {Alignment = "MiddleCenter"}),
        },
    },
    Controls.Area("Kinds", {886, 420, 384, 3 * Finger}) {
        ToggleGroup {AllowsNone = true}, GridLayoutGroup {CellSize = {96, Finger}}, PrefabHelper {prefabObj = "bag/Kind"},
    },
})
