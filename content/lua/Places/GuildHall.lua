-- The guild hall, where the player meets the people of the town. All of it is in view, so the camera follows nobody.
local Eye = require 'Places/Eye'
local Joystick = require 'Places/Joystick'
local People = require 'Neighbors/People'
local Places = require 'Places/Places'

local Needed = {Ui_Arrow_02 = PoolRootType.OTHER}  -- templates besides People.Needed: the mark where a tap has sent the player
local hall  -- nil while the player is elsewhere

-- The client calls this with the name of the farthest thing under a finger, which is mostly the floor. The player means the
-- nearest one, which this function has to find by itself.
local function onTap()
    local finger = Input.PointerPosition
    local hit = Physics.Raycast(Camera.Main:ScreenPointToRay(Vector3(finger.x, finger.y, 0)))
    local person = hit and tonumber(hit.Object.Name:match('^OtherPlayer_(%d+)_doll$'))
    if person and person ~= People.Player then return hall:SetOnePlayerHeadWord(person, People.Greet(), 4, true) end
    local place = hit and not person and NavMesh.Sample(hit.Point, 10)
    if place and hall:OnePlayerGoto(People.Player, place) then
        VantorBattleEngine.PlayEffectOnPosition('Ui_Arrow_02', place.x, place.y, place.z, 1)
    end
end

EventManager.Listen('OnPlace', function(place)
    local resources = LuaHelper.GetResManager()
    if place == Places.Guild then
        resources:PreloadPrefabListAsync(People.Needed, nil)
        resources:PreloadPrefabListAsync(Needed, nil)
    elseif hall then
        hall:Release()
        hall = nil
        resources:ClearPoolByList(People.Needed)
        resources:ClearPoolByList(Needed)
    end
end)
EventManager.Listen('OnArrive', function(place)
    if place ~= Places.Guild then return end
    hall = GameGuildSceneControl.GetInst()
    hall.IsCanJoyStickUntilAutoGoto = false  -- the joystick also works on the way to a place
    hall.GetClickObjFun = onTap
    Eye.LookIntoRoom()
    local things = SceneObject.Find('/Ground/Things').Transform  -- where people like to stand
    for i = 0, things.ChildCount - 1 do hall:SetSceneObjPos(i, things:Child(i)) end
    for number, who in ipairs(People) do
        local isPlayer = number == People.Player
        local at = isPlayer and Vector3(0, 0, -4) or Vector3(number * 4 - 14, 0, number % 2 * 3 - 2)
        hall:CreateOtherPlayer(who.model, 130, number, People.NameOf(number), at, not isPlayer, 0, isPlayer)
    end
    Joystick.Offer()
    print('The player is in the guild hall.')
end)
