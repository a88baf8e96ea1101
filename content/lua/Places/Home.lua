-- The player's own room, behind the door in the town.
local Eye = require 'Places/Eye'
local Places = require 'Places/Places'

local Needed = {Traveller = PoolRootType.ACTOR}
local home  -- while the player is there

EventManager.Listen('OnPlace', function(place)
    if place == Places.Home then
        LuaHelper.GetResManager():PreloadPrefabListAsync(Needed, nil)
    elseif home then
        home:ReleaseObj()
        home = nil
        LuaHelper.GetResManager():ClearPoolByList(Needed)
    end
end)
EventManager.Listen('OnArrive', function(place)
    if place ~= Places.Home then return end
    home = GameHomeSceneControl.GetInst()
    Eye.LookIntoRoom()
    home:CreateHomePlayer('Traveller', 100, 1, LuaHelper.GetMe().NickName, Vector3.Zero)
end)
