-- What the game adds to the client's login screen and to the panels over it: a hint, the privacy policy, and the keyboard focus.
local KeyCursor = require 'KeyCursor'
local Shape = require 'Shape'

UICtrlManager = {}

local hint

-- "News" was pressed on the login screen, and there is no notice.
function UICtrlManager.ShowNoLoginNoticeHint()
    if hint then return end
    hint = true  -- until it has gone
    VantorFramework.PanelManager.CreatePanel('UI_NoNews_Panel', function(_, panel)
        panel.Transform:Find('Bar'):GetComponent(UI_MessageInfo_Update):SetCompleteFunc(function()
            VantorFramework.PanelManager.ClosePanelUI(panel)
            hint = nil
        end)
    end, nil)
end

local policy

-- The link beside the box where players agree to the privacy policy was touched. This game has only this link.
function UICtrlManager.OnPrivacyLink(what, link)
    if policy or what ~= 'OnHrefClick' then return end
    policy = true  -- until it is closed
    VantorFramework.PanelManager.CreatePanel('UI_Privacy_Panel', function(_, panel)
        local done = panel.Transform:Find('Page/Done').SceneObject
        panel:GetComponent(VantorFramework.LuaBehaviour):AddClick(done, function()
            VantorFramework.PanelManager.ClosePanelUI(panel)
            policy = nil
        end)
    end, nil)
end

-- What the Enter key presses on the login screen: the first of these that is there.
local LoginButtons = {'Servers/Page/Done', 'Form/Log in', 'Platform/Again', 'Chosen server/Enter place/Enter'}

local function findLoginButton(panel)
    for _, path in ipairs(LoginButtons) do
        local button = panel.Transform:Find(path).SceneObject
        if button.IsActiveInHierarchy then return button end
    end
end

-- Returns the first empty field, if the player can type at once: see KeyCursor.IsWriting.
local function findEmpty(fields)
    for _, field in ipairs(KeyCursor.IsWriting() and fields or {}) do
        if field.Text == '' and field.SceneObject.IsActiveInHierarchy then return field.SceneObject end
    end
end

local function leadLoginKeys(panel, fields)
    local known
    while true do
        Yield()
        local button = findLoginButton(panel)
        if button ~= known then KeyCursor.Select(findEmpty(fields) or button) elseif not KeyCursor.Selected() then KeyCursor.Select(button) end
        known = button
    end
end

-- The login screen has come. Its servers stand two in a row, whatever the screen's width.
ui_login_panel = {Awake = function(panel)
    local form = panel.Transform:Find('Form')
    local fields = {form:Find('Account'):GetComponent(InputField), form:Find('Password'):GetComponent(InputField)}
    KeyCursor.LeadThrough(fields, function() panel:GetComponent(UI_Login_Panel_Update):OnLoginButtonClick() end)
    KeyCursor.Lead(panel.Transform:Find('Cursor'), form:Find('Log in'))
    local screen = panel:GetComponentInParent(VantorFramework.LuaBehaviour, true)
    screen:StartRoutine(WrapLuaCoroutine(function() leadLoginKeys(panel, fields) end))
    local page = panel.Transform:Find('Servers/Page')
    local function fitServers()
        for _, place in ipairs {'Servers of the group', 'View/Servers with roles'} do
            local cells = page:Find(place)
            local grid = cells:GetComponent(GridLayoutGroup)
            grid.CellSize = Vector2((cells.Rect.width - grid.Spacing.x) / 2, grid.CellSize.y)
        end
    end
    fitServers()
    Shape.Watch(screen, function() return page.Rect.width end, fitServers)
end}

-- A notice lies over the login screen: its button gets the keyboard focus.
UI_ServerNotice2_Panel = {Awake = function(panel) KeyCursor.Select(panel.Transform:Find('Page/Go').SceneObject) end}

-- The login server asks for a code before it lets the player in.
ui_activation_panel = {Awake = function(panel)
    local page = panel.Transform:Find('Page')
    local field = page:Find('Field'):GetComponent(InputField)
    field.OnEndEdit:Add(function()
        if KeyCursor.WasEnterPressed() then page:Find('Go'):GetComponent(Button).OnClick:Raise() end
    end)
    StartCoroutine(function()
        Yield()  -- the client first gives the keyboard focus to the panel's button
        if KeyCursor.IsWriting() then field:Activate() end
    end)
end}
