-- A notice from the servers. What lies beside its page can still be touched: on the start screen, the button that
-- clears the cache. isList: the text may be long, and is a list of paragraphs, in which links can't be touched.
local Controls = require "parts/Controls"

-- The part of the text that is in view. While there is more to read, the page shows its arrows.
local function view(name, lines, inside)
    return Controls.Area(name, {48, 70, 664, 290}) {
        BlockingGraphic, RectMask, UI_ScrollerCtrl {button_U = "Up", button_D = "Down", obj_Content = lines, move_offset = 240},
        inside,
        -- The arrows need a scroll bar; nobody has to see it.
        Controls.Area("Bar", {0, 0, 0, 100}) {Scrollbar {Direction = "BottomToTop", Navigation = {Mode = "None"}}},
    }
end

local function list()
    return view("List", "Entries", {
        ReScrollRect {Content = "Entries", VerticalBar = "Bar", Horizontal = false},
        UIDiffSizeWarpContent {itemPrefab = "Entry", spacing = {0, 14}, needMoveTop = false},
        Controls.Area("Entries", {0, 0, 664, 0}),
        Object "Templates" {
            Active = false,
            Controls.Area("Entry", {0, 0, 664, 0}) {TextPic {Color = Controls.Ink, FontSize = 28, Downwards = "Overflow", RaycastTarget = false}},
        },
    })
end

return function(name, isList)
    local text = Controls.Area("Content", {0, 0, 664, 290}) {
        TextPic {Color = Controls.Ink, FontSize = isList and 28 or 24, Alignment = "MiddleCenter", Downwards = "Overflow", BestFit = not isList,
            BestFitMin = 24, BestFitMax = 32},
    }
    return Controls.Whole(name) {
        UI_LoginNotice_Panel_Update {
            m_ObjBlackBG = "Shade", m_ObjBG0 = "Page", m_ObjBG = "Page",
            m_TextTitle = "Title", m_TextContent = "Content", m_ButtonGoto = "Go", m_TextBtn = "Go/Caption",
            m_ContentWarp = isList and "List" or nil,
        },
        isList and BackKey {Buttons = {"Go"}} or {},  -- the back key closes a notice that is only read; the others ask for something
        Controls.Whole "Shade" {Image {Color = "#1d1a2670", RaycastTarget = false}, AutoAdjustAllScreen {Align = "LEFT_AND_RIGHT"}},
        Object "Page" {
            RectTransform {SizeDelta = {760, 500}},
            Image {Sprite = "resources/Shapes/Round", Type = "Sliced", Color = Controls.Paper},
            Shadow {EffectColor = "#1d1a2680", EffectDistance = {0, -8}},
            Controls.Frame("Ribbon", {40, -26, 680, 76}, Controls.Sun) {
                Controls.Label("Title", {24, 8, 632, 60}, "", 30, {
                    Style = "Bold", Alignment = "MiddleCenter", BestFit = true, BestFitMin = 18, BestFitMax = 30,
                }),
            },
            isList and {list(), text} or view("View", "Content", {ScrollRect {Content = "Content", VerticalBar = "Bar", Horizontal = false}, text}),
            Controls.Arrow("Up", 48, 376, "▲") {Active = false, Controls.Clicks()},
            Controls.Arrow("Down", 622, 376, "▼") {Active = false, Controls.Clicks()},
            Controls.Button("Go", {200, 376, 360, 90}, ""),
        },
    }
end
