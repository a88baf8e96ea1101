-- Where the player walks about, there is a joystick below his left thumb.
local Places = require 'Places/Places'

local panels = VantorFramework.PanelManager
local panel

EventManager.Listen('OnPlace', function(place)
    if panel then panels.ClosePanelUI(panel) end
    panel = nil
    if place ~= Places.Town and place ~= Places.Guild then return end
    panels.CreatePanel('UI_Joystick_Panel', function(_, made) panel = made end, nil)
end)
