-- What players see from the first connection to the login screen. Pictures come once the servers are found; until then, the
-- logo shows through or, when the game begins anew, the picture in Scenes_Login.
local Controls = require "parts/Controls"

local function link(name, x)
    return Controls.Button(name, {x, 24, 240, 90}, "", Controls.Quiet) {Active = false}
end

return Controls.Whole "UI_ResUpdate_Panel" {
    UI_ResUpdate_Panel_Update {
        m_RootObjs = {"Pictures"}, m_BlackBG = "Black", m_ObjNodeLoadingRoot = "Pictures",
        Image_Loading = "Pictures/Picture", Button_LoadingImg = "Pictures/Picture", Node_LoadingImg = "Pictures/For reviewers",
        Text_LoadingDescribe = "Status", Text_LoadingSpeed = "Speed", Text_LoadingFileName = "File",
        Slider_ProcessBar = "Progress", m_ObjProcessBar = "Progress", m_ObjProcessBarBase = "Progress/Groove",
        m_ObjResetCache = "Clear cache", Button_ResetCache = "Clear cache", Text_ResetCache = "Clear cache/Caption",
        Button_Jump = {"Link 1", "Link 2"}, Text_Jump = {"Link 1/Caption", "Link 2/Caption"},
        m_JumpUrls = {"https://example.org/little-meadow/friends", "https://example.org/little-meadow/downloads"},
    },
    Controls.Whole "Black" {Active = false, Image {Color = "#000000"}, AutoAdjustAllScreen {Align = "LEFT_AND_RIGHT"}},
    Controls.Whole "Pictures" {
        (require "parts/Backdrop") {Button {Transition = "None", Navigation = {Mode = "None"}}},
        Object "For reviewers",
    },
    Controls.Line("File", 116), Controls.Line("Speed", 116), Controls.Line("Status", 72), Controls.Progress("Progress", 34),
    link("Link 1", 24), link("Link 2", 284),
    Controls.Corner("Cache place", 24, Controls.Button("Clear cache", Controls.CornerSize, "", Controls.Pale)),
}
