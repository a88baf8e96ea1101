-- The player's own room, behind the door in the town. The pet has a cushion there.
local Eye = require 'Places/Eye'
local People = require 'Neighbors/People'
local Places = require 'Places/Places'
local Things = require 'Places/Things'

local Me = People[People.Player]
local Needed = {[Me.model] = PoolRootType.ACTOR, [Me.pet] = PoolRootType.ACTOR}
local home, pet  -- nil while the player is elsewhere

-- A thing that a finger has touched moves a little, and listeners of 'OnThing' get its name: the chest opens the player's
-- bag, and the table the mail.
local function touch(name)
    local thing = SceneObject.Find('Things/' .. name)
    if not thing then return end
    Things.Resize(thing, Vector3(1.06, 0.94, 1.06), Vector3.One, 0.25)
    if name == 'Fireplace' then
        local fire = SceneObject.Find('Hearth').Transform:Child(0).SceneObject
        fire:SetActive(not fire.IsActive)
    end
    EventManager.OnGlobalEvent('OnThing', name)
end

EventManager.Listen('OnPlace', function(place)
    if place == Places.Home then
        LuaHelper.GetResManager():PreloadPrefabListAsync(Needed, nil)
    elseif home then
        home:ReleaseObj()
        pet:Release()
        home, pet = nil, nil
        LuaHelper.GetResManager():ClearPoolByList(Needed)
    end
end)
EventManager.Listen('OnArrive', function(place)
    if place ~= Places.Home then return end
    home = GameHomeSceneControl.GetInst()
    Eye.LookIntoRoom()
    home:CreateHomePlayer(Me.model, 100, People.Player, People.NameOf(People.Player), Vector3.Zero)
    home.GetClickObjFun = touch
    local cushion = SceneObject.Find('Cushion').Transform.Position
    pet = VantorFramework.ResourceManager.LoadPrefabSyncAndCreateActorCtrl(1, 1, cushion.x, 0.06, cushion.z, -0.4, -1, Me.pet)
    pet.Transform.LocalScale = Vector3.One * 1.4
    print('The player is at home.')
end)
