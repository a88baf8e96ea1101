-- The life of the monsters in the scene Meadow.
local KeyCursor = require 'KeyCursor'
local Monster = require 'Monster'
local MonsterBook = require 'MonsterBook'
local Meadow = {}

-- Controls that are bound to scripts call this at every click.
Audio = {}
function Audio.PressButtonSound()
    SceneObject.Find('Click'):GetComponent(AudioSource):Play()
end

-- On a screen of any shape, also one that changes: the interface fits into the narrower direction, and nobody stands outside.
local function fitToScreen(interface)
    local scaler, eye = interface:GetComponent(CanvasScaler), Camera.main
    local distance, height, width = 10, 2.89, 3.8  -- of the nests from the eye, and half of what is to be seen of them
    while true do
        scaler.matchWidthOrHeight = eye.aspect < 1334 / 750 and 0 or 1
        eye.fieldOfView = 2 * math.deg(math.atan(math.max(height, width / eye.aspect) / distance))
        Yield()
    end
end

-- What each kind of monster can do stands in the table. A nest has the name of its kind.
function Meadow.Begin(kinds)
    RenderSettings.ambientLight = Color(0.44, 0.46, 0.48)
    RenderSettings.antiAliasing = 4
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
        local monster = Monster.New(kind, table.remove(kind.names, 1), body, nest.name .. ' of ' .. egg.name)
        table.insert(monsters, monster)
        print(monster.traits.name .. ', a ' .. nest.name .. ', has hatched. ' .. kind.says)
    end
    SceneObject.Find('Music'):GetComponent(AudioSource):Play()
    local eggs = SceneObject.FindComponents(Egg)
    for i = 0, eggs.Count - 1 do
        eggs[i].hatched:AddListener(onHatched)
    end

    local interface = SceneObject.Find('Interface').transform
    StartCoroutine(fitToScreen, interface)
    local opener = interface:Find('Open book')
    interface:GetComponent(VantorFramework.LuaBehaviour):AddClick(opener.sceneObject, function()
        if monsters[1] then MonsterBook.Open(opener.sceneObject, monsters) end
    end)
    KeyCursor.Lead(interface:Find('Cursor'), opener)
end

return Meadow
