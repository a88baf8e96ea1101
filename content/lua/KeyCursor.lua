-- Shows players with a keyboard which control has the keys. A finger or mouse needs none.
local KeyCursor = {}

function KeyCursor.Show(cursor)
    local known = EventSystem.current.selected
    local function follow()
        while true do
            local selected = EventSystem.current.selected
            if Input.WasPressed() or not selected then
                cursor.sceneObject:SetActive(false)
            elseif selected ~= known then
                cursor.sceneObject:SetActive(true)
            end
            if selected then
                local corners = selected.transform:GetWorldCorners()
                cursor.position = (corners[0] + corners[1]) / 2
            end
            known = selected
            Yield()
        end
    end
    -- Ends with the page that the cursor is on.
    cursor.parent:GetComponent(Image):StartRoutine(WrapLuaCoroutine(follow))
end

return KeyCursor
