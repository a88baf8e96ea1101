-- What hangs over people and places in the scene: the client finds its parts by their names and fills in the words, which are the
-- players' own. So none is rich text, and none is there for fingers, or they would miss who stands behind it.
--
-- Places are those of the lower middle, from the point that it hangs on. What doesn't grow with its distance, as names do, has a small
-- node, or it would be as large as a house.
local Controls = require "parts/Controls"
local Bubble = {}

function Bubble.Item(name)
    return Object(name) {Layer = "Bubble3DUI", RectTransform {SizeDelta = {0, 0}}}
end

function Bubble.Node(name, place)
    place = place or {0, 0, 0, 0}
    return Object(name) {RectTransform {Pivot = {0.5, 0}, AnchoredPosition = {place[1], place[2]}, SizeDelta = {place[3], place[4]}}}
end

function Bubble.Frame(name, place, color)
    return Bubble.Node(name, place) {Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = color or Controls.Paper, RaycastTarget = false}}
end

function Bubble.Words(name, place, size, look)
    return Bubble.Node(name, place) {
        Text {FontSize = size, Color = Controls.Ink, Alignment = "MiddleCenter", RichText = false, RaycastTarget = false} (look or {}),
    }
end

-- Over a place in a scene: a text of the table StringConfig_Interface, or what a script says. A finger on it touches the place, if there is a
-- collider on the same object.
function Bubble.Title(text, size)
    return BubbleInfo {EBubbleType = "BUBBLE_WORD", m_TitleID = text, RotateSameCamera = true, UIScale = {size, size, size}, IsTitle = true}
end

return Bubble
