-- Shows players with a keyboard which control has the keys. A finger or mouse needs none.
local KeyCursor = {}

local Screen = VantorFramework.LuaBehaviour
local Arrows = {KeyCode.Left, KeyCode.Up, KeyCode.Right, KeyCode.Down}
local isByKeys = false  -- the player does, since the last touch

-- Leads a screen's cursor, for as long as there is the screen. The first control has the keys from now on.
function KeyCursor.Lead(cursor, first)
    local screen = cursor.sceneObject:GetComponentInParent(Screen, true)
    EventSystem.current.selected = first.sceneObject
    screen:StartRoutine(WrapLuaCoroutine(function()
        while true do
            for _, key in ipairs(Arrows) do isByKeys = isByKeys or Input.WasKeyPressed(key) end
            isByKeys = isByKeys and not Input.WasPressed()
            local selected = EventSystem.current.selected
            local isHere = selected ~= nil and selected:GetComponentInParent(Screen) == screen
            cursor.sceneObject:SetActive(isByKeys and isHere)
            if isHere then
                local corners = selected.transform:GetWorldCorners()
                cursor.position = (corners[0] + corners[1]) / 2
            end
            Yield()
        end
    end))
end

return KeyCursor
