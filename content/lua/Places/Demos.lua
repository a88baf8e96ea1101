-- Small scenes that try something out. Nothing in the game leads there; a file for omni --script does:
--
--     require('Places/Demos').Open 'DemoWanderers'
local Places = require 'Places/Places'
local Scenes = SceneSchedulerNative
local Demos = {}

local Login = 'ui_login_panel'
local First = 100
local places, last = {}, First  -- by names of scenes
local open  -- the place of the one that the player sees

-- The login screen may still be on its way, and would come over the scene.
local function leaveLogin()
    while not SceneObject.Find(Login) do Yield() end
    LoginManager.Instance:CloseLogin()
    Places.LeaveLogin()
end

-- By the name of its scene. Another one that is open goes. From the meadow, there is a way back.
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
        Scenes.Goto(places[name], function() Places.Prepare(places[name]) end, function() print(name .. ' is open.') end, nil, 0)
    end)
end

-- Each begins anew the next time.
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

-- A slider there changes the time of the whole program.
DemoOrbits = {OnDestroy = function() Clock.TimeScale = 1 end}

-- Flies off, and is gone when nobody sees it any more.
Seed = {Awake = function(seed)
    StartCoroutine(function()
        WaitForSeconds(8)
        if seed then Object.Destroy(seed) end
    end)
end}

return Demos
