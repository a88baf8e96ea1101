-- A stall where the accounts, the store and the ratings of a publisher's edition are tried out. Nothing in the game leads there; a
-- file for omni --script does, as soon as the player is in the meadow:
--
--     require('Market').Open()
local KeyCursor = require 'KeyCursor'
local Places = require 'Places'
local Market = {}

local panels, resources = VantorFramework.PanelManager, VantorFramework.ResourceManager
local WithWords = {'SignIn', 'SignUp', 'Guest', 'BindEmail', 'Purchase', 'UI_Market_Panel'}
local panel

-- The pages have their words in two languages, and are copied with the one that their template says.
local function choose(language)
    for _, name in ipairs(WithWords) do
        resources.LoadPrefabAsync(name, function(template) template:GetComponent(LauangeChange)._lauange = language end)
    end
end

-- Once for the whole run.
local function startSdk()
    resources.LoadPrefabAsync('PublisherSDK', function(template)
        local sdk = BriskSDKConector._instance and BriskSDKConector._instance.Transform.Parent.SceneObject or SceneObject.Copy(template)
        sdk.Transform:Find('Panels'):GetComponent(Canvas).WorldCamera = SceneObject.FindWithTag('GuiCamera'):GetComponent(Camera)
    end)
end

function Market.Open()
    StartCoroutine(function()
        while not LoginManager.Instance:IsInGame() do Yield() end
        Places.Go(Places.Market, function()
            choose(LanguageMgr.Instance.LanguageName:find('^Chinese') and Lauange.Chinese or Lauange.English)
            startSdk()
            panels.CreatePanel('UI_Market_Panel', function(_, made)
                panel = made
                KeyCursor.Lead(made.Transform:Find('Cursor'), made.Transform:Find('Board/Sign in'))
            end, nil)
        end, function() print('The market is open.') end)
    end)
end

EventManager.Listen('OnPlace', function(place)
    if not panel or place == Places.Market then return end
    panels.ClosePanelUI(panel)
    panel = nil
end)

return Market
