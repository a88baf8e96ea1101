-- The workbench's second page: lists and texts that no screen of this game needs. tools/Workbench.lua gives them something to show.
local Controls = require "parts/Controls"
local show, tips = require "parts/Bench" ()
local Finger, Ink, Paper, Shade, Green, Sun = Controls.Finger, Controls.Ink, Controls.Paper, Controls.Shade, Controls.Green, Controls.Sun

-- A card with a number, which scripts write.
local function card(name, place)
    return Controls.Middle(name, place) {
        Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Paper},
        Controls.Whole "Text" {Text {FontSize = 32, Style = "Bold", Color = Ink, Alignment = "MiddleCenter", RaycastTarget = false}},
    }
end

return Controls.Page("Lists", {
    Controls.Label("Title", {32, 20, 300, Finger}, "Workbench", 36, {Style = "Bold"}), Controls.Arrow("More", 330, 20, "◀"),

    -- Card 1 is on the right, and card 5 on the left: both are out of view.
    show("EnhancedScrollView2D", Controls.Area("Row", {0, 0, 302, 176}) {
        BlockingGraphic, RectMask, ReScrollRect {Content = "Cards"},
        Controls.Area("Cards", {0, 0, 302, 176}) {
            EnhancedScrollView2D {scrollRect = "Row", m_dirType = "Horizontal", selectIndex = 1},
            card("Card 1", {312, 48, 80, 80}), card("Card 2", {216, 48, 80, 80}), card("Card 3", {96, 18, 110, 140}),
            card("Card 4", {6, 48, 80, 80}), card("Card 5", {-90, 48, 80, 80}),
        },
    }),
    -- The ring's middle lies below the view.
    show("UIRingWrapContent", Controls.Area("Ring", {0, 0, 302, 176}) {
        BlockingGraphic, RectMask,
        UIRingWrapContent {
            m_Content = "Middle", m_Viewport = "Hub", m_ItemPrefab = "workbench/Card", m_Radius = 260, m_StartAngle = 112, m_OneItemAngle = 15, m_ViewItemNum = 5,
        },
        Object "Middle" {RectTransform {AnchoredPosition = {0, -230}, SizeDelta = {0, 0}}},
        Object "Hub" {LocalRotation = {0, 0, -90}, RectTransform {AnchoredPosition = {0, -230}, SizeDelta = {0, 0}}},
    }),
    -- At first, card 1 is at the anchor, in the middle of the view. "Unrestricted" lets the last card come there, too.
    show("ScrollViewLayout", Controls.Area("Stops", {0, 0, 302, 176}) {
        BlockingGraphic, RectMask, ScrollRect {Content = "Cards", Vertical = false, Movement = "Unrestricted"},
        ScrollViewLayout {
            scroll = "Stops", anchorObject = "Anchor", CanLerp = true, lerpType = "Horizontal", itemPrefab = "workbench/Card", LayoutParent = "Cards",
        },
        Controls.Middle("Anchor", {141, 8, 20, 20}) {Image {Sprite = "resources/Shapes/Disc", Color = Sun, RaycastTarget = false}},
        Controls.Area("Cards", {106, 0, 800, 176}) {Repeat(8, function(i) return card("Card " .. i, {(i - 1) * 100 + 5, 43, 80, 80}) end)},
    }),
    show("EffectMask", Controls.Area("Strip", {0, 0, 302, 176}) {
        BlockingGraphic, RectMask, ScrollRect {Content = "Finds", Vertical = false},
        Controls.Area("Finds", {0, 0, 650, 176}) {
            Repeat(5, function(i)
                return Controls.Picture("Find " .. i, {(i - 1) * 130 + 10, 33, 110, 110}, "finds/Crystal") {
                    -- EffectMask scales the sparks, whose sizes are for an icon of 130 units. They are drawn in front of the page.
                    EffectMask, SortingLayerController {layerSettingType = "Effect", orderOpValue = 1},
                    Object "Sparks" {Layer = "UI", LocalPosition = {55, -55, 0}, ParticleSystem {
                        SharedMaterials = {"effects/Star"}, Shape = "Sphere", ShapeSize = 20, Rate = 12, LifeTime = {0.5, 0.9}, Speed = {40, 90},
                        Size = {12, 24}, SizeOverLife = {{0, 0}, {0.3, 1}, {1, 0}}, Colors = {"#ffd23f", "#ff9ec7"},
                    }},
                }
            end),
        },
    }),

    show("UIReplaceDisplayItem", {
        Controls.Button("Win", {6, 43, 130, Finger}, "Win", nil, {OnClick = {{Target = "Won", Method = "AddOne", What = "Nothing"}}}),
        Controls.Area("Won", {156, 0, 140, 176}) {
            GridLayoutGroup {CellSize = {140, 56}, Spacing = {0, 4}}, UIReplaceDisplayItem {Prefab = "workbench/Card", MaxCount = 3, RemainSeconds = 4, MinSeconds = 0.5},
        },
    }),
    show("SmoothTranslateSortObj", Controls.Middle("Hand", {0, 0, 302, 176}) {
        SmoothTranslateSortObj {m_cardOffset = -108, m_cardWidth = 72},
        Repeat(4, function(i)
            return Object("Card " .. i) {
                RectTransform {AnchoredPosition = {72 * i - 180, 0}, SizeDelta = {66, 110}},
                Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = i % 2 == 0 and Green or Sun}, Button {Colors = Controls.States},
            }
        end),
    }),
    show("ShrinkText", Controls.Frame("Bubble", {6, 8, 290, 160}, Paper) {
        Controls.Area("Words", {16, 10, 258, 140}) {
            ShrinkText {
                FontSize = 40, BestFit = true, BestFitMin = 14, BestFitMax = 40, Color = Ink, Alignment = "MiddleCenter", RaycastTarget = false,
                Text = "However much there is to say, all of it can be read, since the letters get smaller.",
            },
        },
    }),
    show("ResetWidth", {
        Controls.Frame("Bubble", {6, 20, 100, 60}, Green) {
            ResetWidth {m_IsMutil = true, m_Offset = 40, m_High = 60},
            Object "Words" {RectTransform {SizeDelta = {250, 60}}, Text {Text = "Short", FontSize = 28, Color = Paper, Alignment = "MiddleCenter", RaycastTarget = false}},
        },
        Controls.Frame("Other bubble", {6, 96, 100, 60}, Green) {
            ResetWidth {m_IsMutil = true, m_Offset = 40, m_High = 60},
            Object "Words" {RectTransform {SizeDelta = {250, 60}}, Text {Text = "Not so short", FontSize = 28, Color = Paper, Alignment = "MiddleCenter", RaycastTarget = false}},
        },
    }),

    tips,
})
