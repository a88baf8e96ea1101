-- The page with today's events: the player leafs through them, and a button leads to each.
local Page = require 'Pages/Page'

local Today = Page.Kind('Today')
Today.square = {
    Events = {24, 122, 1008, 772}, ['Events/Row'] = {0, 0, 3 * 1008, 772},
    Back = {24, 924, 90, 90}, On = {942, 924, 90, 90}, Dots = {393, 924, 270, 90},
}
for i = 1, 3 do
    local event = 'Events/Row/Event ' .. i
    Today.square[event] = {(i - 1) * 1008 + 8, 0, 992, 772}
    Today.square[event .. '/Picture'] = {111, 28, 770, 550}
    Today.square[event .. '/Name'] = {111, 594, 460, 52}
    Today.square[event .. '/Words'] = {111, 650, 460, 110}
    Today.square[event .. '/Go'] = {591, 628, 290, 90}
end

-- ways: for each event, a function that leads there.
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
