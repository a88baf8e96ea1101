-- The guild hall, where the members meet.
local Eye = require 'Places/Eye'
local Places = require 'Places/Places'

local Me = 1  -- the player's number among the members
local Needed = {Traveller = PoolRootType.ACTOR}
local hall  -- while the player is there

EventManager.Listen('OnPlace', function(place)
    if place == Places.Guild then
        LuaHelper.GetResManager():PreloadPrefabListAsync(Needed, nil)
    elseif hall then
        hall:Release()
        hall = nil
        LuaHelper.GetResManager():ClearPoolByList(Needed)
    end
end)
EventManager.Listen('OnArrive', function(place)
    if place ~= Places.Guild then return end
    hall = GameGuildSceneControl.GetInst()
    Eye.LookIntoRoom()
    hall:CreateOtherPlayer('Traveller', 100, Me, LuaHelper.GetMe().NickName, Vector3(0, 0, -4), false, 0, true)
end)
