-- Parts of the bubbles over people and places in a scene: names, words and titles. The client finds them by their names and fills in the
-- texts. Players may have written these, so none is rich text, and none reacts to fingers, which would miss whoever stands behind it.
--
-- A place is {x, y, width, height}: x and y lead from the middle of the parent to the middle of the element's lower edge. Unless a bubble
-- keeps its size on the screen, as names do, it needs a node with a small scale: in the scene, it would otherwise be as large as a house.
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

-- The title over a place in a scene. text: the title's number in the table StringConfig_Interface; a script can set another text.
-- Touching the title counts as touching the place, if there is a collider on the same object.
function Bubble.Title(text, size)
    return BubbleInfo {EBubbleType = "BUBBLE_WORD", m_TitleID = text, RotateSameCamera = true, UIScale = {size, size, size}, IsTitle = true}
end

return Bubble
