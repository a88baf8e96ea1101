-- Small scenes that try something out. Nothing in the game leads there; a file for omni --script does:
--
--     require('Places/Demos').Open 'DemoWanderers'
local json = require 'cjson'
local Level = require 'Places/Level'
local Places = require 'Places/Places'
local Texts = require 'Texts'
require 'Battle/Battle'
require 'Story/Dialogue'
local Scenes = SceneSchedulerNative
local Demos = {}

local Login = 'ui_login_panel'
local First = 100
local places, last = {}, First  -- the places' numbers by the names of their scenes, and the latest number
local open  -- the place of the demo that the player sees
local isAlone = false  -- the player hasn't logged in

-- Closes the login screen. Waits for it before that: if it still loads, it would cover the scene later.
local function leaveLogin()
    while not SceneObject.Find(Login) do Yield() end
    LoginManager.Instance:CloseLogin()
    Places.LeaveLogin()
    LuaHelper.GetMe():SetNickName('Ada')  -- stories address the player by this name
    isAlone = true
end

-- Opens a demo by the name of its scene. The one that was open closes. A player who comes from the meadow can go back there.
function Demos.Open(name)
    RenderSettings.SampleCount = 4
    if not places[name] then
        last = last + 1
        places[name] = last
        Scenes.AddScene(last, name)
        Scenes.SetMainScene(last, name)
    end
    StartCoroutine(function()
        if not LoginManager.Instance:IsInGame() then leaveLogin() end
        Places.Leave()
        Scenes.Goto(places[name], function() Places.Prepare(places[name]) end, function() print(name .. ' is open.') end, nil, 0)
    end)
end

-- A demo that the player has left is unloaded, so that it begins anew the next time.
EventManager.Listen('OnPlace', function(place)
    local left = open
    open = place > First and place or nil
    if not left or left == place then return end
    StartCoroutine(function()
        while Scenes.IsBusy() do Yield() end
        Scenes.ClearScene(left)
    end)
end)

-- --- What belongs to single scenes: tables with the names of their objects ---

-- The scene's slider changes the time scale of the whole program: this resets it.
DemoOrbits = {OnDestroy = function() Clock.TimeScale = 1 end}

-- A seed of DemoFountain flies off. After 8 seconds, nobody sees it any more, and it is destroyed.
Seed = {Awake = function(seed)
    StartCoroutine(function()
        WaitForSeconds(8)
        if seed then Object.Destroy(seed) end
    end)
end}

-- --- A fight between those whom the scene's TestBattle names ---

local Skills = {'Strike', 'Shot', 'GreatBlow'}  -- by their numbers in the deck

-- Returns a monster's model and its entry in the table client/monsters. number: its `title` there, plus 100.
local function findKind(number)
    for name, kind in pairs(json.decode(VantorFramework.ResourceManager.LoadConfig('client/monsters'))) do
        if kind.title + 100 == number then return name, kind end
        if kind.evolves and kind.evolves.title + 100 == number then return kind.evolves.model, kind.evolves end
    end
end

-- Reads one side of the fight. The cards of the deck are dealt to its monsters in turn.
local function gather(test, side)
    local fighters, deck = {}, test.SelfDeckList
    for i, place in ipairs {1, 3, 5, 2} do
        local name, kind = findKind(test[side .. 'PelokinId' .. i])
        table.insert(fighters, name and {
            kind = name, head = kind.head, evolves = kind.evolves and kind.evolves.model, skills = {}, place = place,
            level = test[side .. 'PelokinLv' .. i], lives = test.MoreHP,
            traits = {name = Texts.Unit(kind.title), mood = 0.5, size = 0.5, tint = {1, 1, 1}},
        })
    end
    for i = 0, deck.Count - 1 do
        local skill = Skills[deck[i]]
        local isOn = skill == 'GreatBlow' and test.SuperSkill or skill ~= 'GreatBlow' and test.NormalSkill
        if isOn then table.insert(fighters[i % #fighters + 1].skills, skill) end
    end
    for _, fighter in ipairs(fighters) do fighter.skills[1] = fighter.skills[1] or 'Strike' end
    return fighters
end

DemoBattle = {Awake = function(object)
    local test = object:GetComponent(TestBattle)
    local how = {
        mine = gather(test, 'Self'), theirs = gather(test, 'Enemy'), cards = test.SelfDeckList.Count, seed = 1, isAlone = isAlone,
        back = function() Demos.Open 'DemoBattle' end,
    }
    StartCoroutine(function()
        while Scenes.IsBusy() do Yield() end
        Battle.Begin(how)
    end)
end}

-- --- Whoever stands in the table normal/Unit, shown in the level ---

local Guest = 99  -- the number that the unit gets in the level
local Spots = {{1, 'Start'}, {2, 'Door 2'}, {1, 'Door 1'}}
GL_AdventureLevelCtrl = {}

-- The buttons come along into the level, and are destroyed when the player leaves it.
function GL_AdventureLevelCtrl.AdventureEnter()
    local buttons = SceneObject.Find('DemoAdventure')
    StartCoroutine(function()
        while Scenes.IsBusy() do Yield() end
        buttons:KeepAcrossLoads()
        Places.Go(Places.Level)
        local listener
        listener = EventManager.Listen('OnLeave', function()
            EventManager.Forget('OnLeave', listener)
            Object.Destroy(buttons)
        end)
    end)
end

function GL_AdventureLevelCtrl.ChangeScene(_, number)
    local part, spot = unpack(Spots[number])
    Level.Enter(part, SceneObject.Find('Spots/' .. spot).Transform)
end

local function invite(unit, size, onThere)
    local level, units = Level.Controller(), json.decode(VantorFramework.ResourceManager.LoadConfig('normal/Unit'))
    if not level then return end  -- the player is still on the way there
    level:StopOwnPlayerAutoGoTo()  -- the tap on the button may also have sent the player somewhere
    local place = SceneObject('Guest').Transform
    place.Parent = level.Transform
    place.Position = level.PlayerMoveObj.Transform.Position + Vector3.Right * 4
    place.LocalEulerAngles = Vector3(0, 200, 0)
    for i, id in ipairs(units.id) do
        if id == unit then level:LoadNode(units.model[i], size, place, Guest, false, true, function() onThere(level, place) end) end
    end
    Object.Destroy(place.SceneObject)
end

function GL_AdventureLevelCtrl.DebugLoadNode(unit, moves)
    invite(unit, 100, function(level, place)
        if moves then level:LetNpcRandomWalk(Guest, level.PlayerMoveObj.Transform.Position, 9) end
    end)
end

-- Shows a character of the table normal/Unit, enlarged. unit: its id there. height: above the ground, in hundredths of a world unit.
-- hasMask: hides everybody else for two seconds.
function GL_AdventureLevelCtrl.DebugShowBossShow(unit, height, hasMask)
    invite(unit, 250, function(level)
        local body, actor = level:GetNodeObj(Guest).Transform, level:GetNodeActorCtrl(Guest)
        level:SetNodeModelCustomPosRot(Guest, body.Position + Vector3.Up * (height / 100), body.LocalRotation, true)
        actor:PlayVoice(VoiceType.Idle1)
        actor:PlayAnim(AnimType.DRAWCARD_JUMP1)
        local function showOthers(on)
            level:SetAllNodeObjShowState(on, Guest)
            level:SetOwnPlayerShowState(on, true, true)
        end
        if not hasMask then return end
        showOthers(false)
        level:DelayCallLuaFunction(2, function() showOthers(true) end)
    end)
end

-- Test sends the unit that was shown last to the player, and Test2 lets it die.
function GL_AdventureLevelCtrl.Test()
    local level = Level.Controller()
    if level and level:GetNodeObj(Guest) then level:NodeMonsterMoveToPlayer(Guest, nil) end
end
function GL_AdventureLevelCtrl.Test2()
    if Level.Controller() then Level.Controller():NodeDie(Guest, true, nil) end
end

return Demos
