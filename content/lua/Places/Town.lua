-- The town, where the player walks about among others. What lies behind its doors are places of their own.
local Dialogue = require 'Story/Dialogue'
local Emoji = require 'Neighbors/Emoji'
local Joystick = require 'Places/Joystick'
local Page = require 'Pages/Page'
local People = require 'Neighbors/People'
local Places = require 'Places/Places'
local Texts = require 'Texts'

local Me, Friend = People.Player, People.Friend
local Needed = {Ui_Arrow_02 = PoolRootType.OTHER}  -- templates besides People.Needed: the mark where a tap has sent the player
-- People who always stand in the same place, by the numbers of the scene's objects "Npc_1" and so on. They call out the
-- first text, and say the second to a player who comes to them. With `tells`, they tell the next of these stories
-- instead, or of `tellsLater` once the first story has led the player to the isle.
local Folk = {
    {name = 'Rosa', model = 'Baker', says = {'FreshFruit', 'FreeFruit'}},
    {name = 'Edwin', model = 'Clerk', says = {'GuildMeetsHere', 'GoInToGuild'}},
    {name = 'Ida', model = 'Florist', says = {'WhoseEgg', 'StoneEgg'}},
    {name = 'Alma', model = 'Elder', says = {'KnowsAStory'}, tells = {1, 2}, tellsLater = {3, 4}},
}

-- Where the player appears when coming from these places.
local WaysIn = {
    [Places.Guild] = SceneObjEnum.PF_Institute, [Places.Isle] = SceneObjEnum.PF_Island, [Places.World] = SceneObjEnum.PF_AirShip,
}

local town      -- nil while the player is elsewhere
local cameFrom  -- the place that the player has left last
local isNew = true
local isHologram
local isListening  -- to somebody's story
local landing      -- the routine that waits for a tap to end the camera's flight
local calling      -- the routine in which people call out to the player

-- --- Who is there ---

local function bringPlayer(at, petAt)
    town.IsCanJoyStickUntilAutoGoto = false  -- the joystick also works on the way to a place
    town:CreateOwnPlayer(People[Me].model, 100, Me, People.NameOf(Me), at, false, true, 0)
    town:CreatePet(People[Me].pet, 100, Me, petAt, true)
    isHologram = false
end

local function bringOthers()
    for number = Friend, #People do
        local who = People[number]
        local isFriend = number == Friend
        local _, at = town:GetSceneObjPos(isFriend and SceneObjEnum.PF_Start or SceneObjEnum.PF_RankList)
        -- The friend stands beside the place where the player may appear.
        if isFriend then at = at + Vector3(1.8, 0, 0) else _, at = GameTownSceneControl.RandomPoint(at, 4) end
        town:CreateOtherPlayer(who.model, 100, number, who.name, at, false, not isFriend, 0)
        if who.pet then town:CreatePet(who.pet, 100, number, at, false) end
    end
    for number, who in ipairs(Folk) do town:CreateNPC(who.model, 100, number, who.name, 0) end
end

-- The client calls this when a character's model is loaded. The player's model only gets its shadow once it isn't hidden any more: a
-- hidden model can't get one.
local function onModel(number)
    if number ~= Me then return end
    StartCoroutine(function(here)
        Yield()
        Yield(function()
            local own = here:GetOwnPlayerObj()
            return town ~= here or own and own.IsActiveInHierarchy
        end)
        if town == here then town:ResetModelShadowCaster() end
    end, town)
end

-- --- What they say ---

local function say(number, line)
    local text = Texts.Dialogue(Folk[number].says[line], People.NameOf(Me))
    town:SetOneNPCHeadWord(number, text, 4, true)
end

local function callOut()
    local turn = 0
    while true do
        WaitForSeconds(6)
        if not isListening then say(turn % #Folk + 1, 1) end
        turn = turn + 1
    end
end

-- What the player writes in the chat also appears over their head, but for the emoji.
EventManager.Listen('OnTalk', function(line)
    local words = Emoji.TakeOut(line.text)
    if town and line.from == '' and not Str.IsBlank(words) then town:SetOwnHeadWord(words, 5, true) end
end)

-- --- Where they go ---

-- Returns how far the nearest person is from a place. The player and the friend don't count.
local function roomAt(place)
    local room = math.huge
    for number in ipairs(Folk) do room = math.min(room, Vector3.Distance(place, SceneObject.Find('Npc_' .. number).Transform.Position)) end
    for number = Friend + 1, #People do room = math.min(room, Vector3.Distance(place, select(2, town:GetOnePlayerPos(number)))) end
    return room
end

-- Returns where the player's way to a place ends: there, or before the obstacle that bars the way.
local function endOfWay(place)
    local way = NavMeshPath.New()
    town.OwnPlayerObj:GetComponent(NavMeshAgent):CalculatePath(NavMesh.Sample(place, 10) or place, way)
    return way.Corners.Count > 0 and way.Corners[way.Corners.Count - 1] or place
end

-- Taps:OnWay tells the server where the player goes, and the server sends the friend there by this function. The friend
-- stops to the left or right of the player, as the camera sees them, so as not to hide the player, or the person
-- whom the player talks to.
function Rpc.functions.WalkTo(number, x, y, z)
    if not town or not town.SceneObject.IsActiveInHierarchy then return end  -- the player has left, or is leaving
    local place, spots = endOfWay(Vector3(x, y, z)), {}
    for _, aside in ipairs {1.8, -1.8} do
        local spot = NavMesh.Sample(place + Camera.Main.Transform.Right * aside, 3)
        spot = spot and endOfWay(spot)
        local room = spot and math.min(roomAt(spot), Vector3.Distance(spot, place)) or 0  -- before a wall, spot may be the same place
        if room > 0 then table.insert(spots, {place = spot, room = room}) end
    end
    table.sort(spots, function(a, b) return a.room > b.room end)
    for _, spot in ipairs(spots) do
        if town:OnePlayerGoto(number, spot.place) then return print(People[number].name .. ' comes along.') end
        -- The friend is nearly there, and stays put, unless the player has come too close.
        if Vector3.Distance(select(2, town:GetOnePlayerPos(number)), select(2, town:GetOwnPlayerPos())) > 1.2 then return end
    end
end

-- Calls go(), or waits with that until the player has closed the page that was opened on the way.
local function onceRead(go)
    StartCoroutine(function(here)
        if Page.IsOpen() then Yield(function() return town ~= here or not Page.IsOpen() end) end
        if town == here then go() end
    end, town)
end

local function goHome()
    if landing then StopCoroutine(landing) end  -- otherwise, a tap would end the way home
    town:SetHomeDoorObstacleState(false)  -- or the player stops before the door
    town:SetCanUseJoyStick(false)
    town:TryPlayGoHome(1.5, function()
        onceRead(function() Places.Go(Places.Home) end)
    end)
end

-- A player who steers on towards home with the joystick goes in: the door stands open.
local function watchDoor(here)
    local _, door = here:GetSceneObjPos(SceneObjEnum.PF_Home)
    local right, ahead
    repeat
        right, ahead = Input.Axis('Horizontal'), Input.Axis('Vertical')
        local _, own = here:GetOwnPlayerPos()
        local isBefore = own.z > door.z and math.abs(own.x - door.x) < 1.2
        if isBefore and ahead > math.abs(right) and here.CanClick then return goHome() end
        Yield()
    until town ~= here or right == 0 and ahead == 0
end

local function turnToHologram()
    local body = town:GetOwnPlayerObj()
    if isHologram then town:RemoveHologramMaterial(body) else town:AddHologramMaterial(body) end
    isHologram = not isHologram
end

-- Sends the player to a place beside a person of the town, whom the player would hide otherwise.
local function visit(person)
    local place, _, own = person.Transform, town:GetOwnPlayerPos()
    local side = Vector3.Dot(own - place.Position, place.Right) < 0 and -1.5 or 1.5
    town:SetOwnPlayerTargetObj(person)
    town:OwnPlayerGoto(place.Position + place.Right * side)
end

local function listen(person, number)
    local own, place = town.OwnPlayerObj.Transform, person.Transform.Position
    own:LookAt(Vector3(place.x, own.Position.y, place.z))
    print(Folk[number].name .. ' talks to the player.')
    local who = Folk[number]
    if who.tells then Dialogue.Tell(Player.Recall('Isle') and who.tellsLater or who.tells) else say(number, 2) end
end

-- The client calls OnObject for all that lies under a tap, the nearest first, and then OnEnd. Only the nearest thing
-- counts, but taps go through areas, which are for walking into, and through pets, which make way.
local Taps, tapped = {}, nil
local Passed = {[SceneClickObjTypeEnum.AreaFunc] = true, [SceneClickObjTypeEnum.OwnPet] = true, [SceneClickObjTypeEnum.OtherPet] = true}
function Taps:OnObject(kind, place, object, number)
    if not Passed[kind] then tapped = tapped or {kind, place, object, number} end
end
function Taps:OnEnd()
    local kind, place, object, number = unpack(tapped or {})
    tapped = nil
    if kind == SceneClickObjTypeEnum.OwnPlayer then
        turnToHologram()
    elseif kind == SceneClickObjTypeEnum.OtherPlayer then
        town:SetOnePlayerHeadWord(number, People.Greet(), 4, true)
    elseif kind == SceneClickObjTypeEnum.PointFunc then
        if object.Name:find('^Npc_') then visit(object) else town:OwnPlayerGotoObj(object) end
    elseif kind == SceneClickObjTypeEnum.Walk then
        town:SetOwnPlayerTargetObj(nil)  -- or the last goal would count as reached again
        if town:OwnPlayerGoto(place) then town:CreateGroundEffect(endOfWay(place)) end
    end
end
local WaysOut = {PF_Institute = Places.Guild, PF_AirShip = Places.World, PF_Island = Places.Isle}
function Taps:OnArrived(object)
    onceRead(function()
        local person = tonumber(object.Name:match('^Npc_(%d+)$'))
        if person then listen(object, person) end
        if object.Name == 'PF_Home' then goHome() end
        if WaysOut[object.Name] then Places.Go(WaysOut[object.Name]) end
    end)
end
function Taps:OnWay(place)
    if town.CanClick then Rpc.Call('WalkTo', Friend, place.x, place.y, place.z) end  -- not while the player waits indoors or goes home
end

-- --- The player comes and goes ---

-- From now on, the player can go anywhere.
local function letGo()
    Joystick.Offer()
    EventManager.OnGlobalEvent('OnTown', town)
end

-- Ends the camera's flight after a tap on the town, but only when the finger is lifted: otherwise, the tap would also
-- send the player somewhere. Returns the function that the client has to call when a flight ends by itself. land() is
-- called in both cases.
local function untilTap(land)
    local isOver, isTap = false, false
    landing = StartCoroutine(function(here)
        repeat
            Yield()
            if Input.WasPressed() then isTap = not EventSystem.Current:IsPointerOverElement() end
            if isOver or town ~= here then return end
        until isTap and Input.WasReleased()
        here:EnterTownWithNoAni()
        here:SetCanUseJoyStick(true)
        land()
    end, town)
    return function()
        isOver = true
        land()
    end
end

-- On the first visit after each start of the game, and from home, players come out of their door. Otherwise, they stand where they have
-- come in. On the very first visit, the camera flies over the town before they come out.
local function enter()
    local function placeOf(place) return select(2, town:GetSceneObjPos(place)) end
    if isNew or cameFrom == Places.Home then
        bringPlayer(placeOf(SceneObjEnum.Other_Born0), placeOf(SceneObjEnum.PF_Born))
        local land = untilTap(function()
            print('The camera has landed.')
            letGo()
        end)
        if Player.Recall('Town') then town:EnterTownWithLeaveHomeAni(land) else town:EnterTownWithFirstEnterTownAni(land) end
        Player.Remember('Town', true)
    else
        local at = placeOf(WaysIn[cameFrom] or SceneObjEnum.PF_Start)
        bringPlayer(at, at)
        town:EnterTownWithNoAni()
        town:SetCanUseJoyStick(true)
        letGo()
    end
    isNew = false
end

-- Fingers tremble: a short movement is no drag.
local function steadyFingers()
    if town then town:SetPanCheckMoveValue(EventSystem.Current.DragThreshold, 0.5) end
end

EventManager.Listen('OnShape', steadyFingers)
-- During a story, taps don't send the player anywhere, even while its panel still loads. Nor do they for half a second afterwards:
-- the player may tap once more for another line.
EventManager.Listen('OnStory', function(isOn)
    isListening = isOn
    if not town then return end
    if isOn then return town:SetOwnPlayerCanClick(false) end
    StartCoroutine(function(here)
        WaitForSeconds(0.5)
        if town == here and not isListening then here:SetOwnPlayerCanClick(true) end
    end, town)
end)
EventManager.Listen('OnJoystickModeBegin', function()
    if not town then return end
    town:ResetCameraTarget()  -- the camera may look at somebody whom the player leaves now
    town:DeleteGroundEffect()  -- the mark where a tap has sent the player, who doesn't go there any more
    StartCoroutine(watchDoor, town)
end)
EventManager.Listen('OnPlayerChanged', function()
    if town then town:ModifyPlayerNickName(Me, People.NameOf(Me)) end
end)
EventManager.Listen('OnLeave', function(place) cameFrom = place end)
EventManager.Listen('OnPlace', function(place)
    local resources = LuaHelper.GetResManager()
    if place == Places.Town then
        resources:PreloadPrefabListAsync(People.Needed, nil)
        resources:PreloadPrefabListAsync(Needed, nil)
    elseif town then
        town:Release()
        town = nil
        StopCoroutine(calling)
        resources:ClearPoolByList(People.Needed)
        resources:ClearPoolByList(Needed)
    end
end)
EventManager.Listen('OnArrive', function(place)
    if place ~= Places.Town then return end
    town = GameTownSceneControl.GetInst()
    town:SetLoadModelOkFunc(onModel)
    town:SetClickObjCallbackLuaFunc(Taps, Taps.OnObject, Taps.OnEnd, Taps.OnArrived, Taps.OnWay, nil)
    steadyFingers()
    SceneObject.Find('Market area'):GetComponent(NodeRange):ReCreateCollider()
    enter()
    bringOthers()
    calling = StartCoroutine(callOut)
end)
