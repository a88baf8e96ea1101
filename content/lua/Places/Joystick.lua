-- Where the player walks about, there is a joystick below his left thumb.
local Places = require 'Places/Places'

local panels = VantorFramework.PanelManager
local panel
local isFound = false  -- he has used it

local function showRest()
    if panel then panel.Transform:Find('Rest').SceneObject:SetActive(not isFound) end
end

EventManager.Listen('OnJoystickModeBegin', function()
    isFound = true
    showRest()
end)
EventManager.Listen('OnPlace', function(place)
    if panel then panels.ClosePanelUI(panel) end
    panel = nil
    if place ~= Places.Town and place ~= Places.Guild then return end
    panels.CreatePanel('UI_Joystick_Panel', function(_, made)
        panel = made
        showRest()
    end, nil)
end)
