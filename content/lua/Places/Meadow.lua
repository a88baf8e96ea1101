-- The life of the monsters in the scene Meadow.
local json = require 'cjson'
local Buttons = require 'Buttons'
local Eye = require 'Places/Eye'
local Finds = require 'Neighbors/Finds'
local Monster = require 'Neighbors/Monster'
local Neighbors = require 'Neighbors/Neighbors'
local Places = require 'Places/Places'
local Post = require 'Neighbors/Post'
local Talk = require 'Neighbors/Talk'
local Things = require 'Places/Things'
require 'Places/Chart'
require 'Places/GuildHall'
require 'Places/Home'
require 'Places/Isle'
require 'Places/Level'
require 'Places/Pond'
require 'Places/Town'
require 'Places/World'
local Meadow = {}

-- Calls visit(egg, nest, number) for all eggs, and returns how many there are. A nest has the name of its kind. Kinds
-- are sorted by their titles, since `pairs` has no fixed order.
local function eachEgg(kinds, visit)
    local count, names = 0, {}
    for name in pairs(kinds) do table.insert(names, name) end
    table.sort(names, function(a, b) return kinds[a].title < kinds[b].title end)
    for _, kind in ipairs(names) do
        local nest = SceneObject.Find(kind)
        for i = 0, nest and nest.Transform.ChildCount - 1 or -1 do
            local egg = nest.Transform:Child(i)
            local number = egg.Name:match('^Egg (%d+)$')
            if number then
                visit(egg, nest.Transform, tonumber(number))
                count = count + 1
            end
        end
    end
    return count
end

-- kinds: the table client/monsters. monsters: gets all that hatch.
local function begin(kinds, monsters)
    RenderSettings.AmbientColor = Color(0.44, 0.46, 0.48)
    local function hatch(monster, egg, nest)
        Audio.PlayAt(nest.Position, Audio.Hatch)
        local hatching = nest:Find('Hatching')
        hatching.Position = egg.Position + Vector3.Forward * 0.5  -- behind the monster
        for i = 0, hatching.ChildCount - 1 do hatching:Child(i):GetComponent(ParticleSystem):Play() end
        monster:Hatch()
        print(monster.traits.name .. ', a ' .. nest.Name .. ', has hatched. ' .. monster.kind.says)
    end
    -- Waits until an egg has been warm for some seconds, and opens it. Time without the player doesn't count.
    local function warm(shell, seconds)
        while seconds > 0 do
            Yield()
            if shell.IsActiveInHierarchy then seconds = seconds - Clock.DeltaTime end
        end
        shell:SetActive(false)
    end
    local function live(egg, nest, number)
        local monster, shell = Monster.New(Neighbors.Find(nest.Name .. ' of ' .. egg.Name), egg), egg:Find('Shell').SceneObject
        warm(shell, number * 0.4)
        hatch(monster, egg, nest)
        table.insert(monsters, monster)
        while true do
            Yield(function() return not monster.isOut end)
            shell:SetActive(true)
            Things.Resize(shell, Vector3.Zero, Vector3.One, 0.3)
            warm(shell, 4)
            hatch(monster, egg, nest)
        end
    end
    FingridForLua.AddClick('Monsters', function(collider)
        for _, monster in ipairs(monsters) do
            if monster:IsPartOf(collider) then return monster:Poke() end
        end
    end)
    -- While a page with a stage is open, fingers are for the monster on that page. They only reach it where the meadow's camera finds no
    -- collider. So the camera ignores everything that is nearer than the meadow's monsters, and these monsters can't be touched. The page
    -- may still be open when the player comes to a place with a camera of its own, which is Camera.Main there: so `eye` keeps the meadow's.
    local eye = Camera.Main
    EventManager.Listen('OnStage', function(isOpen)
        eye.Near = isOpen and 9 or 1
        FingridForLua.SetMainCamera(isOpen and SceneObject.FindWithTag('GuiCamera') or eye.SceneObject)
        for _, monster in ipairs(monsters) do monster:SetTouchable(not isOpen) end
    end)
    EventManager.Listen('OnPlace', function(place)
        for _, monster in ipairs(monsters) do
            if place == Places.Meadow then monster:Come() else monster:Go() end
        end
    end)
    Audio.PlayMusic(Audio.Morning)
    eachEgg(kinds, function(egg, nest, number) StartCoroutine(live, egg, nest, number) end)

    StartCoroutine(Eye.Begin)
end

function Meadow.Enter()
    local kinds, monsters = json.decode(VantorFramework.ResourceManager.LoadConfig('client/monsters')), {}
    Places.Go(Places.Meadow, function()
        -- The player arrives when all this is loaded and ready to be drawn.
        RenderSettings.SampleCount = 4
        local needed = {BCommon_Die_01 = PoolRootType.OTHER, Dizzy = PoolRootType.OTHER}
        for name, kind in pairs(kinds) do
            needed[name] = PoolRootType.ACTOR
            if kind.evolves then needed[kind.evolves.model] = PoolRootType.ACTOR end
        end
        LuaHelper.GetResManager():PreloadPrefabListAsync(needed, nil)
        Neighbors.Begin(kinds)
        for _, service in ipairs {Finds, Post, Talk} do StartCoroutine(service.Begin) end  -- whichever fails, the buttons have to be there
        Buttons.Show(monsters)
    end, function()
        Places.LeaveLogin()
        print('The meadow is there, with ' .. eachEgg(kinds, function() end) .. ' eggs.')
        begin(kinds, monsters)
    end)
end

return Meadow
