-- What the client's own screens ask the game to show.
UICtrlManager = {}

local hint

-- "News" was pressed on the login screen, and there is no notice.
function UICtrlManager.ShowNoLoginNoticeHint()
    if hint then return end
    hint = true  -- until it has gone
    VantorFramework.PanelManager.CreatePanel('UI_NoNews_Panel', function(_, panel)
        panel.Transform:Find('Bar'):GetComponent(UI_MessageInfo_Update):SetCompleteFunc(function()
            VantorFramework.PanelManager.ClosePanelUI(panel)
            hint = nil
        end)
    end, nil)
end
