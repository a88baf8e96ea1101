-- A notice of the servers. What lies beside the page stays within reach: on the start screen, the button that clears the cache.
-- With a list, its text may be long; its links are plain words then.
local Controls = require "parts/Controls"

local function list()
    return Controls.Area("List", {48, 70, 664, 290}) {
        BlockingGraphic, RectMask, ReScrollRect {Content = "Entries", VerticalBar = "Bar", Horizontal = false},
        UI_ScrollerCtrl {button_U = "Up", button_D = "Down", obj_Content = "Entries", move_offset = 240},
        UIDiffSizeWarpContent {itemPrefab = "Entry", spacing = {0, 14}, needMoveTop = false},
        Controls.Area("Entries", {0, 0, 664, 0}),
        Controls.Area("Bar", {0, 0, 0, 100}) {Scrollbar {Direction = "BottomToTop", Navigation = {Mode = "None"}}},  -- for the arrows
        Object "Templates" {
            Active = false,
            Controls.Area("Entry", {0, 0, 664, 0}) {TextPic {Color = Controls.Ink, FontSize = 28, Downwards = "Overflow", RaycastTarget = false}},
        },
    }
end

return function(name, isList)
    return Controls.Whole(name) {
        UI_LoginNotice_Panel_Update {
            m_ObjBlackBG = "Shade", m_ObjBG0 = "Page", m_ObjBG = "Page",
            m_TextTitle = "Title", m_TextContent = "Content", m_ButtonGoto = "Go", m_TextBtn = "Go/Caption",
            m_ContentWarp = isList and "List" or nil,
        },
        isList and BackKey {Buttons = {"Go"}} or {},  -- the others ask for something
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
            Controls.Area("Content", {48, 70, 664, 290}) {
                TextPic {Color = Controls.Ink, FontSize = 28, Alignment = "MiddleCenter", BestFit = not isList, BestFitMin = 16, BestFitMax = 32},
            },
            isList and {
                list(),
                -- There while there is more to read
                Controls.Arrow("Up", 48, 376, "▲") {Active = false, Controls.Clicks()},
                Controls.Arrow("Down", 622, 376, "▼") {Active = false, Controls.Clicks()},
            } or {},
            Controls.Button("Go", {200, 376, 360, 90}, ""),
        },
    }
end
