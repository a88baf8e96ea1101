-- The bag: thousands of finds, and a closer look at one of them.
local Finds = require 'Neighbors/Finds'
local Page = require 'Pages/Page'
local Shape = require 'Shape'
local Texts = require 'Texts'

local Bag = Page.Kind('Bag')
Bag.square = {
    Count = {640, 20, 286, 90},
    List = {24, 122, 1008, 586}, ['List/View'] = {14, 10, 918, 566}, ['List/Bar'] = {964, 55, 12, 476},
    Stage = {24, 726, 600, 294}, ['Stage/Find/Name'] = {12, 194, 576, 44}, ['Stage/Find/Number'] = {12, 238, 576, 36},
    Kinds = {648, 738, 384, 270},
}

function Bag.OpenFor(opener) Page.Open(setmetatable({}, Bag), opener) end

function Bag:Show()
    self.list = self:Control('List', UIWarpContent)
    if Shape.isSquare then self.list.maxPerLine, self.list.cellWidthSpace = 8, 16 end
    self.list.onInitializeItemLua = self.FillCell
    self.list:AddInitFunction(self)
    local knob = self.page:Find('List/Bar/Grip/Knob')
    self:Control('List/Bar', Scrollbar).OnValueChanged:Add(function(value)
        knob.AnchorMin, knob.AnchorMax = Vector2(0.5, value), Vector2(0.5, value)
    end)
    self:AddKinds()
    self:Filter()
    return self.list.content:Child(0)
end

-- A touch on a kind shows only finds of this kind, and a second touch on it shows all finds again.
function Bag:AddKinds()
    local kinds = self:Control('Kinds', PrefabHelper)
    local group = self:Control('Kinds', ToggleGroup)
    kinds.onInitializeItemLua = function(item, index)
        Finds.ShowKind(index + 1, item.Transform:Find('Picture'):GetComponent(Image))
        local toggle = item:GetComponent(Toggle)
        toggle.Group = group
        toggle.OnValueChanged = function(on)
            if on then self.kind = index + 1 elseif self.kind == index + 1 then self.kind = nil end
            Audio.PressButtonSound()
            self:Filter()
        end
    end
    kinds:CheckAndCreateObjs(Finds.Kinds)
end

function Bag:Filter()
    self.finds = Finds.InBag(self.kind)
    self.chosen = self.finds[1]
    self.list:Init(#self.finds)
    self:Control('Count', Text).Text = tostring(#self.finds)
    self:ShowChosen()
end

-- The list calls this for each find that comes into view, and at a Refresh for all that are in view. A cell serves one find after another.
function Bag:FillCell(cell, index)
    local find = self.finds[index + 1]
    Finds.Show(find, cell.Transform:Find('Picture'):GetComponent(Image))
    cell.Transform:Find('Chosen').SceneObject:SetActive(find == self.chosen)
    cell:GetComponent(Button).OnClick = function()
        Audio.PressButtonSound()
        self:Choose(find)
    end
end

function Bag:Choose(find)
    self.chosen = find
    self.list:Refresh()
    self:ShowChosen()
end

function Bag:ShowChosen()
    local find, shown = self.chosen, self.page:Find('Stage/Find')
    shown.SceneObject:SetActive(find ~= nil)
    if not find then return end
    local picture = shown:Find('Picture')
    Finds.Show(find, picture:GetComponent(Image))
    Motiva.uTweenScale.Begin(picture.SceneObject, Vector3(0.7, 0.7, 1), Vector3.One, 0.25, 0).method = Motiva.EaseType.easeOutBack
    shown:Find('Name'):GetComponent(Text).Text = Finds.NameOf(find)
    shown:Find('Number'):GetComponent(Text).Text = Texts.Interface('FindNumber', find)
end

return Bag
