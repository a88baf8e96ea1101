-- A stall where the accounts, the store and the ratings of a publisher's edition are tried out. Nothing in the game leads there; a
-- file for omni --script does, as soon as the player is in the meadow:
--
--     require('Places/Market').Open()
local KeyCursor = require 'KeyCursor'
local Places = require 'Places/Places'
local Market = {}

local panels = VantorFramework.PanelManager
local panel

-- Sets the language of the publisher's pages. The SDK copies them from templates, which have their words in two languages.
local function choose(language, board)
    local sdk = BriskSDKConector._instance
    local signIn = sdk.SignInObj:GetComponent(SignInControl)
    for _, page in ipairs {sdk.SignInObj, signIn.Register, signIn.Guest, signIn.BindEmailObj, sdk.purchaseObj, board} do
        page:GetComponent(LauangeChange)._lauange = language
    end
end

-- The SDK's pages are as large as the game's, also after the player has turned the screen.
local function keepSize()
    local pages = BriskSDKConector._instance.uiCanvas:GetComponent(CanvasScaler)
    local own = SceneObject.Find('UICanvas'):GetComponent(CanvasScaler)
    while true do
        pages.MatchWidthOrHeight = own.MatchWidthOrHeight
        Yield()
    end
end

-- When the SDK's last page has closed, the control that had the keyboard focus before gets it back.
local function keepPlaceOfKeys()
    local opener
    while true do
        local selected = KeyCursor.Selected()
        if BriskSDKConector.UIMasking then
            opener = opener or selected
        else
            KeyCursor.Select(selected or opener)
            opener = nil
        end
        Yield()
    end
end

-- The publisher's service knows this run of the game by a token. If it has forgotten the token, the page shows no ways to
-- pay. BriskInit gets a new token, so that the next page shows them.
local function beginAnewIfForgotten()
    Yield()
    local ways = BriskSDKConector._instance.uiCanvas.Transform:Find('Purchase(Clone)/Page/Ways')
    if ways and ways.ChildCount == 0 then BriskSDKConector._instance:BriskInit() end
end

local function show(made)
    panel = made
    BriskSDKConector._instance.uiCanvas:GetComponent(Canvas).WorldCamera = SceneObject.FindWithTag('GuiCamera'):GetComponent(Camera)
    choose(LanguageMgr.Instance.LanguageName:find('^Chinese') and Lauange.Chinese or Lauange.English, panel)
    KeyCursor.Lead(panel.Transform:Find('Cursor'), panel.Transform:Find('Board/Sign in'))
    for _, work in ipairs {keepSize, keepPlaceOfKeys} do
        panel:GetComponent(VantorFramework.LuaBehaviour):StartRoutine(WrapLuaCoroutine(work))
    end
    -- If the publisher's service didn't answer when the SDK started, each press on a button asks it once more.
    for _, button in ipairs {'Sign in', 'Pay', 'Rate'} do
        panel:GetComponent(VantorFramework.LuaBehaviour):AddClick(panel.Transform:Find('Board/' .. button).SceneObject, function()
            if not BriskSDKConector.sdkInitSuccess then
                BriskSDKConector._instance:BriskInit()
            elseif button == 'Pay' then
                StartCoroutine(beginAnewIfForgotten)
            end
        end)
    end
end

function Market.Open()
    if not BriskSDKConector._instance then SceneSchedulerNative.AddScene(Places.Market, 'Scenes_Publisher') end
    StartCoroutine(function()
        while not LoginManager.Instance:IsInGame() do Yield() end
        Places.Go(Places.Market, function()
            panels.CreatePanel('UI_Market_Panel', function(_, made) show(made) end, nil)
        end, function() print('The market is open.') end)
    end)
end

EventManager.Listen('OnPlace', function()
    if not panel then return end
    panels.ClosePanelUI(panel)
    panel = nil
end)

-- Lets Tab and Enter lead through the two fields of a publisher's page. In the second one, Enter presses the page's button.
local function leadThrough(page, first, second, press)
    local parts = page.Transform:Find('Page')
    KeyCursor.LeadThrough({parts:Find(first):GetComponent(InputField), parts:Find(second):GetComponent(InputField)},
        function() parts:Find(press):GetComponent(Button).OnClick:Raise() end)
end
SignUp = {Awake = function(page) leadThrough(page, 'Account', 'Password', 'Sign up') end}
function BindEmail.Awake(page) leadThrough(page, 'Address', 'Code', 'Bind') end

-- Here, nobody has to sign in: the page can be left.
SignIn = {Awake = function(page)
    leadThrough(page, 'Account', 'Password', 'Log in')
    local leave = page.Transform:Find('Page/Leave')
    leave.SceneObject:SetActive(true)
    page:GetComponent(VantorFramework.LuaBehaviour):AddClick(leave:Find('Close').SceneObject, function() Object.Destroy(page) end)
end}

-- Closes the publisher's pages together with the stall: when the game begins anew, they would cover the login.
Stall = {OnDestroy = function()
    local pages = BriskSDKConector._instance.uiCanvas.Transform
    for i = 0, pages.ChildCount - 1 do Object.Destroy(pages:Child(i).SceneObject) end
end}

return Market
