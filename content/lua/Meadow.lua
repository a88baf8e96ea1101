-- The life of the monsters in the scene Meadow.
local json = require 'cjson'
local KeyCursor = require 'KeyCursor'
local Monster = require 'Monster'
local MonsterBook = require 'MonsterBook'
local Places = require 'Places'
local Meadow = {}

-- On a screen of any shape, also one that changes, nobody stands outside.
local function fitToScreen()
    local eye = LuaHelper.GetGameManager():GetGameModule('CameraModule')
    local distance, height, width = 10, 2.89, 3.8  -- of the nests from the eye, and half of what is to be seen of them
    while true do
        eye.Fov = 2 * math.deg(math.atan(math.max(height, width / Camera.Main.Aspect) / distance))
        Yield()
    end
end

-- The buttons over both places: the book is about those who live in the meadow.
local function showButtons(monsters)
    VantorFramework.PanelManager.CreatePanel('UI_Meadow_Panel', function(_, panel)
        local screen = panel:GetComponent(VantorFramework.LuaBehaviour)
        local function button(name, press)
            local object = panel.Transform:Find(name).SceneObject
            screen:AddClick(object, press)
            return object
        end
        local opener, toPond, toMeadow
        local function offer(isMeadow)
            opener:SetActive(isMeadow)
            toPond:SetActive(isMeadow)
            toMeadow:SetActive(not isMeadow)
            EventSystem.Current.Selected = isMeadow and opener or toMeadow
        end
        opener = button('Open book', function()
            if monsters[1] then MonsterBook.Open(opener, monsters) end
        end)
        toPond = button('To pond', function() Places.Go(Places.Pond, function() offer(false) end) end)
        toMeadow = button('To meadow', function() Places.Go(Places.Meadow, function() offer(true) end) end)
        Player.ShowOn(panel.Transform:Find('Player'))
        KeyCursor.Lead(panel.Transform:Find('Cursor'), opener.Transform)
    end, nil)
end

-- A nest has the name of its kind, and its eggs a number each. The order is that of the titles: the table's own is another one
-- with each script that this game gets.
local function eachEgg(kinds, visit)
    local count, names = 0, {}
    for name in pairs(kinds) do table.insert(names, name) end
    table.sort(names, function(a, b) return kinds[a].title < kinds[b].title end)
    for _, kind in ipairs(names) do
        local nest = SceneObject.Find(kind).Transform
        for i = 0, nest.ChildCount - 1 do
            local number = nest:Child(i).Name:match('^Egg (%d+)$')
            if number then
                visit(nest:Child(i), nest, tonumber(number))
                count = count + 1
            end
        end
    end
    return count
end

-- What each kind of monster can do stands in the table. A nest has the name of its kind.
local function begin(kinds, bodies, monsters)
    RenderSettings.AmbientColor = Color(0.44, 0.46, 0.48)
    RenderSettings.SampleCount = 4
    local function hatch(egg, nest)
        local kind = kinds[nest.Name]
        local body = SceneObject.Copy(bodies[nest.Name], nest).Transform
        body.Name = nest.Name
        body.LocalPosition = egg.LocalPosition - Vector3.Up * 0.4
        Audio.PlayAt(nest.Position, Audio.Hatch)
        local hatching = nest:Find('Hatching')
        hatching.Position = egg.Position + Vector3.Forward * 0.5  -- behind the monster
        for i = 0, hatching.ChildCount - 1 do hatching:Child(i):GetComponent(ParticleSystem):Play() end
        local monster = Monster.New(kind, table.remove(kind.names, 1), body, nest.Name .. ' of ' .. egg.Name)
        table.insert(monsters, monster)
        egg.SceneObject:Destroy()
        print(monster.traits.name .. ', a ' .. nest.Name .. ', has hatched. ' .. kind.says)
    end
    -- Only while somebody is there to see it.
    local function warm(egg, nest, seconds)
        while seconds > 0 do
            Yield()
            if egg.SceneObject.IsActiveInHierarchy then seconds = seconds - Clock.DeltaTime end
        end
        hatch(egg, nest)
    end
    Audio.PlayMusic(Audio.Morning)
    eachEgg(kinds, function(egg, nest, number) StartCoroutine(warm, egg, nest, number * 0.4) end)

    StartCoroutine(fitToScreen)
end

function Meadow.Enter()
    local kinds, bodies, monsters = json.decode(VantorFramework.ResourceManager.LoadConfig('client/monsters')), {}, {}
    Places.Go(Places.Meadow, function()
        for name in pairs(kinds) do  -- the player arrives when they are there
            VantorFramework.ResourceManager.LoadPrefabAsync(name, function(body) bodies[name] = body end)
        end
        showButtons(monsters)
    end, function()
        Places.LeaveLogin()
        print('The meadow is there, with ' .. eachEgg(kinds, function() end) .. ' eggs.')
        begin(kinds, bodies, monsters)
    end)
end

return Meadow
