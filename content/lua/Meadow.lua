-- The life of the monsters in the scene Meadow.
local Meadow = {}

local function hop(monster, height)
    local start, time = monster.localPosition, 0
    UpdateBeat:Add(function(deltaTime)
        time = time + deltaTime
        monster.localPosition = start + Vector3.up * (height * math.abs(math.sin(time * 4)))
    end)
end

-- What each kind of monster can do stands in the table. A nest has the name of its kind.
function Meadow.Begin(kinds)
    -- Native code calls this when an egg has been warm long enough.
    local function onHatched(egg)
        local nest = egg.transform.parent
        local monster = SceneObject.Copy(SampleGame.FindTemplate(nest.name), nest).transform
        monster.localPosition = egg.transform.localPosition
        hop(monster, kinds[nest.name].hops)
        print('A ' .. nest.name .. ' has hatched. ' .. kinds[nest.name].says)
    end
    local eggs = SceneObject.FindComponents(Egg)
    for i = 0, eggs.Count - 1 do
        eggs[i].hatched:AddListener(onHatched)
    end
end

return Meadow
