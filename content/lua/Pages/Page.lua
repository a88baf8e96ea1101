-- The pages over the meadow: how they come and go. Each kind says what it shows:
--
--     local Shop = Page.Kind('Shop')                -- its template, made by Controls.Page
--     function Shop:Show() self:Click('Buy', function() ... end) end
--     function Shop:OnClosed() end
--
--     Page.Open(setmetatable({}, Shop), button)     -- the button that was pressed
local KeyCursor = require 'KeyCursor'

local Page = {}
Page.__index = Page

local Panels, Screen = VantorFramework.PanelManager, VantorFramework.LuaBehaviour

function Page.Kind(template)
    local kind = setmetatable({template = template}, Page)
    kind.__index = kind
    return kind
end

-- Until everything is there, nothing else can be pressed. Players who have to wait for more than a second see why.
local function waitForLoads()
    local overlay = UI_Waiting_Panel_Manager.GetInstance()
    local function isOver() overlay:HideUI(FloatType.NORMALWAITTING) end
    if VantorFramework.ResourceManager.CheckAndListenLoadFinish(isOver) then
        overlay:ShowUI(FloatType.NORMALWAITTING, 1)
        EventSystem.Current.Selected = nil
    end
end

function Page:Open(opener)
    self.opener = opener
    Panels.CreatePanel(self.template, function(_, panel)
        self.panel, self.page, self.screen = panel, panel.Transform:Find('Page'), panel:GetComponent(Screen)
        -- Arrow keys would lead to what lies behind it.
        self.behind = opener:GetComponentInParent(Screen):GetComponent(CanvasGroup)
        self.behind.Interactable, self.behind.BlocksRaycasts = false, false
        self:Click('Close', function() self:Close() end)
        KeyCursor.Lead(self.page:Find('Cursor'), self:Show() or self.page:Find('Close'))
    end, nil)
    waitForLoads()
end

-- After that, another one may come.
function Page:Close(goOn)
    self.panel:GetComponent(CanvasGroup).Interactable = false
    local fade = self.panel:GetComponent(Motiva.uTweenAlpha)
    fade:SetActionOnFinished(function()
        StartCoroutine(self.OnClosed, self)  -- so that a page that was never whole closes, too
        self.behind.Interactable, self.behind.BlocksRaycasts = true, true
        EventSystem.Current.Selected = self.opener
        Panels.ClosePanelUI(self.panel)
        if goOn then goOn() end
    end)
    fade:PlayReverse()
end

-- Shows what it is about. Returns the control that has the keys at first.
function Page:Show() end
function Page:OnClosed() end

function Page:Control(path, class)
    return self.page:Find(path):GetComponent(class)
end

function Page:Click(path, press)
    self.screen:AddClick(self.page:Find(path).SceneObject, press)
end

return Page
