-- The chosen monster of the book, as large as life.
local Page = require 'Page'
local Portrait = require 'Portrait'

local Closeup = Page.Kind('Closeup')

function Closeup.OpenFor(opener, monster)
    Page.Open(setmetatable({monster = monster}, Closeup), opener)
end

function Closeup:Show()
    local traits = self.monster.traits
    self:Control('Name', Text).Text = traits.name
    self:Control('Kind', Text).Text = LanguageService.Instance:GetFromFile(TextType.UNIT, self.monster.kind.title)
    self.portrait = Portrait.On(self.page:Find('Stage'))
    self.portrait:ShowLarge(self.monster, 3.4)
    FingridForLua.AddClick('Closeup', function(collider)
        if self.portrait:IsPartOf(collider) then self.portrait:Jump() end
    end)
end

function Closeup:OnClosed()
    FingridForLua.RemoveClick('Closeup')
    self.portrait:Clear()
end

return Closeup
