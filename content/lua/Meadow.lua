-- The life of the monsters in the scene Meadow.
local Meadow = {}

-- Jumps for joy, then rests for some seconds.
local function live(monster, clips, rests)
    local player = monster:GetComponent(Animation)
    while true do
        player:CrossFade(clips .. '_DrawCard_Jump_01', 0.1)
        player:CrossFadeQueued(clips .. '_Idle_01', 0.2)
        WaitForSeconds(rests)
    end
end

-- What each kind of monster can do stands in the table. A nest has the name of its kind.
function Meadow.Begin(kinds)
    RenderSettings.ambientLight = Color(0.44, 0.46, 0.48)
    -- Native code calls this when an egg has been warm long enough.
    local function onHatched(egg)
        local nest = egg.transform.parent
        local monster = SceneObject.Copy(SampleGame.FindTemplate(nest.name), nest).transform
        monster.localPosition = egg.transform.localPosition - Vector3.up * 0.4
        StartCoroutine(live, monster, 'Ani_' .. nest.name, kinds[nest.name].rests)
        print('A ' .. nest.name .. ' has hatched. ' .. kinds[nest.name].says)
    end
    local eggs = SceneObject.FindComponents(Egg)
    for i = 0, eggs.Count - 1 do
        eggs[i].hatched:AddListener(onHatched)
    end
end

return Meadow
