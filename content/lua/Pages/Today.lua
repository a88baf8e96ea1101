-- What is on today, and the way there.
local Page = require 'Pages/Page'

local Today = Page.Kind('Today')

-- A function for each event, in their order.
function Today.OpenFor(opener, ways) Page.Open(setmetatable({ways = ways}, Today), opener) end

function Today:Show()
    local pages = self:Control('Events', PageScrollTool)
    pages.onInitBottomItemLua = function(dot, index)
        dot:GetComponent(Button).OnClick = function()
            Audio.PressButtonSound()
            pages:OnBottomClick(index)
        end
    end
    pages.OnShowBottomItemLua = function(dot, index, isInView)
        -- Arrow keys lead to nothing that is out of view.
        local navigation = Navigation.New()
        navigation.Mode = isInView and NavigationMode.Automatic or NavigationMode.None
        self:Control('Events/Row/Event ' .. index + 1 .. '/Go', Button).Navigation = navigation
        dot.Transform:Find('Disc'):GetComponent(Image).Color = isInView and Color(0.44, 0.71, 0.34) or Color(0.87, 0.8, 0.68)
        if isInView then
            self.page:Find('Back').SceneObject:SetActive(index > 0)
            self.page:Find('On').SceneObject:SetActive(index < #self.ways - 1)
        end
    end
    pages:InitPages(#self.ways)
    self:Click('Back', function() pages:OnRightClick() end)
    self:Click('On', function() pages:OnLeftClick() end)
    for i, go in ipairs(self.ways) do
        self:Click('Events/Row/Event ' .. i .. '/Go', function() self:Close(go) end)
    end
    return self.page:Find('Events/Row/Event 1/Go')
end

return Today
