-- The life of the monsters in the scene Meadow.
require 'Audio'
local KeyCursor = require 'KeyCursor'
local Monster = require 'Monster'
local MonsterBook = require 'MonsterBook'
local Meadow = {}

-- On a screen of any shape, also one that changes, nobody stands outside.
local function fitToScreen()
    local eye = Camera.Main
    local distance, height, width = 10, 2.89, 3.8  -- of the nests from the eye, and half of what is to be seen of them
    while true do
        eye.FieldOfView = 2 * math.deg(math.atan(math.max(height, width / eye.Aspect) / distance))
        Yield()
    end
end

-- What each kind of monster can do stands in the table. A nest has the name of its kind.
function Meadow.Begin(kinds)
    RenderSettings.AmbientColor = Color(0.44, 0.46, 0.48)
    RenderSettings.SampleCount = 4
    local monsters, bodies = {}, {}
    for name in pairs(kinds) do
        VantorFramework.ResourceManager.LoadPrefabAsync(name, function(body) bodies[name] = body end)
    end
    -- Native code calls this when an egg has been warm long enough.
    local function onHatched(egg)
        local nest = egg.Transform.Parent
        local kind = kinds[nest.Name]
        local body = SceneObject.Copy(bodies[nest.Name], nest).Transform
        body.Name = nest.Name
        body.LocalPosition = egg.Transform.LocalPosition - Vector3.Up * 0.4
        Audio.PlayAt(nest.Position, Audio.Hatch)
        local hatching = nest:Find('Hatching')
        hatching.Position = egg.Transform.Position + Vector3.Forward * 0.5  -- behind the monster
        for i = 0, hatching.ChildCount - 1 do hatching:Child(i):GetComponent(ParticleSystem):Play() end
        local monster = Monster.New(kind, table.remove(kind.names, 1), body, nest.Name .. ' of ' .. egg.Name)
        table.insert(monsters, monster)
        print(monster.traits.name .. ', a ' .. nest.Name .. ', has hatched. ' .. kind.says)
    end
    Audio.PlayMusic(Audio.Morning)
    local eggs = SceneObject.FindComponents(Egg)
    for i = 0, eggs.Count - 1 do
        eggs[i].Hatched:Add(onHatched)
    end

    StartCoroutine(fitToScreen)
    VantorFramework.PanelManager.CreatePanel('UI_Meadow_Panel', function(_, panel)
        local opener = panel.Transform:Find('Open book')
        panel:GetComponent(VantorFramework.LuaBehaviour):AddClick(opener.SceneObject, function()
            if monsters[1] then MonsterBook.Open(opener.SceneObject, monsters) end
        end)
        KeyCursor.Lead(panel.Transform:Find('Cursor'), opener)
    end, nil)
end

return Meadow
