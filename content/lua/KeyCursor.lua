-- Shows players with a keyboard which control has the focus. With a finger or a mouse, nobody needs that.
local KeyCursor = {}

local Screen = VantorFramework.LuaBehaviour
local Arrows = {KeyCode.Left, KeyCode.Up, KeyCode.Right, KeyCode.Down}
local isByKeys = false   -- the player has used arrow keys since the last touch
local hasEntered = false  -- the player has pressed the Enter key since the last touch
local hasMouse = false

-- The control that has the keyboard focus; nil if none has it, and while the interface is hidden.
function KeyCursor.Selected() return EventSystem.Current and EventSystem.Current.Selected end
function KeyCursor.Select(control)
    if EventSystem.Current then EventSystem.Current.Selected = control end
end

-- Scrolls the list that a control is in, if there is one, until the whole control is in view.
local function bringIntoView(control)
    local list = control:GetComponentInParent(ScrollRect)
    if not list then return end
    local corners, view = control.Transform:WorldCorners(), list.Viewport or list.Transform
    local low, high, seen = view:InverseTransformPoint(corners[0]), view:InverseTransformPoint(corners[2]), view.Rect
    local aside = math.max(seen.x - low.x, 0) - math.max(high.x - seen.Right, 0)
    local up = math.max(seen.y - low.y, 0) - math.max(high.y - seen.Top, 0)
    list.Content.AnchoredPosition = list.Content.AnchoredPosition + Vector2(list.Horizontal and aside or 0, list.Vertical and up or 0)
end

-- The control with the focus may disappear, such as an arrow at the end of its list. Then the nearest one gets it.
local function isGone(control) return control:__eq(nil) or not control.IsActiveInHierarchy end
local function findNearest(screen, place)
    local controls, nearest, least = screen:GetComponentsInChildren(Selectable), nil, math.huge
    for i = 0, controls.Count - 1 do
        local way = Vector3.Distance(controls[i].Transform.Position, place)
        if way < least and controls[i]:CanBeUsed() and controls[i].Navigation.Mode ~= NavigationMode.None then
            nearest, least = controls[i].SceneObject, way
        end
    end
    return nearest
end

-- Keeps a screen's cursor beside the control with the focus, for as long as the screen is there. The first control gets the focus now.
function KeyCursor.Lead(cursor, first)
    local screen = cursor.SceneObject:GetComponentInParent(Screen, true)
    KeyCursor.Select(first.SceneObject)
    screen:StartRoutine(WrapLuaCoroutine(function()
        local known, wasHere = first.SceneObject, false
        while true do
            for _, key in ipairs(Arrows) do isByKeys = isByKeys or Keyboard.WasPressed(key) end
            isByKeys = isByKeys and not Input.WasPressed()
            hasEntered = (hasEntered or KeyCursor.WasEnterPressed()) and not Input.WasPressed()
            hasMouse = hasMouse or Input.IsMouseHeld()
            local selected = KeyCursor.Selected()
            if isByKeys and wasHere and not selected and isGone(known) then
                selected = findNearest(screen, cursor.Position)
                KeyCursor.Select(selected)
            end
            local isHere = selected ~= nil and selected:GetComponentInParent(Screen) == screen
            cursor.SceneObject:SetActive(isByKeys and isHere)
            if isHere then
                if isByKeys and selected ~= known then bringIntoView(selected) end
                local corners = selected.Transform:WorldCorners()
                cursor.Position = (corners[0] + corners[1]) / 2
            end
            if selected then known, wasHere = selected, isHere end
            Yield()
        end
    end))
end

-- Tab and Enter lead from one text field of a screen to the next. In the last one, Enter calls goOn.
function KeyCursor.LeadThrough(fields, goOn)
    for i, field in ipairs(fields) do
        field.OnEndEdit:Add(function()
            if not KeyCursor.WasEnterPressed() then return end
            if fields[i + 1] then fields[i + 1]:Activate() else goOn() end
        end)
    end
    fields[1]:GetComponentInParent(Screen, true):StartRoutine(WrapLuaCoroutine(function()
        while true do
            for i, field in ipairs(Keyboard.WasPressed(KeyCode.Tab) and fields or {}) do
                if field.IsFocused then
                    fields[i % #fields + 1]:Activate()
                    break
                end
            end
            Yield()
        end
    end))
end

-- Whether the player uses a mouse, and no arrow keys at the moment. With a mouse comes a keyboard, and a text field that gets
-- the focus opens none on the screen.
function KeyCursor.IsByMouse() return hasMouse and not isByKeys end

-- Whether a text field may get the focus by itself: only for players with a mouse or a keyboard. Others would get a keyboard on the screen.
function KeyCursor.IsWriting() return hasMouse or isByKeys or hasEntered or KeyCursor.WasEnterPressed() end

-- Whether either Enter key was pressed in this frame.
function KeyCursor.WasEnterPressed() return Keyboard.WasPressed(KeyCode.Return) or Keyboard.WasPressed(KeyCode.KeypadEnter) end

return KeyCursor
