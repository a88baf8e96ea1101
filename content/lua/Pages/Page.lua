-- The pages over the meadow: how they come and go. Each kind says what it shows:
--
--     local Shop = Page.Kind('Shop')                -- its template, made by Controls.Page
--     function Shop:Show() self:Click('Buy', function() ... end) end
--     function Shop:OnClosed() end
--     function Shop:KeepFor(next) end               -- what the player would miss when the screen gets another shape
--
--     Page.Open(setmetatable({}, Shop), button)     -- the button that was pressed
--
-- On a nearly square screen, a page is smaller, or it has 1056 x 1044 units, and its parts lie where the kind says: left, top, width and
-- height.
--
--     Shop.square = {Buy = {24, 930, 384, 90}, ['List/View'] = {10, 10, 960, 700}}
local KeyCursor = require 'KeyCursor'
local Shape = require 'Shape'

local Page = {}
Page.__index = Page

local Panels, Screen = VantorFramework.PanelManager, VantorFramework.LuaBehaviour

function Page.Kind(template)
    local kind = setmetatable({template = template}, Page)
    kind.__index = kind
    return kind
end

local latest            -- the panel of the last one
local isComing = false  -- one, or what it shows, still loads

-- Until everything is there, nothing else can be pressed. Players who have to wait for more than a second see why.
local function waitForLoads()
    local overlay = UI_Waiting_Panel_Manager.GetInstance()
    local function isOver()
        isComing = false
        overlay:HideUI(FloatType.NORMALWAITTING)
    end
    if VantorFramework.ResourceManager.CheckAndListenLoadFinish(isOver) then
        if not isComing then overlay:ShowUI(FloatType.NORMALWAITTING, 1) end  -- else that wait goes on: only the last listener hears its end
        isComing = true
        KeyCursor.Select(nil)
    end
end

function Page.Place(part, area)
    local x, y, width, height = unpack(area)
    part.SizeDelta = Vector2(width, height)
    part.AnchoredPosition = Vector2(x + part.Pivot.x * width, -y - (1 - part.Pivot.y) * height)
end

local Wide, High = 1056, 1044
local function arrange(panel, places)
    local page, shadow = panel.Transform:Find('Page'), panel.Transform:Find('Shadow')
    local lower = (High - page.SizeDelta.y) / 2
    page.SizeDelta = Vector2(Wide, High)
    if shadow then
        shadow.SizeDelta = Vector2(Wide, shadow.SizeDelta.y)
        local rise = shadow:GetComponent(Motiva.uTweenLocalPosition)
        rise.from, rise.to = rise.from - Vector3(0, lower, 0), rise.to - Vector3(0, lower, 0)
    end
    Page.Place(page:Find('Close'), {Wide - 105, 17, 90, 90})
    for path, area in pairs(places) do Page.Place(page:Find(path), area) end
end

-- From the press on its button until it has gone.
function Page.IsOpen() return isComing or latest ~= nil and not latest:__eq(nil) end

local function begin(self)
    -- Arrow keys would lead to what lies behind it.
    self.behind = self.opener:GetComponentInParent(Screen):GetComponent(CanvasGroup)
    self.behind.Interactable, self.behind.BlocksRaycasts = false, false
    self:Click('Close', function() self:Close() end)
    if not self.square then Shape.Fit(self.page) elseif Shape.isSquare then arrange(self.panel, self.square) end
    KeyCursor.Lead(self.page:Find('Cursor'), self:Show() or self.page:Find('Close'))
    self.isWhole = true
end

-- On a screen of another shape, it comes anew: with what it was opened with, and what its kind adds. A page that stands on it goes first.
local function reopen(self, given)
    EventManager.Forget('OnShape', self.reshaped)
    local group = self.panel:GetComponent(CanvasGroup)
    StartCoroutine(function()
        if not group.Interactable then Yield(function() return group.Interactable end) end
        self:KeepFor(given)
        self:Close(function() Page.Open(given, self.opener) end)
    end)
end

function Page:Open(opener)
    local given = setmetatable({}, getmetatable(self))
    for name, value in pairs(self) do given[name] = value end
    self.opener = opener
    EventManager.OnGlobalEvent('OnPage')
    Panels.CreatePanel(self.template, function(_, panel)
        self.panel, self.page, self.screen = panel, panel.Transform:Find('Page'), panel:GetComponent(Screen)
        self.below, latest = latest, panel
        self.reshaped = EventManager.Listen('OnShape', function() reopen(self, given) end)
        StartCoroutine(begin, self)
        if not self.isWhole then self:Close() end  -- what went wrong is in the log
    end, nil)
    waitForLoads()
end

-- After that, another one may come.
function Page:Close(goOn)
    EventManager.Forget('OnShape', self.reshaped)
    self.panel:GetComponent(CanvasGroup).Interactable = false
    local fade = self.panel:GetComponent(Motiva.uTweenAlpha)
    fade:SetActionOnFinished(function()
        StartCoroutine(self.OnClosed, self)  -- so that a page that was never whole closes, too
        if self.behind then self.behind.Interactable, self.behind.BlocksRaycasts = true, true end
        KeyCursor.Select(self.opener)
        Panels.ClosePanelUI(self.panel)
        latest = self.below
        if goOn then goOn() end
    end)
    fade:PlayReverse()
end

-- Shows what it is about. Returns the control that has the keys at first.
function Page:Show() end
function Page:OnClosed() end
function Page:KeepFor(next) end

function Page:Control(path, class)
    return self.page:Find(path):GetComponent(class)
end

-- A second press counts only after a moment. Other controls may have been touched just before, and in some places that is also a tap on
-- what lies behind the page: AddClick alone would let the button wait for them, too.
function Page:Click(path, press)
    local last = -math.huge
    self.screen:AddClick(self.page:Find(path).SceneObject, function()
        if Clock.UnscaledTime - last < 0.2 then return end
        last = Clock.UnscaledTime
        press()
    end, false)
end

return Page
