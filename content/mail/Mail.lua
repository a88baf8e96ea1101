-- The page with the player's letters, grouped by the kind of sender, and the open letter. lua/Pages/Mail.lua fills it.
local Controls = require "parts/Controls"
local Finger, Paper, Shade = Controls.Finger, Controls.Paper, Controls.Shade

-- picture makes an image without a frame; gift makes a frame with the picture of a find that came with the letter.
local function picture(name, size, look)
    return Object(name) {RectTransform {SizeDelta = {size, size}}, Image {PreservesAspect = true, RaycastTarget = false} (look or {})}
end
local function gift(i)
    return Controls.Area("Gift " .. i, {30 + (i - 1) * 118, 20, 104, 104}) {
        Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Shade, RaycastTarget = false},
        picture("Picture", 76),
    }
end

-- Lets a find fly from the letter into the bag.
local function flight(i)
    return Object("Flight " .. i) {
        Active = false,
        RectTransform {AnchorMin = {0, 1}, AnchorMax = {0, 1}, AnchoredPosition = {618 + (i - 1) * 118, -594}, SizeDelta = {0, 0}},
        EffectPlayer {holdEffect = "Hold", moveEffect = "Move", highlightEffect = "Shine", intervalTrans = "Way", toTrans = "To bag/Middle"},
        Animator {Controller = "mail/Lift", Enabled = false},
        picture("Hold", 120, {Sprite = "resources/Shapes/Disc", Color = "#ffcf5c80"}),
        picture("Image_Icon", 76),
        Object "Move" {RectTransform {SizeDelta = {0, 0}}, picture("Picture", 76)},
        Object "Shine" {
            RectTransform {SizeDelta = {0, 0}}, DelayTimeRemove, SortingLayerController {layerSettingType = "Effect", orderOpValue = 1},
            Object "Stars" {Layer = "UI", ParticleSystem {
                SharedMaterials = {"effects/Star"}, Loop = false, Rate = 0, Bursts = {{Time = 0, Count = 9}}, Shape = "Sphere", ShapeSize = 10,
                LifeTime = {0.3, 0.4}, Speed = {150, 320}, Size = {16, 30}, SizeOverLife = {{0, 0.4}, {0.3, 1}, {1, 0}},
                Colors = {"#ffd23f", "#ff9ec7"},
            }},
        },
    }
end

return Controls.Page("Mail", {
    Controls.Head("ui/meadow/Letter", 122, 366),
    Controls.Frame("Next", {518, 32, 420, 66}, Shade) {
        Controls.Label("Words", {24, 0, 270, 66}, 125, 26, {BestFit = true, BestFitMin = 16, BestFitMax = 26}),
        Controls.Label("Time", {296, 0, 100, 66}, "", 30, {Style = "Bold", Alignment = "MiddleRight"}) {CountDownTimer {timeFormat = "SecondMinute"}},
    },

    Controls.Frame("List", {24, 122, 470, 568}, Shade) {
        ScrollRect {Content = "Rows", Viewport = "View", VerticalBar = "Bar", Horizontal = false},
        UIGroupWarpContent {
            scrollRect = "List", content = "Rows", goHeaderPrefab = "mail/Sender", goItemPrefab = "mail/Row",
            headerHeight = Finger, cellHeight = Finger, heightSpace = 10, viewPixel = 548,
        },
        Controls.Area("View", {10, 10, 430, 548}) {
            RectMask,
            Controls.Area("Rows", {0, 0, 430, 0}),
        },
        Controls.Bar("Bar", {448, 14, 12, 540}),
    },

    Controls.Frame("Table", {518, 122, 752, 568}, Shade) {
        Controls.Picture("Nothing", {276, 184, 200, 200}, "ui/meadow/OpenLetter"),
        Controls.Area("Letter", {18, 14, 716, 536}) {
            CanvasGroup,
            Controls.Whole "Sheet" {
                Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = "#fffdf8"}, Shadow {EffectColor = "#54463a30", EffectDistance = {0, -5}},
            },
            Controls.Picture("Face", {28, 24, 84, 84}),
            Controls.Label("Sender", {132, 24, 556, 84}, "", 34, {Style = "Bold", RichText = false}),
            Controls.Area("Words", {32, 128, 652, 250}) {
                EmojiText {Material = "ui/emoji/Emoji", Color = Controls.Ink, FontSize = 30, LineSpacing = 1.15, RaycastTarget = false},
            },
            Controls.Area("Gifts", {0, 386, 716, 150}) {
                Repeat(3, gift),
                Controls.Button("Take", {404, 26, 284, Finger}, 126),
            },
        },
    },

    Controls.Area("To bag", {1072, 17, Finger, Finger}) {
        BlockingGraphic, Button {Colors = Controls.States, TargetGraphic = "Picture"},
        Object "Middle" {
            RectTransform {SizeDelta = {0, 0}},
            picture("Picture", 78, {Sprite = "ui/meadow/Bag"}),
        },
    },
    Controls.Area("Way", {1000, 300, 0, 0}),
    Repeat(3, flight),
})
