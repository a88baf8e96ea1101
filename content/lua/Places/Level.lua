-- An adventure level: a way through the woods, and a cave behind a door. Monsters come to whoever comes near them, and fight.
local Battlefield = require 'Places/Battlefield'
local Character = require 'Neighbors/Character'
local Joystick = require 'Places/Joystick'
local Neighbors = require 'Neighbors/Neighbors'
local People = require 'Neighbors/People'
local Places = require 'Places/Places'
local Level = {}

local Me = People.Player
local Needed = {BCommon_Box_Gold = PoolRootType.OTHER}  -- templates besides People.Needed
for _, name in ipairs {'Ui_Arrow_02', 'Cut_Screen', 'Door_201'} do Needed[name] = PoolRootType.OTHER end
-- The monsters by their numbers in the scene: what each looks like and, in `wild`, all whom the player fights there, itself first.
local Monsters = {
    {model = 'Pebblet', tint = {0.62, 0.72, 1}, mood = 0.5, size = 1.1, wild = {
        {kind = 'Pebblet', place = 1, level = 2, size = 0.9, tint = {0.62, 0.72, 1}}, {kind = 'Sproutling', place = 4, level = 1, size = 0.4, tint = {1, 0.62, 0.42}},
    }},
    {model = 'Craggling', tint = {1, 0.7, 0.95}, mood = 0.5, size = 0.9, wild = {
        {kind = 'Pebblet', hasEvolved = true, place = 3, level = 3, size = 0.8, tint = {1, 0.7, 0.95}}, {kind = 'Pebblet', place = 2, level = 1, size = 0.4, tint = {1, 0.78, 0.9}},
    }},
}
local Host, HostNode = 3, 11  -- the person who rests at the end of the way: the number in People, and the one in the level
local Parts = {'Woods', 'Cave'}  -- door 1 leads out of the first one, door 2 out of the second

local level
local here           -- the number of the part that the player is in
local isBusy         -- the player has met a monster, or goes through a door: taps and the joystick are ignored meanwhile
local isNear = {}    -- by the numbers of monsters, as the next two tables: the player is near this monster's home
local isTired = {}   -- the player has just fought this monster: it leaves the player alone until they come again, or tap on it
local isBeaten = {}
local stay           -- where the player was when a fight began: {place = , part = , monster = }
local cameFrom, lastLeft

local function spot(name) return SceneObject.Find('Spots/' .. name).Transform end

-- --- Who is there ---

local function letMove(can)
    isBusy = not can
    level.CanClick = can
    level:SetOwnPlayerCanRunState(can)
end

-- Moves the camera to a place in this part of the level. From then on, the camera stops where the part ends.
local function lookAt(part, place)
    here = part
    level:SetCameraPosLeftLimitObj(spot(Parts[part] .. ' left').SceneObject)
    level:SetCameraPosRightLimitObj(spot(Parts[part] .. ' right').SceneObject)
    level:ResetLastOkCameraPos()
    level:ResetCameraPos(Vector3(place.x, 0, 0))  -- without place.z: the camera is at the same distance everywhere
end

local function bringPet(place)
    level:CreatePet(People[Me].pet, 100, Me, place + Vector3.Left, true)  -- where the player doesn't hide the pet
end

local function bringPlayer(part, place)
    level:CreateOwnPlayer(People[Me].model, 100, Me, '', place, 0, false, true)
    bringPet(place)
    lookAt(part, place)
end

-- Loads a monster. The one that was beaten in the latest fight falls, and leaves its gold. Monsters that were beaten before stay away
-- until the player has left the level for more than a fight.
local function bringMonster(number)
    local who, isGoing = Monsters[number], isBeaten[number]
    if isGoing and stay.monster ~= number then return end
    level:LoadNode(who.model, 100, spot('Monster ' .. number), number, false, not isGoing, function()
        Character.Dress(level:GetNodeActorCtrl(number), who)
        -- An area around the monster: the two meet as soon as the player is in it, and a tap needn't hit the model itself.
        local reach = SceneObject('Reach')
        reach.Transform:SetParent(level:GetNodeObj(number).Transform, false)
        reach:AddComponent(NodeRange):SetRangeLength(2.4, 0, 0)
        if isGoing then level:DelayCallLuaFunction(0.7, function() level:NodeDie(number, true, nil) end) end
    end)
end

-- --- Whom the player meets ---

local function fight(number)
    if isBusy or isTired[number] then return end
    letMove(false)
    level:StopOwnPlayerAutoGoTo()
    level:LetNodeStopMove(number)
    local body = level:GetNodeObj(number).Transform
    level:SetNodeModelCustomPosRot(number, body.Position, body.LocalRotation, false)  -- ends the walk: LetNodeStopMove doesn't
    level:LetNpcFaceToPlayer(number)
    level:LetPlayerFaceToNpc(number)
    local actor = level:GetNodeActorCtrl(number)
    Character.Say(actor, VoiceType.Idle1)
    StartCoroutine(function()
        Yield()  -- its walk ends with this frame, and would end the jump, too
        actor:PlayAnim(AnimType.DRAWCARD_JUMP1)
    end)
    print('The player meets monster ' .. number .. '.')
    level:DelayCallLuaFunction(1, function()
        stay = {place = level.PlayerMoveObj.Transform.Position, part = here, monster = number}
        Battlefield.Fight(Monsters[number].wild, function(hasWon)
            isBeaten[number], isTired[number] = hasWon, true
            Places.Go(Places.Level)
        end)
    end)
end

local function approach(number)
    if isBusy or isTired[number] or not level:GetNodeModelObj(number) then return end
    level:LetNodeStartMonsterEvent(number)
    local _, isThere = level:NodeMonsterMoveToPlayer(number, nil)
    if isThere then fight(number) end
end

-- The monster and the player should have met now. If the player has gone on, it follows, but not far from its home.
local function meet(number)
    local way = Vector3.Distance(level:GetNodeObj(number).Transform.Position, level.PlayerMoveObj.Transform.Position)
    if way < 2.5 then return fight(number) end
    if isNear[number] then return approach(number) end
    level:LetNodeCanMove(number)
    level:LetNpcRandomWalk(number, spot('Monster ' .. number).Position, 6)
end

-- Returns the number of the monster to which this object belongs, or nil.
local function findMonster(object)
    local whole = object.Transform.Parent and object.Transform.Parent.SceneObject
    for number in ipairs(Monsters) do
        if whole and (whole == level:GetNodeObj(number) or whole == level:GetNodeModelObj(number)) then return number end
    end
end

-- --- Doors ---

-- The signs over doors are drawn over everything, also over the transition in Level.Enter: so they are hidden while it plays.
local function showSigns(on) BubbleInfo.SetUICanvas3DObjShow(on) end

-- Puts the player into a part of the level, where the Transform `at` is. As a transition, a still picture of what
-- was seen before opens like a door.
function Level.Enter(part, at)
    if isBusy or not level then return end
    local from = level
    letMove(false)
    Audio.Play(Audio.Door)
    local function goOn()
        if level ~= from then return end
        showSigns(true)
        letMove(true)
    end
    if not pcall(level.DoSwitchScreen, level, 0, 0, true, goOn) then goOn() end  -- fails just after the arrival, while its templates load
    showSigns(not isBusy)
    level:SetOwnPlayerCustomPosRot(at.Position, at.Rotation, false)
    bringPet(at.Position)
    lookAt(part, at.Position)
    Joystick.LetGo()  -- or the player would go straight back
    print('The player is in the ' .. Parts[part]:lower() .. '.')
end

-- --- What the player comes near ---

local Ranges = {
    Monster = function(monster)
        isNear[monster] = true
        approach(monster)
    end,
    Door = function(door) Level.Enter(3 - door, spot('Door ' .. 3 - door)) end,
    Landing = function() Places.Go(cameFrom or Places.Town) end,
}

local function onEnter(object)
    local kind, number = object.Name:match('^(%a+) ?(%d*)$')
    local monster = findMonster(object)
    if monster then
        meet(monster)
    elseif Ranges[kind] and object.Transform.Parent.Name == 'EventRootNode' then
        Ranges[kind](tonumber(number))
    end
end

local function onExit(object)
    local monster = tonumber(object.Name:match('^Monster (%d+)$'))
    if monster then isNear[monster], isTired[monster] = nil, nil end
end

local function say(text)
    local words = spot('Person 1'):Find('Words')
    words.SceneObject:SetActive(text ~= nil)
    if text then words:GetComponent(BubbleInfo):SetText(text, '') end
end

local greetings = 0
local function greet()
    greetings = greetings + 1
    local this = greetings
    level:LetNpcFaceToPlayer(HostNode)
    say(People.Greet())
    level:DelayCallLuaFunction(4, function()
        if greetings == this then say(nil) end
    end)
end

-- The client calls this when the player comes into an area, and when isInFront changes: whether the player is in front of the area.
local function onStay(object, isInFront)
    if object.Name == 'Person 1' and isInFront then greet() end
end

-- --- Fingers ---

-- The frame of the last tap. The client calls onTap for each thing under a finger, the nearest first, but only the nearest monster, door
-- or ground counts.
local tappedIn

-- Returns where the ray under a finger meets a plane.
local function meetPlane(finger, normal, place)
    local ray = level:GetSubCamera():ScreenPointToRay(Vector3(finger.x, finger.y, 0))
    return ray:At(Plane.Hit(Plane.New(normal, place), ray) or 0)
end

-- Returns the place on the way that a finger means. If the finger is below or above the way in the picture, this is the place on the
-- way's edge that is straight above or below the finger.
local Edges = {-2.8, 2.4}
local function pointUnder(finger)
    local near, far = meetPlane(finger, Vector3.Forward, Vector3(0, 0, Edges[1])), meetPlane(finger, Vector3.Forward, Vector3(0, 0, Edges[2]))
    return near.y < 0 and near or far.y > 0 and far or meetPlane(finger, Vector3.Up, Vector3.Zero)
end

-- A touch on the person who rests at the end of the way, or on what is behind, means that the player wants to talk.
-- Then this returns a place beside the person, on the player's side, where neither hides the other; otherwise nil.
local function placeBeforeHost(finger)
    local host, own = spot('Person 1').Position, level.PlayerMoveObj.Transform.Position
    local touched = meetPlane(finger, Vector3.Forward, host)
    if math.abs(touched.x - host.x) > 0.9 or touched.y < -0.3 then return end
    return host + Vector3(own.x < host.x and -1 or 1, 0, -2.4)
end

local function onTap(object)
    local parent = object.Transform.Parent
    local monster = findMonster(object)
    local isDoor = object.Name:find('^Door ') or object.Name == 'Landing'
    local isGround = parent and parent.Name == 'Ground'
    if tappedIn == Clock.FrameCount or not (monster or isDoor or isGround) then return end
    tappedIn = Clock.FrameCount
    local finger = Input.PointerPosition
    local host = isGround and placeBeforeHost(finger)
    local place = host or isGround and pointUnder(finger) or object.Transform.Position
    if monster then
        isTired[monster] = nil  -- the player wants this fight
        place = Vector3.MoveTowards(place, level.PlayerMoveObj.Transform.Position, 1.3)
    end
    place = NavMesh.Sample(Vector3(place.x, 0, place.z), 30)
    VantorBattleEngine.PlayEffectOnPosition('Ui_Arrow_02', place.x, place.y, place.z, 1)
    level:LetOwnPlayerAutoGoTo(place, function()
        if monster and level:GetNodeObj(monster) then meet(monster) end
        if host then
            level:LetPlayerFaceToNpc(HostNode)
            greet()
        end
    end)
end

local function steadyFingers()
    if level then level:SetPanCheckMoveValue(EventSystem.Current.DragThreshold, 0.5) end
end

-- --- The player comes and goes ---

EventManager.Listen('OnShape', steadyFingers)
EventManager.Listen('OnLeave', function(place)
    lastLeft = place
    if place ~= Places.Level and place ~= Places.Battlefield then cameFrom = place end
end)
EventManager.Listen('OnPlace', function(place)
    local resources = LuaHelper.GetResManager()
    if place == Places.Level then
        resources:PreloadPrefabListAsync(People.Needed, nil)
        resources:PreloadPrefabListAsync(Needed, nil)
    elseif level then
        level:ReleaseSwitchScreen()
        showSigns(true)
        level:ResetAll()
        level = nil
        resources:ClearPoolByList(People.Needed)
        resources:ClearPoolByList(Needed)
    end
end)
EventManager.Listen('OnArrive', function(place)
    if place ~= Places.Level then return end
    if lastLeft ~= Places.Battlefield then stay, isBeaten, isTired = nil, {}, {} end
    isNear = {}
    level = SceneObject.Find('Level'):GetComponent(AdventureLevelCtrl)
    level:InitLevel()
    level:SetSwitchScreenParam(24, 720)
    level:SetTapCallbackFunc(onTap)
    level:SetEventRangeFunc(onEnter, onExit, onStay)
    steadyFingers()
    local ranges = SceneObject.Find('EventRootNode').Transform
    for i = 0, ranges.ChildCount - 1 do ranges:Child(i):GetComponent(NodeRange):ReCreateCollider() end
    bringPlayer(stay and stay.part or 1, stay and stay.place or spot('Start').Position)
    if #Neighbors.all > 0 then  -- else the player has no monsters that could fight
        for number in ipairs(Monsters) do bringMonster(number) end
    end
    level:LoadNode(People[Host].model, 100, spot('Person 1'), HostNode, false, false, nil)
    say(nil)  -- the player may have left last time before the person's words were over
    letMove(true)
    Joystick.Offer()
    print('The player is in the level.')
end)

-- Returns the scene's AdventureLevelCtrl, or nil while the player isn't there.
function Level.Controller() return level end

return Level
