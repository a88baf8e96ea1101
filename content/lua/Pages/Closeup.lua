-- The chosen monster of the book, large and alone on the screen.
local Page = require 'Pages/Page'
local Portrait = require 'Pages/Portrait'
local Shape = require 'Shape'
local Texts = require 'Texts'

local Closeup = Page.Kind('Closeup')
Closeup.square = {Name = {128, 130, 800, 72}, Kind = {128, 200, 800, 40}}

-- small: the Portrait of the same monster on the page behind this one.
function Closeup.OpenFor(opener, small)
    Page.Open(setmetatable({small = small, monster = small.monster}, Closeup), opener)
end

function Closeup:Show()
    local traits = self.monster.traits
    self:Control('Name', Text).Text = traits.name
    self:Control('Kind', Text).Text = Texts.Unit(self.monster.kind.title)
    self.small:SetTouchable(false)
    self.portrait = Portrait.On(self.page:Find('Stage'), 'Closeup')
    local function show() self.portrait:ShowLarge(self.monster, Shape.isSquare and 123 or 100) end
    show()
    Shape.Watch(self.screen, function() return self.panel.Transform.Rect.height end, show)  -- the monster is as large as the screen allows
end

function Closeup:Close()
    if self.portrait and self.portrait.actor then self.portrait:Grow(1, 0.05) end
    Page.Close(self)
end

function Closeup:OnClosed()
    self.portrait:End()
    self.small:SetTouchable(true)
end

return Closeup
