-- The town, where the player walks about. What lies behind its doors are places of their own.
local Places = require 'Places/Places'

local Me = 1  -- the player's number among those who are in the town
local Needed = {Traveller = PoolRootType.ACTOR, PetSproutling = PoolRootType.ACTOR, Ui_Arrow_02 = PoolRootType.OTHER}

local town       -- while the player is there
local cameFrom   -- the place that he has left last
local isNew = true

-- --- The player comes and goes ---

local function enter()
    local entrances = {[Places.Guild] = SceneObjEnum.PF_Institute, [Places.Meadow] = not isNew and SceneObjEnum.PF_Start or nil}
    local _, at = town:GetSceneObjPos(entrances[cameFrom] or SceneObjEnum.PF_Born)
    town.IsCanJoyStickUntilAutoGoto = false  -- on a way, too
    town:CreateOwnPlayer('Traveller', 100, Me, LuaHelper.GetMe().NickName, at, false, true, 0)
    town:CreatePet('PetSproutling', 100, Me, at, true)
    if isNew then
        town:EnterTownWithFirstEnterTownAni(nil)
    elseif cameFrom == Places.Home then
        town:EnterTownWithLeaveHomeAni(nil)
    else
        town:EnterTownWithNoAni()
        town:SetCanUseJoyStick(true)
    end
    isNew = false
end

local function goHome()
    town:SetHomeDoorObstacleState(false)  -- or he stops before the door
    town:TryPlayGoHome(2.5, function() Places.Go(Places.Home) end)
end

-- --- Fingers ---

-- A tap meets all that lies under it, the nearest first. That counts, but for areas, which nobody sees.
local Taps, tapped = {}, nil
function Taps:OnObject(kind, place, object) tapped = tapped or kind ~= SceneClickObjTypeEnum.AreaFunc and {kind, place, object} end
function Taps:OnEnd()
    local kind, place, object = unpack(tapped or {})
    tapped = nil
    if kind == SceneClickObjTypeEnum.PointFunc then
        town:OwnPlayerGotoObj(object)
    elseif kind == SceneClickObjTypeEnum.Walk and town:OwnPlayerGoto(place) then
        town:CreateGroundEffect(place)
    end
end

function Taps:OnArrived(object)
    if object.Name == 'PF_Home' then goHome() end
    if object.Name == 'PF_Institute' then Places.Go(Places.Guild) end
end

EventManager.Listen('OnLeave', function(place) cameFrom = place end)
EventManager.Listen('OnPlace', function(place)
    if place == Places.Town then
        LuaHelper.GetResManager():PreloadPrefabListAsync(Needed, nil)
    elseif town then
        town:Release()
        town = nil
        LuaHelper.GetResManager():ClearPoolByList(Needed)
    end
end)
EventManager.Listen('OnArrive', function(place)
    if place ~= Places.Town then return end
    town = GameTownSceneControl.GetInst()
    town:SetPanCheckMoveValue(EventSystem.Current.DragThreshold, 0.5)  -- fingers tremble
    town:SetClickObjCallbackLuaFunc(Taps, Taps.OnObject, Taps.OnEnd, Taps.OnArrived, nil, nil)
    SceneObject.Find('Market area'):GetComponent(NodeRange):ReCreateCollider()
    enter()
end)
