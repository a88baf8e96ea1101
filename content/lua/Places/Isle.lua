-- The isle, to which a boat leads from the town's harbour. All of Neighbors/People walk about there, also the player's own
-- character. The player looks on from above: a finger moves the view, and a touch on somebody's face leads the view there.
local Eye = require 'Places/Eye'
local People = require 'Neighbors/People'
local Places = require 'Places/Places'

local panels = VantorFramework.PanelManager
local Steep = math.rad(45)       -- the camera's pitch, as in scenes/Isle/Isle.lua
local Reach = {x = 17, z = 9.5}  -- how far from the middle of the isle the view goes
local Room = 84                  -- that a pointer needs at the edge of the screen

local isle         -- nil while the player is elsewhere
local view, focus  -- the settings of the scene's HeadLookCamera, and the Transform that it follows
local chosen       -- the number of the person whom the camera follows, or nil
local people       -- by their numbers: {place = the Transform, pointer = what points to a person out of view, at = its position}
local panel, screen, border
local draggedAt    -- the time of the last movement of a drag; nil when the finger has gone

local function within(place) return Vector3(Math.Clamp(place.x, -Reach.x, Reach.x), 0, Math.Clamp(place.z, -Reach.z, Reach.z)) end

-- --- Where the player looks ---

local function choose(number)
    chosen = number
    local cells = panel.Transform:Find('List/Cells')
    for i = 0, cells.ChildCount - 1 do cells:Child(i):Find('Chosen').SceneObject:SetActive(i + 1 == number) end
end

local function follow(number)
    if not people[number] then return end  -- the model still loads
    choose(number)
    focus.Position = within(people[number].place.Position)
    isle.Lua_CameraFollowTarget(focus)
end

-- The client calls this for each movement of a drag, after it has moved the view by x and z, in proportion to the pixels.
-- In perspective, the ground would slip away below the finger. This corrects the view, so that the same ground stays there.
local function onDrag(x, z)
    draggedAt = Clock.UnscaledTime
    if chosen then choose(nil) end
    local finger = Input.PointerPosition
    local way = Eye.GroundAt(finger.x + x / isle.DragSpeed, finger.y + z / math.cos(Steep) / isle.DragSpeed) - Eye.GroundAt(finger.x, finger.y)
    view.m_CameraLookOffset = within(focus.Position + view.m_CameraLookOffset + way - Vector3(x, 0, z)) - focus.Position
end

-- Returns a place for a pointer, moved along the border so that it doesn't cover those that are placed already.
local function findRoom(at, placed)
    local isAtSide = math.abs(at.x - border.Transform.AnchoredPosition.x) > border.Size.x / 2 - 1
    for _, other in ipairs(placed) do
        if Vector2.Distance(at, other) < Room then
            at = isAtSide and Vector2(at.x, other.y + (other.y > 0 and -Room or Room)) or Vector2(other.x + (other.x > 0 and -Room or Room), at.y)
        end
    end
    table.insert(placed, at)
    return at
end

local function point()
    local placed = {}
    border.Size = border.Transform.Rect.Size
    for number, who in pairs(people) do
        local isOut = not isle:IsInFrustum(who.place)
        if isOut and not who.pointer then
            who.pointer, who.at = screen:GetPointer(), nil
            UITools.SetImageSprite(who.pointer.Transform:Find('Face'):GetComponent(Image), UIConfigTypeEnum.Head, People[number].head)
            who.pointer:GetComponent(Button).OnClick = function() follow(number) end
        elseif who.pointer and not isOut then
            screen:ReleasePointer(who.pointer)
            who.pointer = nil
        end
        if who.pointer then
            local mark = who.pointer.Transform
            isle:SetPointerRot(who.place, mark)
            local at = findRoom(mark.AnchoredPosition, placed)
            who.at = Vector2.Lerp(who.at or at, at, 8 * Clock.UnscaledDeltaTime)
            mark.AnchoredPosition = who.at
        end
    end
end

-- Fits the picture to the shape of the screen: the view reaches from the woods to the captain's map, and titles in the scene stay
-- beside the list of people.
local function fit()
    view.m_CameraFOV = 2 * math.deg(math.atan(math.max(0.49, 0.87 / Camera.Main.Aspect)))
    local list, whole = panel and panel.Transform:Find('List'), panel and panel.Transform.Rect
    if list then BubbleInfo.SetRoomAtLeft((panel.Transform:InverseTransformPoint(list.Position).x + list.Rect.width + 12 - whole.x) / whole.width) end
end

local function look()
    fit()
    if chosen then focus.Position = within(people[chosen].place.Position) end
    point()
end

-- --- Who is there ---

-- Lets somebody turn to the player, who looks on from the south, and wave.
local function wave(number)
    local place, here = people[number].place, isle
    local from, to, seconds = place.Rotation, Quaternion.Euler(0, 180, 0), 0
    isle:PlayPlayerAnime(number, AnimType.WAVE)
    while seconds < 0.3 do
        Yield()
        if isle ~= here then return end
        seconds = seconds + Clock.DeltaTime
        place.Rotation = Quaternion.Slerp(from, to, seconds / 0.3)
    end
end

-- Lets a person go once round the corners of their way in the scene, wave and rest, and begin again.
local function walk(number)
    local corners, path = SceneObject.Find('Ways/Way ' .. number).Transform, {}
    for i = 1, corners.ChildCount do
        local corner = corners:Child(i % corners.ChildCount).Position
        for _, part in ipairs {corner.x, corner.y, corner.z} do table.insert(path, part) end
    end
    isle:MovePlayer(tostring(number), path, function()
        StartCoroutine(wave, number)
        isle:SetDelayTimeCallback(2 + number * 0.5, function() walk(number) end)
    end)
end

local function bring(number)
    isle:CreatePlayer(tostring(number), People[number].model, 1, function(body)
        if not isle.SceneObject.IsActiveInHierarchy then return end  -- the player is leaving
        body.Transform.Position = SceneObject.Find('Ways/Way ' .. number).Transform:Child(0).Position
        local reach = SceneObject.Copy(isle.Transform:Find('Reach').SceneObject)
        reach.Transform:SetParent(SceneObject.Find(number .. '_doll').Transform, false)
        reach:GetComponent(BubbleInfo):SetText(People.NameOf(number), '')
        reach:SetActive(true)
        people[number] = {place = body.Transform}
        walk(number)
    end)
end

-- --- What the player touches ---

local function onTap(object)
    local isDrag = draggedAt and Clock.UnscaledTime - draggedAt < 0.5  -- the client also reports a short drag as a tap
    if isDrag or not object then return end
    local place, person = object.Name:match('^To (%a+)$'), object.Name:match('^(%d+)_doll$')
    if place then
        Places.Go(Places[place])
    elseif person and tonumber(person) ~= People.Player then
        isle:ShowPlayerQuickChat(person, People.Greet(), 4)
    end
end

local function showScreen()
    panels.CreatePanel('UI_Isle_Panel', function(_, made)
        panel, screen = made, made:GetComponent(UIIsleCtrl)
        border = made.Transform:Find('Screen/Border'):GetComponent(BoxCollider2D)
        local cells = made.Transform:Find('List/Cells'):GetComponent(PrefabHelper)
        cells.onInitializeItemLua = function(cell, index)
            local who = People[index + 1]
            UITools.SetImageSprite(cell.Transform:Find('Face'):GetComponent(Image), UIConfigTypeEnum.Head, who.head)
            cell.Transform:Find('Name'):GetComponent(Text).Text = People.NameOf(index + 1)
            cell:GetComponent(Button).OnClick = function() follow(index + 1) end
        end
        cells:CheckAndCreateObjs(#People)
        local list, more = made.Transform:Find('List'):GetComponent(ScrollRect), made.Transform:Find('More').SceneObject
        screen.CellScrolledAction = function() more:SetActive(list.VerticalPosition > 0.02) end
        list.VerticalPosition = 1
    end, nil)
end

-- --- The player comes and goes ---

EventManager.Listen('OnPlace', function(place)
    if place == Places.Isle then
        LuaHelper.GetResManager():PreloadPrefabListAsync(People.Needed, nil)
        showScreen()
    elseif isle then
        isle.Lua_ClearGestureEventHandlers()
        isle:Clear()
        isle, chosen = nil, nil
        panels.ClosePanelUI(panel)
        panel = nil
        BubbleInfo.SetRoomAtLeft(0)
        LuaHelper.GetResManager():ClearPoolByList(People.Needed)
        Places.Unload(Places.Isle)  -- or the town would be seen with the isle's zoom
    end
end)
EventManager.Listen('OnArrive', function(place)
    if place ~= Places.Isle then return end
    isle, people, draggedAt = IsleOfConquestSceneControl.Instance, {}, nil
    view, focus = isle:GetComponent(HeadLookCameraConfigObj).m_Config, SceneObject.Find('/View').Transform
    isle.Lua_InitSceneBound {-2 * Reach.x, -2 * Reach.z, 2 * Reach.x, 2 * Reach.z}  -- wider than the isle: onDrag itself limits the view
    fit()
    isle.Lua_CameraFollowTarget(focus)
    isle.Lua_RegisterGestureEventHandlers(onTap, onDrag, function() draggedAt = nil end)
    isle.UpdateFun = look
    for number in ipairs(People) do bring(number) end
    local gulls = SceneObject.Find('Gulls').Transform
    for i = 0, gulls.ChildCount - 1 do gulls:Child(i).Position = Vector3(0, isle.Lua_GetRandomHeight(), 0) end
    print('The player is on the isle.')
end)
