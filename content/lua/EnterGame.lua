-- From the login into the game. The client calls Enter when the game server is ready for the player: with false if
-- there is no role yet, and with true when the role has entered the game.
local KeyCursor = require 'KeyCursor'
local Texts = require 'Texts'

EnterGame = {}

local newRole         -- the page that asks for the name of a new role
local asking = false  -- whether this page is open or loading

local function closeNewRole()
    if newRole then VantorFramework.PanelManager.ClosePanelUI(newRole) end
    newRole, asking = nil, false
end

local function askName()
    if asking or LoginManager.Instance:IsInGame() then return end  -- an answer came twice, or the player has logged in once more
    asking = true
    local overlay = UI_Waiting_Panel_Manager.GetInstance()
    overlay:ShowUI(FloatType.NORMALWAITTING)  -- until the page is there, the login screen's button could be pressed again
    VantorFramework.PanelManager.CreatePanel('UI_NewRole_Panel', function(_, panel)
        overlay:HideUI(FloatType.NORMALWAITTING)
        newRole = panel
        if not asking then return closeNewRole() end  -- closeNewRole was called while the page loaded
        local screen, page = panel:GetComponent(VantorFramework.LuaBehaviour), panel.Transform:Find('Page')
        local field = page:Find('Field'):GetComponent(InputField)
        KeyCursor.Select(page:Find(KeyCursor.IsWriting() and 'Field' or 'Go').SceneObject)  -- or the Enter key would log in once more
        local function go()
            local name = field.Text:match('^%s*(.-)%s*$')
            if name == '' then
                field:Activate()
            elseif not LuaHelper.IsValidName(name) then
                local reason = Texts.Hint('BadRoleName')  -- as when the server refuses it
                page:Find('Title'):GetComponent(Text).Text = reason:match('[^\n]+')
                field:Activate()
            else
                RoleController.Instance:CreateRole(name, 1)  -- this game has one kind of players
            end
        end
        screen:AddClick(page:Find('Go').SceneObject, go)
        field.OnEndEdit:Add(function()
            if KeyCursor.WasEnterPressed() then go() end
        end)
        screen:AddClick(page:Find('Quiet').SceneObject, function()
            closeNewRole()
            LoginManager.Instance:UnLogin()
        end)
    end, nil)
end

local refusal          -- the page that says that the server doesn't let the player in
local refused = false  -- whether this page is open or loading

local function closeRefusal()
    if refusal then VantorFramework.PanelManager.ClosePanelUI(refusal) end
    refusal, refused = nil, false
end

local function tellOfRefusal()
    if refused then return end
    refused = true
    local overlay = UI_Waiting_Panel_Manager.GetInstance()
    overlay:CheckAndHideFloatUI()
    overlay:ShowUI(FloatType.NORMALWAITTING)  -- until the page is there, the login screen's button could be pressed again
    closeNewRole()
    VantorFramework.PanelManager.CreatePanel('UI_NoEntry_Panel', function(_, panel)
        overlay:HideUI(FloatType.NORMALWAITTING)
        refusal = panel
        if not refused then return closeRefusal() end  -- closeRefusal was called while the page loaded
        local page = panel.Transform:Find('Page')
        KeyCursor.Select(page:Find('Done').SceneObject)
        page:Find('Words'):GetComponent(Text).Text = Texts.Hint('NotLetIn')
        panel:GetComponent(VantorFramework.LuaBehaviour):AddClick(page:Find('Done').SceneObject, function()
            LoginManager.Instance:JumpToCheckUpdate()
        end)
    end, nil)
end

-- The game server may accept the login, and then refuse all the rest or say nothing more. Then a page leads the player
-- back to the start, to try again.
local LongestWait = 40  -- seconds that the waiting overlay may be shown without a break
local entry = 0         -- counts logins and entries into the game; each of them ends the wait that began with the login before

function LoginManager.Instance.LoginSuccessHandler()
    closeRefusal()  -- the player has logged in once more
    entry = entry + 1
    StartCoroutine(function(mine)
        local waited = 0
        while entry == mine do
            WaitForSeconds(1)
            waited = UI_Waiting_Panel_Manager.GetInstance()._netConnectingState == 1 and waited + 1 or 0
            if waited == LongestWait then tellOfRefusal() end
        end
    end, entry)
end

function EnterGame.Enter(hasRole)
    closeRefusal()
    if not hasRole then return askName() end
    entry = entry + 1
    closeNewRole()
    LoginManager.Instance:CloseLogin()
    UI_Waiting_Panel_Manager.GetInstance():CheckAndHideFloatUI()  -- this overlay has blocked the login screen's button
    if not LoginManager.Instance:IsInGame() then require('Places/Meadow').Enter() end
end
