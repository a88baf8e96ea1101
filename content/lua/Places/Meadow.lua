-- The life of the monsters in the scene Meadow.
local json = require 'cjson'
local Bag = require 'Pages/Bag'
local Battlefield = require 'Places/Battlefield'
local Chat = require 'Pages/Chat'
local Clearing = require 'Places/Clearing'
local Eye = require 'Places/Eye'
local Finds = require 'Neighbors/Finds'
local Guide = require 'Story/Guide'
local KeyCursor = require 'KeyCursor'
local Mail = require 'Pages/Mail'
local Monster = require 'Neighbors/Monster'
local MonsterBook = require 'Pages/MonsterBook'
local Neighbors = require 'Neighbors/Neighbors'
local Places = require 'Places/Places'
local Post = require 'Neighbors/Post'
local Shape = require 'Shape'
local Talk = require 'Neighbors/Talk'
local Texts = require 'Texts'
local Today = require 'Pages/Today'
require 'Places/Chart'
require 'Places/GuildHall'
require 'Places/Home'
require 'Places/Isle'
require 'Places/Level'
require 'Places/Pond'
require 'Places/Town'
require 'Places/World'
local Meadow = {}

-- When the next letter comes, how many wait to be read, and what has just come.
local function showPost(panel)
    local things, hints, senders = panel.Transform:Find('Things'), panel.Transform:Find('Hints'):GetComponent(UIDisplayOneByOne), {}
    local timer = things:Find('Next/Time'):GetComponent(CountDownTimer)
    local function count()
        local unread = Post.CountUnread()
        things:Find('New').SceneObject:SetActive(unread > 0)
        things:Find('New/Count'):GetComponent(Text).Text = tostring(unread)
    end
    hints.OnShowItem = function(hint)
        local letter, place = table.remove(senders, 1), hints.Transform.AnchoredPosition
        hints.Transform.AnchoredPosition = Vector2(place.x, Shape.isSquare and -294 or -152)  -- clear of the buttons
        Post.ShowSender(letter, hint.Transform:Find('Face'):GetComponent(Image))
        hint.Transform:Find('Words'):GetComponent(Text).Text =
            Texts.Interface('LetterFrom', Post.SenderOf(letter))
    end
    timer.OnTimerFinished = Post.Deliver
    EventManager.Listen('OnLetterRead', count)
    EventManager.Listen('OnLetter', function(letter)
        Audio.Play(Audio.Post)
        Motiva.uTweenShake.Begin(things:Find('Mail/Middle/Picture').SceneObject, Vector3(9, 9, 0), 0.7, 0)
        table.insert(senders, letter)
        hints:ShowOne()
        Post.CountDown(timer)
        count()
    end)
    Post.CountDown(timer)
    count()
end

-- What can be pressed in which place, and first what the keyboard begins with. The book is about those who live in the meadow. Elsewhere
-- there is only the way back: nothing disturbs a song, where the fingers are for the camera, and the market needs the room.
local Buttons = {
    [Places.Meadow] = {'Book', 'To pond', 'To clearing', 'To fight', 'To town', 'Today', 'Chat', 'Mail', 'Bag'},
    [Places.Pond] = {'To meadow', 'Today', 'Chat', 'Mail', 'Bag'},
    [Places.Town] = {'To meadow', 'Chat', 'Mail', 'Bag'}, [Places.Home] = {'To town', 'Chat', 'Mail', 'Bag'}, [Places.Guild] = {'To town'},
    [Places.World] = {'To town'}, [Places.Isle] = {'To town'}, [Places.Level] = {'To town'}, [Places.Chart] = {'To town'},
}
local WayBack = {'To meadow'}
local left  -- the place where the player was last
EventManager.Listen('OnLeave', function(place) left = place end)

-- Out of a fight, he goes where he could go before it.
local function buttonsOf(place)
    local hasMet = place == Places.Battlefield and (left == Places.Level or left == Places.World)
    return Buttons[hasMet and left or place] or WayBack
end

local function showButtons(monsters)
    VantorFramework.PanelManager.CreatePanel('UI_Meadow_Panel', function(_, panel)
        local screen = panel:GetComponent(VantorFramework.LuaBehaviour)
        local buttons = {}
        local function button(name, press)
            local object = panel.Transform:Find(name).SceneObject
            screen:AddClick(object, press)
            table.insert(buttons, object)
            return object
        end
        local opener
        opener = button('Things/Book', function()
            if monsters[1] then MonsterBook.OpenFor(opener, monsters) end
        end)
        button('Ways/To pond', function() Places.Go(Places.Pond) end)
        button('Ways/To clearing', function() Clearing.Enter() end)
        button('Ways/To fight', Battlefield.Enter)
        button('Ways/To town', function() Places.Go(Places.Town) end)
        button('Ways/To meadow', function() Places.Go(Places.Meadow) end)
        local things = panel.Transform:Find('Things'):GetComponent(CanvasGroup)
        EventManager.Listen('OnPlace', function(place)
            local present, isPresent = buttonsOf(place), {}
            for _, name in ipairs(present) do isPresent[name] = true end
            for _, object in ipairs(buttons) do
                object:SetActive(isPresent[object.Name] == true)
                if object.Name == present[1] then KeyCursor.Select(object) end
            end
            local hasThings = isPresent.Mail == true
            things.Alpha, things.Interactable, things.BlocksRaycasts = hasThings and 1 or 0, hasThings, hasThings
            panel.Transform:Find('Hints').SceneObject:SetActive(hasThings)  -- word of a letter waits until he can read it
        end)
        local ways = panel.Transform:Find('Ways').SceneObject
        EventManager.Listen('OnFight', function(isOn) ways:SetActive(not isOn) end)  -- in a pause, he can leave
        EventManager.Listen('OnStory', function(isOn)
            panel:GetComponent(Motiva.uTweenAlpha):Play(not isOn)
            panel:GetComponent(CanvasGroup).Interactable = not isOn  -- or arrow keys would lead there
        end)
        -- Pages, and what leads from one to another
        local bag, mail
        local function openBag() Bag.OpenFor(bag) end
        local function openMail() Mail.OpenFor(mail, openBag) end
        bag, mail = button('Things/Bag', openBag), button('Things/Mail', openMail)
        EventManager.Listen('OnThing', function(name)
            if name == 'Chest' then openBag() elseif name == 'Table' then openMail() end
        end)
        button('Things/Chat', function() Chat.OpenFor(panel.Transform:Find('Things/Chat').SceneObject) end)
        button('Things/Today', function()
            Today.OpenFor(panel.Transform:Find('Things/Today').SceneObject, {function() Places.Go(Places.Pond) end, Clearing.Enter, openMail})
        end)
        BubbleInfo.SetRoomAbove(0.16)  -- what hangs in the scenes stays below the buttons
        BubbleInfo.SetRoomAtLeft(0)    -- the last player may have left on the isle
        Guide.Begin(panel)
        showPost(panel)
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

-- What each kind of monster can do stands in the table.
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
    -- An egg is warm only while somebody is there to see it.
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
            Motiva.uTweenScale.Begin(shell, Vector3.Zero, Vector3.One, 0.3, 0)
            warm(shell, 4)
            hatch(monster, egg, nest)
        end
    end
    FingridForLua.AddClick('Monsters', function(collider)
        for _, monster in ipairs(monsters) do
            if monster:IsPartOf(collider) then return monster:Poke() end
        end
    end)
    -- While a page has a stage, fingers are for whoever stands there. They only reach it where the camera of the meadow sees nothing to
    -- touch, from its eye to the monsters. The page may still be open in another place.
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
        -- The player arrives when all this is there, and the graphics device knows what it will draw.
        RenderSettings.SampleCount = 4
        local needed = {BCommon_Die_01 = PoolRootType.OTHER, Dizzy = PoolRootType.OTHER}
        for name, kind in pairs(kinds) do needed[name], needed[kind.evolves.model] = PoolRootType.ACTOR, PoolRootType.ACTOR end
        LuaHelper.GetResManager():PreloadPrefabListAsync(needed, nil)
        Neighbors.Begin(kinds)
        Finds.Begin()
        Post.Begin()
        Talk.Begin()
        showButtons(monsters)
    end, function()
        Places.LeaveLogin()
        print('The meadow is there, with ' .. eachEgg(kinds, function() end) .. ' eggs.')
        begin(kinds, monsters)
    end)
end

return Meadow
