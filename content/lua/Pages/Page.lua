-- Opens and closes the pages over the game. Each kind of page says what it shows:
--
--     local Shop = Page.Kind('Shop')                -- its template, made by Controls.Page
--     function Shop:Show() self:Click('Buy', function() ... end) end
--     function Shop:OnClosed() end
--     function Shop:KeepFor(next) end               -- the page opens anew on a screen of another shape: `next` gets what would be lost
--
--     Page.Open(setmetatable({}, Shop), button)     -- the button that was pressed
--
-- On a nearly square screen, a page is made smaller. With a table `square`, it has 1056 x 1044 units there, and its
-- parts lie where the table says: left and top, counted from the upper left corner of the part's parent, width and height.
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

local latest            -- the panel of the topmost page, if any is open
local isComing = false  -- a page, or what it shows, still loads

-- While a page or what it shows still loads, nothing else can be pressed. After a second, players see that they have to wait.
local function waitForLoads()
    local overlay = UI_Waiting_Panel_Manager.GetInstance()
    local function isOver()
        isComing = false
        overlay:HideUI(FloatType.NORMALWAITTING)
    end
    if VantorFramework.ResourceManager.CheckAndListenLoadFinish(isOver) then
        -- If an earlier wait still goes on, the overlay is open already. This isOver closes it, since the client only calls the
        -- latest listener.
        if not isComing then overlay:ShowUI(FloatType.NORMALWAITTING, 1) end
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

-- Whether a page is open: from the press on its button until it has disappeared.
function Page.IsOpen() return isComing or latest ~= nil and not latest:__eq(nil) end

local function begin(self)
    -- Otherwise, arrow keys would lead to the controls behind the page.
    self.behind = self.opener:GetComponentInParent(Screen):GetComponent(CanvasGroup)
    self.behind.Interactable, self.behind.BlocksRaycasts = false, false
    self:Click('Close', function() self:Close() end)
    if not self.square then Shape.Fit(self.page) elseif Shape.isSquare then arrange(self.panel, self.square) end
    KeyCursor.Lead(self.page:Find('Cursor'), self:Show() or self.page:Find('Close'))
    self.isWhole = true
end

-- When the screen gets another shape, the page closes and opens again, with what it was opened with and what KeepFor
-- adds. A Closeup that lies over it closes first, and doesn't open again.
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

-- goOn is called when the page has disappeared, and may open another one. It may be missing.
function Page:Close(goOn)
    EventManager.Forget('OnShape', self.reshaped)
    self.panel:GetComponent(CanvasGroup).Interactable = false
    local fade = self.panel:GetComponent(Motiva.uTweenAlpha)
    fade:SetActionOnFinished(function()
        StartCoroutine(self.OnClosed, self)  -- as a routine: if Show has failed, this may fail, too, and the page has to close
        if self.behind then self.behind.Interactable, self.behind.BlocksRaycasts = true, true end
        KeyCursor.Select(self.opener)
        Panels.ClosePanelUI(self.panel)
        latest = self.below
        if goOn then goOn() end
    end)
    fade:PlayReverse()
end

-- Each kind of page replaces those of the next three functions that it needs. Show fills the page, and returns the control that gets
-- the keyboard focus. If it returns nothing, the page's button "Close" gets the focus.
function Page:Show() end
function Page:OnClosed() end
function Page:KeepFor(next) end

function Page:Control(path, class)
    return self.page:Find(path):GetComponent(class)
end

-- A second press counts only after 0.2 seconds. AddClick would do that, too, but for all buttons and taps on the scene
-- together: the button would ignore a press just after any of these.
function Page:Click(path, press)
    local last = -math.huge
    self.screen:AddClick(self.page:Find(path).SceneObject, function()
        if Clock.UnscaledTime - last < 0.2 then return end
        last = Clock.UnscaledTime
        press()
    end, false)
end

return Page
