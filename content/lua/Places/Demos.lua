-- Small scenes that try something out. Nothing in the game leads there; a file for omni --script does:
--
--     require('Places/Demos').Open 'DemoWanderers'
local Places = require 'Places/Places'
local Scenes = SceneSchedulerNative
local Demos = {}

local Place = 100
local Login = 'ui_login_panel'

-- The login screen may still be on its way, and would come over the scene.
local function leaveLogin()
    while not SceneObject.Find(Login) do Yield() end
    LoginManager.Instance:CloseLogin()
    Places.LeaveLogin()
    for _, name in ipairs {'Camera', 'Sun'} do SceneObject.Find(name):SetActive(false) end
end

-- By the name of its scene. Another one that is open goes.
function Demos.Open(name)
    RenderSettings.SampleCount = 4
    StartCoroutine(function()
        if not LoginManager.Instance:IsInGame() then leaveLogin() end
        Scenes.ClearScene()
        Scenes.AddScene(Place, name)
        Scenes.SetMainScene(Place, name)
        Scenes.Goto(Place, nil, function() print(name .. ' is open.') end, nil, 0)
    end)
end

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
