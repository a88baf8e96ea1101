-- The world map, to which the balloon in the town leads. Its camera glides along a curve, and leaves the curve to visit the boss who guards
-- an island.
local Battlefield = require 'Places/Battlefield'
local Character = require 'Neighbors/Character'
local Places = require 'Places/Places'

local panels = VantorFramework.PanelManager
local cameras = LuaHelper.GetGameManager():GetGameModule('CameraModule')
local LongestFlight = 3  -- seconds: on slow phones, where a flight would take longer, the camera then jumps to its goal
-- The bosses by their numbers in the scene: what each looks like and, in `wild`, all whom the player fights there, itself first.
local Bosses = {
    {model = 'Bloomling', tint = {1, 0.92, 0.8}, mood = 0.3, size = 0.8, wild = {
        {kind = 'Sproutling', hasEvolved = true, place = 1, level = 3, size = 1, tint = {1, 0.92, 0.8}},
        {kind = 'Sproutling', place = 4, level = 1, size = 0.3, tint = {1, 0.78, 0.9}},
    }},
    {model = 'Craggling', tint = {0.62, 0.8, 1}, mood = 0.2, size = 0.8, wild = {
        {kind = 'Pebblet', hasEvolved = true, place = 1, level = 4, size = 1, tint = {0.62, 0.8, 1}},
        {kind = 'Pebblet', place = 3, level = 2, size = 0.3, tint = {0.62, 0.72, 1}},
    }},
    {model = 'Sproutling', tint = {1, 0.62, 0.3}, mood = 0.7, size = 1.1, wild = {
        {kind = 'Sproutling', place = 1, level = 5, size = 1.2, tint = {1, 0.62, 0.3}},
        {kind = 'Pebblet', place = 3, level = 2, size = 0.4, tint = {1, 0.62, 0.42}},
        {kind = 'Sproutling', place = 4, level = 2, size = 0.4, tint = {1, 0.62, 0.42}},
    }},
}
local Giant = 2.6

local map, challenges  -- nil while the player is elsewhere
local actors = {}
local flight           -- the routine that waits for the end of a flight to a boss or back
local goal, isThere    -- the boss to whom the camera flies, and whether it is there
local panel            -- the panel with the way back to the map

-- --- Between the map and a boss ---

local function fly(isOver, arrive)
    if flight then StopCoroutine(flight) end
    isThere = false
    flight = StartCoroutine(function()
        local start = Clock.Time
        Yield(function() return isOver() or Clock.Time - start > LongestFlight end)
        arrive()
    end)
end

local function showWayBack(on)
    if panel then panel.Transform:Find('Way').SceneObject:SetActive(on) end
end

local function visit(number)
    local view = SceneObject.Find('CameraAnchors/boss_' .. number).Transform.Position
    goal = number
    showWayBack(true)
    challenges:Focus(number, false)
    challenges.EnableCtrl = true
    fly(function() return Vector3.Distance(cameras.Pos, view) < 0.02 end, function()
        challenges:Focus(number, true)
        isThere = true
        Character.Say(actors[number], VoiceType.Idle1)
        actors[number]:PlayAnim(AnimType.DRAWCARD_JUMP1)
        print('The player stands before boss ' .. number .. '.')
    end)
end

-- Sets the camera's place on the map's curve to the island of the boss `goal`: there, the player sees the map again. The camera itself
-- doesn't move yet.
local function turnMap()
    map.CurvePect = math.min((2 * goal - 1) / 4, 1)
    for _ = 1, 100 do map:GetCurrentCamPosAndRot(nil, nil) end  -- each call moves this place on towards CurvePect
end

local function leave()
    turnMap()
    challenges:Back()
    fly(function() return map.Enabled end, function()
        challenges.EnableCtrl = false
        showWayBack(false)  -- not sooner: without this button, a second press of the back key would ask whether to end the game
        print('The player sees the map again.')
    end)
end

local function fight(number)
    isThere = false
    showWayBack(false)
    turnMap()
    Battlefield.Fight(Bosses[number].wild, function() Places.Go(Places.World) end, function()
        local beaten = Player.Recall('bosses') or {}
        beaten[tostring(number)] = true
        Player.Remember('bosses', beaten)
    end)
end

-- --- Fingers ---

local function numberOf(name) return tonumber(name:match('^boss_(%d+)$')) end

local function onMap(_, name)
    local number = numberOf(name)
    if number then visit(number) end
end

-- A tap on the boss begins the fight, one on another boss leads there, and anything else leads back to the map.
local function onBoss(_, name)
    if not isThere then return end
    local number = numberOf(name)
    if number == goal then fight(number) elseif number then visit(number) else leave() end
end

-- A long drag leads to the next boss, as one leafs through pages.
local function onDrag(way)
    local number = isThere and math.abs(way.x) > 20 * EventSystem.Current.DragThreshold and goal + (way.x < 0 and 1 or -1)
    if Bosses[number] then visit(number) end
end

-- --- The player comes and goes ---

local function enter()
    map = SceneObject.Find('Ombrevale'):GetComponent(AdventureMapCtrl)
    challenges = SceneObject.Find('Challenges'):GetComponent(AdvChallengeCtrl)
    challenges:Reset()
    challenges.TapAction = onBoss
    map:InitCallback(onMap, nil)
    challenges:GetComponent(LerpMoveCamera).OnPanFinished = onDrag
    local beaten = Player.Recall('bosses') or {}
    for number, who in ipairs(Bosses) do
        local at = challenges:GetBossAnchor(number).Position
        actors[number] = VantorFramework.ResourceManager.LoadPrefabSyncAndCreateActorCtrl(number, 1, at.x, at.y, at.z, 0, -1, who.model)
        Character.Dress(actors[number], who, Giant)
        SceneObject.Find('Signs/boss_' .. number).Transform:Find('Flag').SceneObject:SetActive(not beaten[tostring(number)])
    end
    panels.CreatePanel('UI_World_Panel', function(_, made)
        if not map then return panels.ClosePanelUI(made) end  -- the player has left
        panel = made
        panel:GetComponent(VantorFramework.LuaBehaviour):AddClick(panel.Transform:Find('Way/Back').SceneObject, leave)
    end, nil)
    print('The player sees the world.')
end

EventManager.Listen('OnPlace', function(place)
    if place == Places.World then
        local models = {}
        for _, who in ipairs(Bosses) do models[who.model] = PoolRootType.ACTOR end
        LuaHelper.GetResManager():PreloadPrefabListAsync(models, nil)  -- they stay loaded: the meadow needs some of them
    end
    if not map then return end
    if flight then StopCoroutine(flight) end
    for _, actor in ipairs(actors) do actor:Release() end
    if panel then panels.ClosePanelUI(panel) end
    map, challenges, actors, flight, isThere, panel = nil, nil, {}, nil, false, nil
end)
EventManager.Listen('OnArrive', function(place)
    if place == Places.World then enter() end
end)
