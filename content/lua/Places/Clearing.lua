-- The clearing, where one monster sings for another for as long as the player likes. The camera changes its view by itself
-- until a finger moves it round the two monsters.
local Character = require 'Neighbors/Character'
local KeyCursor = require 'KeyCursor'
local Neighbors = require 'Neighbors/Neighbors'
local Places = require 'Places/Places'
local Texts = require 'Texts'
local Clearing = {}

local battle, resources, panels = VantorBattleEngine, VantorFramework.ResourceManager, VantorFramework.PanelManager
local Needed = {Serenade = PoolRootType.SKILL}
local Singer, Listener = 1, 2

local performers, isPaused = {}, false
local song, audience, panel, buttons
local words  -- the label that shows the words of the song, line after line
local views  -- what the camera will look at: each {seconds from the beginning, function}

local function bring(number, egg, side)
    local neighbor = Neighbors.Find(egg)
    local actor = resources.LoadPrefabSyncAndCreateActorCtrl(number, 1, side * 1.6, 0, 0, -side, -0.8, egg:match('^%a+'))
    Character.Dress(actor, neighbor.traits)
    performers[number] = actor
end

-- --- The camera ---

local isWithFingers = false

local function leaveToFingers(isLeft)
    isWithFingers = isLeft
    battle.ActiveBattleCamera(not isLeft)
    battle.ActiveTouchCamera(isLeft)
end

local function lookAtBoth() battle.CameraLookAtPos(2) end
local function lookAtSinger() battle.CameraLookAtActor(performers[Singer], false) end

local function isOnScreen(touch) return EventSystem.Current and EventSystem.Current:IsPointerOverElement(touch.FingerId) end

local function lookOn()
    leaveToFingers(false)
    lookAtBoth()
    local seconds = 0  -- since the song began, without pauses
    views = {{3, lookAtSinger}, {7, lookAtBoth}}
    while true do
        local touches = Input.Touches
        if touches.Count > 0 and not isOnScreen(touches[0]) then return leaveToFingers(true) end
        if views[1] and seconds > views[1][1] then table.remove(views, 1)[2]() end
        Yield()
        if not isPaused then seconds = seconds + Clock.DeltaTime end
    end
end

local function stopLooking()
    if audience then StopCoroutine(audience) end
    audience = nil
end

-- --- The song ---

local function write(button, text)
    buttons:Find(button .. '/Caption'):GetComponent(Text).Text = Texts.Interface(text)
end

local function show(button, on) buttons:Find(button).SceneObject:SetActive(on) end

local function pause(on)
    isPaused = on
    battle.Pause(on)
    battle.ActiveBattleCamera(not on and not isWithFingers)
    for _, performer in ipairs(performers) do performer:Pause(on) end
    words.Enabled = not on
    write('Pause', on and 'GoOn' or 'Pause')
end

local function jumpForJoy()
    for _, performer in ipairs(performers) do
        Character.Say(performer, VoiceType.Idle1)
        performer:PlayAnim(AnimType.DRAWCARD_JUMP1)
    end
    WaitForSeconds(performers[Singer].m_kAnimCtrl:GetAnimLength(AnimType.DRAWCARD_JUMP1))
    if not panel then return end  -- the player has left
    for _, performer in ipairs(performers) do
        performer:StopAnim(AnimType.DRAWCARD_JUMP1)
        performer:PlayAnim(AnimType.IDLE)
    end
end

local function perform()
    song = battle.PlayTimeLine('Serenade', performers[Singer].SceneObject, performers[Listener].SceneObject, PlayTimeLineMode.DEFAULT_MODE)
    song.CompleteCallFunc = function()
        if not panel then return end
        print('The song is over.')
        StartCoroutine(jumpForJoy)
        write('Thanks', 'OnceMore')
        show('Thanks', true)
        show('Pause', false)
        KeyCursor.Select(KeyCursor.Selected() or buttons:Find('Thanks').SceneObject)
        words.SceneObject:SetActive(false)
    end
    write('Thanks', 'ThankYou')
    write('Pause', 'Pause')
    show('Pause', true)
    buttons.SceneObject:SetActive(true)
    words.SceneObject:SetActive(true)
    stopLooking()
    audience = StartCoroutine(lookOn)
end

local function showButtons()
    panels.CreatePanel('UI_Clearing_Panel', function(_, made)
        panel, buttons, words = made, made.Transform:Find('Song'), made.Transform:Find('Words'):GetComponent(UIAutoScrollText)
        local screen = panel:GetComponent(VantorFramework.LuaBehaviour)
        buttons.SceneObject:SetActive(false)  -- until somebody sings
        KeyCursor.Lead(panel.Transform:Find('Cursor'), buttons:Find('Thanks'))
        screen:AddClick(buttons:Find('Pause').SceneObject, function() pause(not isPaused) end)
        screen:AddClick(buttons:Find('Thanks').SceneObject, function()
            if not song:IsPlaying() then return perform() end
            pause(false)
            song:StopLoop()
            show('Thanks', false)  -- the song ends after this verse
            show('Pause', false)
            views = {}
            lookAtBoth()  -- at the end, the listener answers
        end)
    end, nil)
end

-- --- The player comes and goes ---

function Clearing.Enter()
    Places.Go(Places.Clearing, function()
        LuaHelper.GetResManager():PreloadPrefabListAsync(Needed, nil)
        bring(Singer, 'Sproutling of Egg 1', -1)
        bring(Listener, 'Pebblet of Egg 1', 1)
        showButtons()
    end, function()
        battle.GetBattleCameraRoot()
        battle.CameraLookAtPos(5, true)
        perform()
    end)
end

EventManager.Listen('OnLeave', stopLooking)  -- the scene is hidden before 'OnPlace' comes, and the camera wouldn't find its views any more
EventManager.Listen('OnPlace', function(place)
    if not panel or place == Places.Clearing then return end
    if isPaused then pause(false) end
    panels.ClosePanelUI(panel)
    panel = nil
    stopLooking()
    battle.ActiveBattleCamera(false)
    battle.ActiveTouchCamera(false)
    battle.StopAllTimeLine()
    for _, performer in ipairs(performers) do performer:Release() end
    LuaHelper.GetResManager():ClearPoolByList(Needed)
end)

return Clearing
