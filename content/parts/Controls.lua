-- The controls of this game, all in one style. A place is {left, top, width, height}, from the upper left corner of the
-- parent.
--
--     Controls.Button("Jump", {20, 20, 200, Controls.Finger}, "Jump!")
local Controls = {}

local Ink, Paper, Shade, Green, Sun = "#54463a", "#fffaf0", "#efe3cd", "#6fb557", "#ffcf5c"
Controls.Ink, Controls.Paper, Controls.Shade, Controls.Green, Controls.Sun = Ink, Paper, Shade, Green, Sun
-- The tint of a control under the mouse, and of a disabled one. Disabled controls look as always, since those behind a page,
-- and those on a page that closes, are disabled, too.
Controls.States = {Highlighted = "#dedede", Disabled = "#ffffff"}

-- The least width and height of what a finger has to hit: 7 mm on a phone with 326 dots an inch. It may look smaller.
Controls.Finger = 90

function Controls.Area(name, place)
    return Object(name) {RectTransform {
        AnchorMin = {0, 1}, AnchorMax = {0, 1}, Pivot = {0, 1},
        AnchoredPosition = {place[1], -place[2]}, SizeDelta = {place[3], place[4]},
    }}
end

-- Like Area, but with the pivot in its middle, so that it grows to all sides.
function Controls.Middle(name, place)
    return Object(name) {RectTransform {
        AnchorMin = {0, 1}, AnchorMax = {0, 1},
        AnchoredPosition = {place[1] + place[3] / 2, -place[2] - place[4] / 2}, SizeDelta = {place[3], place[4]},
    }}
end

-- Makes an element a little larger under a finger or the mouse. Its pivot has to be in its middle, as Controls.Middle has it.
function Controls.Grows() return Motiva.uButtonScale {enter = {1.06, 1.06, 1}, down = {1.03, 1.03, 1}, duration = 0.1} end

-- As large as its parent, less a margin.
function Controls.Whole(name, margin)
    local less = -2 * (margin or 0)
    return Object(name) {RectTransform {AnchorMin = {0, 0}, AnchorMax = {1, 1}, SizeDelta = {less, less}}}
end

-- A screen that lies over all other panels: loading, waiting, a message. Of two such screens, the one of higher order
-- covers the other.
function Controls.Screen(name, order)
    return Controls.Whole(name) {
        Canvas {OverridesSorting = true, SortingLayerName = "Program", SortingOrder = order}, CanvasCaster,
    }
end

-- An element above the middle of the screen's lower edge, on screens of any shape. height: from the edge to its own middle.
function Controls.Below(name, height, size, look)
    return Object(name) {
        RectTransform {AnchorMin = {0.5, 0}, AnchorMax = {0.5, 0}, AnchoredPosition = {0, height}, SizeDelta = size},
        look,
    }
end

-- Bright words on a picture. text: the words' number in the table StringConfig_Interface. Without it, the client or a script writes them.
function Controls.Line(name, height, text)
    return Controls.Below(name, height, {1000, 40}, {
        Text {FontSize = 28, Style = "Bold", Color = Paper, Alignment = "MiddleCenter", RaycastTarget = false},
        Outline {EffectColor = "#3f5a2fc0", EffectDistance = {2, 2}},
        text and LanguageText {ID = text} or {},
    })
end

-- A progress bar: a Slider from 0 to 1.
function Controls.Progress(name, height)
    return Controls.Below(name, height, {900, 24}, {
        Slider {Interactable = false, Transition = "None", Fill = "Fill"},
        Controls.Whole "Groove" {Image {Sprite = "resources/Shapes/Thin", Type = "Sliced", Color = "#fffaf0e0", RaycastTarget = false}},
        Controls.Whole("Track", 4) {
            Object "Fill" {
                RectTransform {AnchorMin = {0, 0}, AnchorMax = {0, 1}, SizeDelta = {0, 0}},
                Image {Sprite = "resources/Shapes/Thin", Type = "Sliced", Color = Sun, RaycastTarget = false},
            },
        },
    })
end

function Controls.Picture(name, place, sprite)
    return Controls.Area(name, place) {Image {Sprite = sprite, PreservesAspect = true, RaycastTarget = false}}
end

function Controls.Frame(name, place, color)
    return Controls.Area(name, place) {Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = color}}
end

function Controls.Groove(name, place, color)
    return Controls.Area(name, place) {Image {Sprite = "resources/Shapes/Thin", Type = "Sliced", Color = color, RaycastTarget = false}}
end

function Controls.Disc(name, place, color)
    return Controls.Area(name, place) {Image {Sprite = "resources/Shapes/Disc", Color = color, RaycastTarget = false}}
end

-- text: the words themselves, or the number of a text in the table StringConfig_Interface, which comes in the player's language.
local function words(text, look)
    if type(text) ~= "number" then return Text {Text = text, RaycastTarget = false} (look) end
    return {Text {RaycastTarget = false} (look), LanguageText {ID = text}}
end

function Controls.Label(name, place, text, size, look)
    local usual = {FontSize = size, Color = Ink, Alignment = "MiddleLeft"}
    for field, value in pairs(look or {}) do usual[field] = value end
    return Controls.Area(name, place) {words(text, usual)}
end

-- Looks of buttons. The usual green is darker than elsewhere, so that bright words can be read on it. Quiet is for
-- buttons that shouldn't stand out.
local main = {Color = "#559e41", Edge = "#3a7029", Caption = Paper}
Controls.Quiet = {Color = Shade, Edge = "#bfae90", Caption = Ink}

-- more: further fields of the Button.
function Controls.Button(name, place, text, look, more)
    look = look or main
    return Controls.Middle(name, place) {
        Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = look.Color},
        Shadow {EffectColor = look.Edge, EffectDistance = {0, -5}},
        Button {Colors = Controls.States} (more or {}), Controls.Grows(),
        Controls.Whole("Caption", 8) {
            words(text, {FontSize = 32, Style = "Bold", Color = look.Caption, Alignment = "MiddleCenter", BestFit = true, BestFitMin = 16, BestFitMax = 32}),
        },
    }
end

-- The sound of a press. Controls that a script listens to by AddClick have it already.
function Controls.Clicks() return PlaySoundID {soundID = 201} end

-- Controls.Corner holds a button in the upper right corner of the screens before the game. down: from the screen's upper
-- edge. The button itself has the look Pale and the place CornerSize.
Controls.Pale = {Color = "#fffaf0d0", Edge = "#3f5a2f40", Caption = Ink}
Controls.CornerSize = {0, 0, 230, Controls.Finger}
function Controls.Corner(name, down, inside)
    return Object(name) {
        RectTransform {AnchorMin = {1, 1}, AnchorMax = {1, 1}, Pivot = {1, 1}, AnchoredPosition = {-24, -down}, SizeDelta = {230, Controls.Finger}},
        AutoAdjustAllScreen {Align = "RIGHT"},
        inside,
    }
end

-- The round button that closes a page. x and y: its middle. more: further fields of the Button.
function Controls.Close(x, y, more)
    local half = Controls.Finger / 2
    return Controls.Area("Close", {x - half, y - half, 2 * half, 2 * half}) {
        BlockingGraphic, Button {Colors = Controls.States, TargetGraphic = "Disc"} (more or {}),
        Controls.Disc("Disc", {half - 32, half - 32, 64, 64}, Shade) {
            Controls.Whole "Cross" {Text {Text = "×", FontSize = 46, Color = Ink, Alignment = "MiddleCenter", RaycastTarget = false}},
        },
    }
end

-- A round button with an arrow as its text, to go on or back in a row or column.
function Controls.Arrow(name, x, y, text)
    return Controls.Area(name, {x, y, Controls.Finger, Controls.Finger}) {
        BlockingGraphic, Button {Colors = Controls.States, TargetGraphic = "Disc"},
        Controls.Disc("Disc", {9, 9, 72, 72}, Shade) {
            Controls.Whole "Caption" {Text {Text = text, FontSize = 38, Color = Ink, Alignment = "MiddleCenter", RaycastTarget = false}},
        },
    }
end

-- A tab, below an object with a TabNavigator. page: the name of the object that is only seen while the tab is selected. Write
-- Active = false into each page, except that of the tab that is selected at first.
function Controls.Tab(name, place, text, page)
    return Controls.Frame(name, place, Shade) {
        Button {Colors = Controls.States}, Controls.Clicks(), TabItem {NormalColor = Shade, SelectedColor = Sun, TabPage = page},
        Controls.Label("Caption", {8, 0, place[3] - 16, place[4]}, text, 28, {
            Style = "Bold", Alignment = "MiddleCenter", BestFit = true, BestFitMin = 16, BestFitMax = 28,
        }),
    }
end

-- A slider with its words above the line. Fingers can move it on the words, too. more: further fields of the Slider.
function Controls.Slider(name, place, text, more)
    local knob = 56
    local middle = place[4] - knob / 2
    return Controls.Area(name, place) {
        BlockingGraphic, Slider {Colors = Controls.States, TargetGraphic = "Knob", Fill = "Fill", Handle = "Knob"} (more or {}),
        Controls.Label("Label", {0, 0, place[3], place[4] - knob}, text, 26),
        Controls.Groove("Groove", {0, middle - 8, place[3], 16}, Shade),
        Controls.Area("Track", {knob / 2, middle - 8, place[3] - knob, 16}) {
            Object "Fill" {
                RectTransform {AnchorMin = {0, 0}, AnchorMax = {0, 1}, SizeDelta = {knob, 0}},
                Image {Sprite = "resources/Shapes/Thin", Type = "Sliced", Color = Green, RaycastTarget = false},
            },
            Object "Knob" {
                RectTransform {AnchorMin = {0, 0.5}, AnchorMax = {0, 0.5}, SizeDelta = {knob, knob}},
                Image {Sprite = "resources/Shapes/Disc", Color = Sun},
                Shadow {EffectColor = "#54463a40", EffectDistance = {0, -3}},
            },
        },
    }
end

-- A box to tick, also by a touch on its words. more: further fields of the Toggle.
function Controls.Tick(name, place, text, more)
    local box = 60
    local top = (place[4] - box) / 2
    return Controls.Area(name, place) {
        BlockingGraphic, Toggle {Colors = Controls.States, TargetGraphic = "Box", Mark = "Mark"} (more or {}),
        Controls.Frame("Box", {0, top, box, box}, Shade) {
            Controls.Disc("Mark", {14, 14, box - 28, box - 28}, Green),
        },
        Controls.Label("Label", {box + 16, 0, place[3] - box - 16, place[4]}, text, 26),
    }
end

-- The scroll bar beside a list.
local function bar(name, place, look, grip)
    return Controls.Groove(name, place, "#e2d3b8") {
        Scrollbar {Direction = "BottomToTop", Handle = "Grip", Navigation = {Mode = "None"}} (look),
        Object "Grip" {RectTransform {AnchorMin = {0, 0}, AnchorMax = {1, 1}, SizeDelta = {0, 0}}, grip},
    }
end

-- A scroll bar that only shows how far the list is scrolled: fingers move the list itself.
function Controls.Bar(name, place)
    return bar(name, place, {Transition = "None"}, Image {Sprite = "resources/Shapes/Thin", Type = "Sliced", Color = Green, RaycastTarget = false})
end

-- A scroll bar for thousands of rows: a finger can drag its knob from one end to the other. The knob is higher than the part of
-- the bar that stands for what is in view. So a script has to move the knob's anchors with the bar's value, as lua/Pages/Bag.lua does.
function Controls.FastBar(name, place)
    local wide, high = 52, Controls.Finger
    return bar(name, place, {Colors = Controls.States, TargetGraphic = "Knob"}, {
        Object "Knob" {
            RectTransform {AnchorMin = {0.5, 1}, AnchorMax = {0.5, 1}, SizeDelta = {wide, high}},
            Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Green, RaycastTarget = false},
            Shadow {EffectColor = "#54463a40", EffectDistance = {0, -3}},
            Controls.Whole "Arrows" {Text {Text = "▲\n▼", FontSize = 22, Color = Paper, Alignment = "MiddleCenter", RaycastTarget = false}},
        },
    }) {
        Object "Reach" {RectTransform {AnchorMin = {0, 0}, AnchorMax = {1, 1}, SizeDelta = {Controls.Finger - place[3], high}}, BlockingGraphic},
    }
end

-- The arrow beside the control that has the keyboard focus; lua/KeyCursor.lua moves it.
function Controls.KeyCursor()
    return Object "Cursor" {
        Active = false, RectTransform {Pivot = {1, 0.5}, SizeDelta = {30, 60}},
        Text {Text = "▶", FontSize = 40, Color = "#e8743b", Alignment = "MiddleCenter", RaycastTarget = false},
    }
end

-- The place where lua/Pages/Portrait.lua shows a monster, and a finger turns it. Nothing else there may react to
-- fingers: see Controls.Around.
function Controls.Stage(name, place, look)
    return Controls.Area(name, place) {
        look, PelokinRotateController {RTTextureObj = "Picture", CanUICamera = true},
        Controls.Whole "Picture" {
            Active = false, RawImage {RaycastTarget = false},
            Object "Reach" {Layer = "UI", BoxCollider {Size = {place[3], place[4], 1}}},
        },
    }
end

-- Blocks touches everywhere on the screen but in one place.
function Controls.Around(place)
    local far, x, y, wide, high = 4000, unpack(place)
    local function wall(name, area) return Controls.Area(name, area) {BlockingGraphic} end
    return {
        wall("Above", {x - far, y - far, 2 * far, far}), wall("Below", {x - far, y + high, 2 * far, far}),
        wall("Left", {x - far, y, far, high}), wall("Right", {x + wide, y, far, high}),
    }
end

-- Fades a screen in. This begins after its first frame, which has no words yet and may be long, since the screen is loaded in it.
local start = 0.01
function Controls.FadesIn(seconds)
    return {CanvasGroup {Alpha = 0}, Motiva.uTweenAlpha {from = 0, to = 1, duration = seconds, delay = start}}
end
function Controls.Rises(height, seconds)
    return Motiva.uTweenLocalPosition {
        from = {0, height - 90, 0}, to = {0, height, 0}, duration = seconds, delay = start, method = "easeOutBack",
    }
end

-- The title in the upper left corner of a page, with the picture of the button that opens the page.
function Controls.Head(picture, title, width)
    return {
        Controls.Picture("Sign", {32, 26, 78, 78}, picture),
        Controls.Label("Title", {128, 20, width, Controls.Finger}, title, 36, {Style = "Bold", BestFit = true, BestFitMin = 20, BestFitMax = 36}),
    }
end

-- A page over the game, which lua/Pages/Page.lua opens and closes. There are 1294 x 714 units for what is inside.
-- stage: the place of a Controls.Stage, if the page has one.
function Controls.Page(name, inside, stage)
    return Controls.Whole(name) {
        Controls.FadesIn(0.2),
        BackKey {Buttons = {"Close"}},
        Controls.Whole "Twilight" {Image {Color = "#2b3a2c99", RaycastTarget = not stage}, AutoAdjustAllScreen {Align = "LEFT_AND_RIGHT"}},
        -- The page's shadow. Only its lower edge can be seen, so only that is drawn.
        Object "Shadow" {
            RectTransform {AnchoredPosition = {0, -334}, SizeDelta = {1294, 60}},
            Controls.Rises(-334, 0.3),
            Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = "#2b3a2c80", RaycastTarget = not stage},
        },
        Object "Page" {
            RectTransform {SizeDelta = {1294, 714}},
            Controls.Rises(0, 0.3),
            Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Paper, RaycastTarget = not stage},
            stage and Controls.Around(stage) or {},
            inside,
            Controls.Close(1234, 62),
            Controls.KeyCursor(),
        },
    }
end

return Controls
