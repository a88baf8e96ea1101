-- Shows players with a keyboard which control has the keys. A finger or mouse needs none.
local KeyCursor = {}

local Screen = VantorFramework.LuaBehaviour
local Arrows = {KeyCode.Left, KeyCode.Up, KeyCode.Right, KeyCode.Down}
local isByKeys = false   -- the player does, since the last touch
local hasEntered = false  -- by the Enter key, since then
local hasMouse = false

-- The control that has the keys, or that gets them. None while the interface is hidden.
function KeyCursor.Selected() return EventSystem.Current and EventSystem.Current.Selected end
function KeyCursor.Select(control)
    if EventSystem.Current then EventSystem.Current.Selected = control end
end

-- Lists follow the keys to what is hidden beyond an edge.
local function bringIntoView(control)
    local list = control:GetComponentInParent(ScrollRect)
    if not list then return end
    local corners, view = control.Transform:WorldCorners(), list.Viewport or list.Transform
    local low, high, seen = view:InverseTransformPoint(corners[0]), view:InverseTransformPoint(corners[2]), view.Rect
    local aside = math.max(seen.x - low.x, 0) - math.max(high.x - seen.Right, 0)
    local up = math.max(seen.y - low.y, 0) - math.max(high.y - seen.Top, 0)
    list.Content.AnchoredPosition = list.Content.AnchoredPosition + Vector2(list.Horizontal and aside or 0, list.Vertical and up or 0)
end

-- An arrow that goes at the end of its list, for one, leaves the keys to the control beside it.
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

-- Leads a screen's cursor, for as long as there is the screen. The first control has the keys from now on.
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

-- Tab leads from one text field of a screen to the next, and so does Enter; from the last one, Enter goes on.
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

-- Then there is a keyboard beside it, and none on the screen that would cover something.
function KeyCursor.IsByMouse() return hasMouse and not isByKeys end

-- The player writes, or does at once: no keyboard comes up on the screen that wasn't wanted.
function KeyCursor.IsWriting() return hasMouse or isByKeys or hasEntered or KeyCursor.WasEnterPressed() end

-- Either Enter key, in this frame: it sends what was written.
function KeyCursor.WasEnterPressed() return Keyboard.WasPressed(KeyCode.Return) or Keyboard.WasPressed(KeyCode.KeypadEnter) end

return KeyCursor
