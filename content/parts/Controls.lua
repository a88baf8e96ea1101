-- The controls of this game, all in one look. Each begins with its name and place: left, top, width and height, from the
-- upper left corner of what it stands in.
--
--     Controls.Button("Jump", {20, 20, 200, 56}, "Jump!")
local Controls = {}

local Ink, Paper, Shade, Green, Sun = "#54463a", "#fffaf0", "#efe3cd", "#6fb557", "#ffcf5c"
Controls.Ink, Controls.Paper, Controls.Shade, Controls.Green, Controls.Sun = Ink, Paper, Shade, Green, Sun
Controls.States = {Highlighted = "#dedede"}  -- so that players with a keyboard see where they are

function Controls.Area(name, place)
    return Object(name) {RectTransform {
        AnchorMin = {0, 1}, AnchorMax = {0, 1}, Pivot = {0, 1},
        AnchoredPosition = {place[1], -place[2]}, SizeDelta = {place[3], place[4]},
    }}
end

-- As large as what it stands in, less a margin.
function Controls.Whole(name, margin)
    local less = -2 * (margin or 0)
    return Object(name) {RectTransform {AnchorMin = {0, 0}, AnchorMax = {1, 1}, SizeDelta = {less, less}}}
end

function Controls.Picture(name, place, sprite)
    return Controls.Area(name, place) {Image {Sprite = sprite, PreserveAspect = true, RaycastTarget = false}}
end

function Controls.Frame(name, place, color)
    return Controls.Area(name, place) {Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = color}}
end

function Controls.Groove(name, place, color)
    return Controls.Area(name, place) {Image {Sprite = "resources/Shapes/Thin", Type = "Sliced", Color = color}}
end

function Controls.Label(name, place, text, size, look)
    return Controls.Area(name, place) {
        Text {Text = text, FontSize = size, Color = Ink, Alignment = "MiddleLeft", RaycastTarget = false} (look or {}),
    }
end

-- The second look is for the choice that changes nothing.
local main = {Color = Green, Edge = "#3f7a2f", Caption = Paper}
Controls.Quiet = {Color = Shade, Edge = "#bfae90", Caption = Ink}

function Controls.Button(name, place, text, look)
    look = look or main
    return Controls.Frame(name, place, look.Color) {
        Shadow {EffectColor = look.Edge, EffectDistance = {0, -4}},
        Button {Colors = Controls.States},
        Controls.Whole "Caption" {
            Text {Text = text, FontSize = 24, FontStyle = "Bold", Color = look.Caption, Alignment = "MiddleCenter", RaycastTarget = false},
        },
    }
end

-- The round one in the upper right corner of a page.
function Controls.Close(place)
    return Controls.Area("Close", place) {
        Image {Sprite = "resources/Shapes/Disc", Color = Shade}, Button {Colors = Controls.States},
        Controls.Whole "Cross" {Text {Text = "×", FontSize = 34, Color = Ink, Alignment = "MiddleCenter", RaycastTarget = false}},
    }
end

function Controls.Slider(name, place)
    local middle = place[4] / 2
    return Controls.Area(name, place) {
        Slider {Colors = Controls.States, TargetGraphic = "Knob", Fill = "Fill", Handle = "Knob"},
        Controls.Groove("Groove", {0, middle - 6, place[3], 12}, Shade),
        Object "Track" {
            RectTransform {AnchorMin = {0, 0.5}, AnchorMax = {1, 0.5}, SizeDelta = {-place[4], 12}},
            Object "Fill" {
                RectTransform {AnchorMin = {0, 0}, AnchorMax = {0, 1}, SizeDelta = {place[4], 0}},
                Image {Sprite = "resources/Shapes/Thin", Type = "Sliced", Color = Green},
            },
            Object "Knob" {
                RectTransform {AnchorMin = {0, 0.5}, AnchorMax = {0, 0.5}, SizeDelta = {place[4], place[4]}},
                Image {Sprite = "resources/Shapes/Disc", Color = Sun},
                Shadow {EffectColor = "#54463a40", EffectDistance = {0, -2}},
            },
        },
    }
end

return Controls
