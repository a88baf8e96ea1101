-- The life of the monsters in the scene Meadow.
local Monster = require 'Monster'
local MonsterBook = require 'MonsterBook'
local Meadow = {}

-- Controls that are bound to scripts call this at every click.
Audio = {}
function Audio.PressButtonSound()
    SceneObject.Find('Click'):GetComponent(AudioSource):Play()
end

-- What each kind of monster can do stands in the table. A nest has the name of its kind.
function Meadow.Begin(kinds)
    RenderSettings.ambientLight = Color(0.44, 0.46, 0.48)
    local monsters = {}
    -- Native code calls this when an egg has been warm long enough.
    local function onHatched(egg)
        local nest = egg.transform.parent
        local kind = kinds[nest.name]
        local body = SceneObject.Copy(SampleGame.FindTemplate(nest.name), nest).transform
        body.name = nest.name
        body.localPosition = egg.transform.localPosition - Vector3.up * 0.4
        nest:GetComponent(AudioSource):Play()
        local hatching = nest:Find('Hatching')
        hatching.position = egg.transform.position + Vector3.forward * 0.5  -- behind the monster
        for i = 0, hatching.childCount - 1 do hatching:GetChild(i):GetComponent(ParticleSystem):Play() end
        table.insert(monsters, Monster.New(kind, table.remove(kind.names, 1), body))
        print('A ' .. nest.name .. ' has hatched. ' .. kind.says)
    end
    SceneObject.Find('Music'):GetComponent(AudioSource):Play()
    local eggs = SceneObject.FindComponents(Egg)
    for i = 0, eggs.Count - 1 do
        eggs[i].hatched:AddListener(onHatched)
    end

    -- On any screen, the interface fits into the narrower direction.
    local interface = SceneObject.Find('Interface').transform
    interface:GetComponent(CanvasScaler).matchWidthOrHeight = Camera.main.aspect < 1334 / 750 and 0 or 1
    interface:GetComponent(VantorFramework.LuaBehaviour):AddClick(interface:Find('Open book').sceneObject, function(opener)
        if monsters[1] then MonsterBook.Open(opener, monsters) end
    end)
end

return Meadow
