-- Shows players with a keyboard which control has the keys. A finger or mouse needs none.
local KeyCursor = {}

local Screen = VantorFramework.LuaBehaviour
local Arrows = {KeyCode.Left, KeyCode.Up, KeyCode.Right, KeyCode.Down}
local isByKeys = false  -- the player does, since the last touch

-- Lists follow the keys to a row that is hidden above or below.
local function bringIntoView(control)
    local list = control:GetComponentInParent(ScrollRect)
    if not list then return end
    local corners, view = control.transform:GetWorldCorners(), list.viewport
    local lower, upper = view:InverseTransformPoint(corners[0]).y, view:InverseTransformPoint(corners[1]).y
    local hidden = math.max(view.rect.yMin - lower, 0) - math.max(upper - view.rect.yMax, 0)
    list.content.anchoredPosition = list.content.anchoredPosition + Vector2(0, hidden)
end

-- Leads a screen's cursor, for as long as there is the screen. The first control has the keys from now on.
function KeyCursor.Lead(cursor, first)
    local screen = cursor.sceneObject:GetComponentInParent(Screen, true)
    EventSystem.current.selected = first.sceneObject
    screen:StartRoutine(WrapLuaCoroutine(function()
        local known = first.sceneObject
        while true do
            for _, key in ipairs(Arrows) do isByKeys = isByKeys or Input.WasKeyPressed(key) end
            isByKeys = isByKeys and not Input.WasPressed()
            local selected = EventSystem.current.selected
            local isHere = selected ~= nil and selected:GetComponentInParent(Screen) == screen
            cursor.sceneObject:SetActive(isByKeys and isHere)
            if isHere then
                if isByKeys and selected ~= known then bringIntoView(selected) end
                local corners = selected.transform:GetWorldCorners()
                cursor.position = (corners[0] + corners[1]) / 2
            end
            known = selected
            Yield()
        end
    end))
end

return KeyCursor
