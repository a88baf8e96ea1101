-- The guild hall, where the player meets the others. All of it is in view, so no camera follows him.
local Eye = require 'Places/Eye'
local Joystick = require 'Places/Joystick'
local People = require 'Neighbors/People'
local Places = require 'Places/Places'

local hall  -- while the player is there

-- Where the others like to stand, and where a finger can send the player.
local function showThings()
    local things, numbers = SceneObject.Find('Things').Transform, {}
    for i = 0, things.ChildCount - 1 do
        hall:SetSceneObjPos(i, things:Child(i))
        numbers[things:Child(i).Name] = i
    end
    SceneObject.Find('Floor'):GetComponent(BoxCollider).Enabled = false  -- a tap tells the farthest thing, and that would always be this
    hall.GetClickObjFun = function(name)
        local person = tonumber(name:match('^OtherPlayer_(%d+)_doll$'))
        if numbers[name] then
            hall:OnePlayerGoto(People.Player, select(2, hall:GetSceneObjPos(numbers[name])))
        elseif person and person ~= People.Player then
            hall:SetOnePlayerHeadWord(person, People.Greet(), 4, true)
        end
    end
end

EventManager.Listen('OnPlace', function(place)
    if place == Places.Guild then
        LuaHelper.GetResManager():PreloadPrefabListAsync(People.Needed, nil)
    elseif hall then
        hall:Release()
        hall = nil
        LuaHelper.GetResManager():ClearPoolByList(People.Needed)
    end
end)
EventManager.Listen('OnArrive', function(place)
    if place ~= Places.Guild then return end
    hall = GameGuildSceneControl.GetInst()
    Eye.LookIntoRoom()
    showThings()
    for number, who in ipairs(People) do
        local isPlayer = number == People.Player
        local at = isPlayer and Vector3(0, 0, -4) or Vector3(number * 4 - 14, 0, number % 2 * 3 - 2)
        hall:CreateOtherPlayer(who.model, 130, number, People.NameOf(number), at, not isPlayer, 0, isPlayer)
    end
    Joystick.Offer()
    print('The player is in the guild hall.')
end)
