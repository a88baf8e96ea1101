-- Shows players with a keyboard which control has the keys. A finger or mouse needs none.
local KeyCursor = {}

local Screen = VantorFramework.LuaBehaviour
local Arrows = {KeyCode.Left, KeyCode.Up, KeyCode.Right, KeyCode.Down}
local isByKeys = false  -- the player does, since the last touch

-- Lists follow the keys to a row that is hidden above or below.
local function bringIntoView(control)
    local list = control:GetComponentInParent(ScrollRect)
    if not list then return end
    local corners, view = control.Transform:WorldCorners(), list.Viewport or list.Transform
    local lower, upper = view:InverseTransformPoint(corners[0]).y, view:InverseTransformPoint(corners[1]).y
    local hidden = math.max(view.Rect.y - lower, 0) - math.max(upper - view.Rect.Top, 0)
    list.Content.AnchoredPosition = list.Content.AnchoredPosition + Vector2(0, hidden)
end

-- Leads a screen's cursor, for as long as there is the screen. The first control has the keys from now on.
function KeyCursor.Lead(cursor, first)
    local screen = cursor.SceneObject:GetComponentInParent(Screen, true)
    EventSystem.Current.Selected = first.SceneObject
    screen:StartRoutine(WrapLuaCoroutine(function()
        local known = first.SceneObject
        while true do
            for _, key in ipairs(Arrows) do isByKeys = isByKeys or Input.WasKeyPressed(key) end
            isByKeys = isByKeys and not Input.WasPressed()
            local selected = EventSystem.Current.Selected
            local isHere = selected ~= nil and selected:GetComponentInParent(Screen) == screen
            cursor.SceneObject:SetActive(isByKeys and isHere)
            if isHere then
                if isByKeys and selected ~= known then bringIntoView(selected) end
                local corners = selected.Transform:WorldCorners()
                cursor.Position = (corners[0] + corners[1]) / 2
            end
            known = selected
            Yield()
        end
    end))
end

return KeyCursor
