-- Where the player walks about, there is a joystick below the left thumb.
local Places = require 'Places/Places'
local Joystick = {}

local panels = VantorFramework.PanelManager
local Walks = {[Places.Town] = true, [Places.Guild] = true, [Places.Level] = true}
local panel
local isFound = false  -- the player has used the joystick

local function showRest(on) panel.Transform:Find('Rest').SceneObject:SetActive(on) end

-- The player can steer now. If the joystick hasn't been used since the start of the game, its place is shown.
function Joystick.Offer()
    if panel and not isFound then showRest(true) end
end

-- Ends the joystick's use: the finger that holds it leads the player no further.
function Joystick.LetGo()
    if not panel then return end
    panel:SetActive(false)
    panel:SetActive(true)
end

EventManager.Listen('OnJoystickModeBegin', function()
    isFound = true
    if panel then showRest(false) end
end)
-- A player who opens a page doesn't steer any more.
EventManager.Listen('OnPage', Joystick.LetGo)
-- During a story, the player stands still: there is no joystick.
EventManager.Listen('OnStory', function(isOn)
    if panel then panel:SetActive(not isOn) end
end)
EventManager.Listen('OnPlace', function(place)
    if panel then panels.ClosePanelUI(panel) end
    panel = nil
    if not Walks[place] then return end
    panels.CreatePanel('UI_Joystick_Panel', function(_, made) panel = made end, nil)
end)

return Joystick
