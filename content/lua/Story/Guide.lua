-- After the old woman's first story, the player always has her compass in the town. Until the first press, all the rest of
-- the screen is dark. Each press shows or hides a trail of arrows on the ground, which leads to the harbour.
local Dialogue = require 'Story/Dialogue'
local KeyCursor = require 'KeyCursor'
local Page = require 'Pages/Page'
local Places = require 'Places/Places'
local Guide = {}

local Panels, Story, Goal = VantorFramework.PanelManager, 1, 'PF_Island'
local compass            -- a button on UI_Buttons_Panel
local town               -- nil while the player is elsewhere
local isKnown            -- the player has pressed the compass, in this run of the game or an earlier one
local isLeading = false  -- there is a trail whenever the player is in the town
local lesson             -- the panel that darkens the screen
local isComing = false   -- the panel of the lesson still loads

-- --- The way ---

local function turnSign(to) SceneObject.Find('Signpost/Sign'):GetComponent(TutorialLookAt):LookAt(to) end

-- Turns the signpost to the harbour while the player looks on.
local function turnSignSlowly()
    local goal = SceneObject.Find('Signpost/Goal')
    Motiva.uTweenGameObjectTranslate.Begin(goal, goal, SceneObject.Find(Goal), 1.2)
    turnSign('Signpost/Goal')
end

local function layTrail(here)
    Yield(function() return town ~= here or here:GetOwnPlayerObj() end)  -- the trail begins at the player
    if town == here and isLeading then TutorialNav.Instance:SetTarget('TrailArrow', Goal) end
end

local function lead(on)
    isLeading = on
    print(on and 'A trail leads to the harbour.' or 'The trail is gone.')
    if not on then TutorialNav.Instance:Hide() elseif town then StartCoroutine(layTrail, town) end
end

-- --- The lesson ---

local function endLesson()
    if not lesson then return end
    Panels.ClosePanelUI(lesson)
    lesson = nil
end

-- Darkens the screen but for the compass. The cover appears last: whatever fails before, nobody is left behind a cover without a hole.
local function cover()
    local helper, page = lesson:GetComponent(TutorialHelper), lesson.Transform:Find('Cover')
    local isHigh = lesson.Transform:InverseTransformPoint(compass.Transform.Position).y > 0
    page:Find('Arrow').LocalEulerAngles = Vector3(0, 0, isHigh and 180 or 0)
    helper:SetTarget(compass.Transform, true)
    helper:ArrowFollow(isHigh and ElementSide.Bottom or ElementSide.Top)
    page.SceneObject:SetActive(true)
end

local function uncover()
    lesson.Transform:Find('Cover').SceneObject:SetActive(false)
    lesson:GetComponent(TutorialHelper):ReleaseFollow()
end

-- The compass may disappear at any time: behind a page, or while somebody speaks. Then the cover goes, so that the player
-- can use the page or answer, and the lesson begins anew when the compass has come back.
local function teach()
    local helper, found = lesson:GetComponent(TutorialHelper), nil
    local function isThere()
        return found and not found:__eq(nil) and found.IsActiveInHierarchy and found:GetComponent(Button):CanBeUsed() and not Page.IsOpen()
    end
    helper.FindAction = function(object) found = object end
    while true do
        helper:FindGameObject('Things/Compass', 0, 0)
        Yield(isThere)
        cover()
        while isThere() do
            -- Keeps the keyboard focus on the compass, unless a message box covers it.
            if not EventSystem.IsCovered(compass) then KeyCursor.Select(compass) end
            Yield()
        end
        uncover()
        found = nil
    end
end

local function beginLesson()
    if lesson or isComing then return end
    isComing = true
    Panels.CreatePanel('UI_Guide_Panel', function(_, panel)
        isComing = false
        if isKnown or not town then return Panels.ClosePanelUI(panel) end  -- the compass was pressed or the town left meanwhile
        lesson = panel
        panel:GetComponent(VantorFramework.LuaBehaviour):StartRoutine(WrapLuaCoroutine(teach))
    end, nil)
end

-- --- When ---

local function press()
    endLesson()  -- first: whatever fails, the player isn't locked in
    if not isKnown then
        isKnown = true
        Player.Remember('Compass', true)
        if town then turnSignSlowly() end
    end
    lead(not isLeading)
end

local function offer()
    local hasCompass = town ~= nil and Dialogue.WasTold(Story)
    compass:SetActive(hasCompass)
    if hasCompass and not isKnown then beginLesson() end
end

-- screen: UI_Buttons_Panel, with the player's things.
function Guide.Begin(screen)
    compass, isKnown = screen.Transform:Find('Things/Compass').SceneObject, Player.Recall('Compass') == true
    screen:GetComponent(VantorFramework.LuaBehaviour):AddClick(compass, press)
    EventManager.Listen('OnStoryTold', offer)
    EventManager.Listen('OnTown', function(here)
        town = here
        offer()
        if isKnown then turnSign(Goal) end
        if isLeading then StartCoroutine(layTrail, town) end
    end)
    -- Hides the trail while the streets are still there: without them, it would search for a way in vain. If the player
    -- presses the compass on the way out of the town, the effect is only seen at the next visit.
    EventManager.Listen('OnLeave', function()
        town = nil
        if isLeading then TutorialNav.Instance:Hide() end
    end)
    EventManager.Listen('OnPlace', function(place)
        isLeading = isLeading and place ~= Places.Isle
        -- From now on, the old woman tells other stories: she has asked the player to come back after a visit to the isle.
        if place == Places.Isle and Dialogue.WasTold(Story) then Player.Remember('Isle', true) end
        endLesson()
        offer()
    end)
end

return Guide
