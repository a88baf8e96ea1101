-- The book over the meadow: who lives there, and what each of them is like. Changes show at once, in the book and outside.
local KeyCursor = require 'KeyCursor'
local turn = require 'Turntable'

local MonsterBook = {}
MonsterBook.__index = MonsterBook

local Panels = VantorFramework.PanelManager
local InMeadow, InPortrait = 0, 9  -- layers
local Heads = 0  -- a kind of pictures: those of the table client/ABFileConfigHead

function MonsterBook.Open(opener, monsters)
    -- Who hatches from now on will be in it the next time.
    local self = setmetatable({opener = opener, monsters = {unpack(monsters)}}, MonsterBook)
    Panels.CreatePanel('Book', self.Show, self)
    MonsterBook.WaitForLoads()
end

-- Until everything is there, nothing else can be pressed. Players who have to wait for more than a second see why.
function MonsterBook.WaitForLoads()
    local overlay = UI_Waiting_Panel_Manager.GetInstance()
    local function isOver() overlay:HideUI(FloatType.NORMALWAITTING) end
    if VantorFramework.ResourceManager.CheckAndListenLoadFinish(isOver) then
        overlay:ShowUI(FloatType.NORMALWAITTING, 1)
        EventSystem.Current.Selected = nil
    end
end

function MonsterBook:Show(panel)
    self.book = panel.Transform
    self.page = self.book:Find('Page')
    self.list = self:Control('List', UIWarpContent)
    self.list.onInitializeItemLua = self.FillRow
    self.list:AddInitFunction(self)
    self.colors = self.page:Find('Colors')
    self.painter = SceneObject.Find('Painter'):GetComponent(Camera)

    self:HearControls()
    self:AddKinds()
    self:Filter()
    self:Choose(self.monsters[1])
    self.painter.Enabled = true
    self.opener:SetActive(false)
    KeyCursor.Lead(self.page:Find('Cursor'), self.list.content:Child(0))
end

function MonsterBook:Close()
    self.book:GetComponent(CanvasGroup).Interactable = false
    local fade = self.book:GetComponent(Motiva.uTweenAlpha)
    fade:SetActionOnFinished(function()
        self.chosen.body.SceneObject:SetLayerOfTree(InMeadow)
        self.painter.Enabled = false
        self.opener:SetActive(true)
        EventSystem.Current.Selected = self.opener
        Panels.ClosePanelUI(self.book.SceneObject)
    end)
    fade:PlayReverse()
end

function MonsterBook:Control(path, class)
    return self.page:Find(path):GetComponent(class)
end

function MonsterBook:HearControls()
    local function jump() self.chosen:Jump() end
    local bound = self.book:GetComponent(VantorFramework.LuaBehaviour)
    bound:AddClick(self.page:Find('Jump').SceneObject, jump)
    bound:AddClick(self.page:Find('Close').SceneObject, function() self:Close() end)
    turn(self:Control('Stage/Portrait', LongPressEventTrigger), function() return self.chosen.body end, jump)
    self:Control('Kinds', Dropdown).OnValueChanged:Add(function() self:Filter() end)
    self:Control('Mood', Slider).OnValueChanged:Add(function(mood) self.chosen:Set('mood', mood) end)
    self:Control('Size', Slider).OnValueChanged:Add(function(size) self.chosen:Set('size', size) end)
    self:Control('Jumps', Toggle).OnValueChanged:Add(function(on) self.chosen:Set('jumps', on) end)
    for i = 1, self.colors.ChildCount do
        self.colors:Child(i - 1):GetComponent(Toggle).OnValueChanged:Add(function(on)
            if not on or i == self.chosen.traits.color then return end
            Audio.PressButtonSound()
            local color = self:ColorOf(i)
            self.chosen:Set('tint', {color.r, color.g, color.b})
            self.chosen:Set('color', i)
            self.list:Refresh()
        end)
    end
    local name = self:Control('Name', InputField)
    name.OnValueChanged:Add(function(text)
        self.chosen:Set('name', text)
        self.list:Refresh()
    end)
    name.OnEndEdit:Add(function(text)
        text = LuaHelper.FilterWord(text)
        name.Text = text
        print('A ' .. self.chosen.body.Name .. ' is called "' .. text .. '" now.')
    end)
end

function MonsterBook:ColorOf(number)
    return self.colors:Child(number - 1):Find('Disc'):GetComponent(Image).Color
end

local function titleOf(monster)
    return LanguageService.Instance:GetFromFile(TextType.UNIT, monster.kind.title)
end

-- All monsters, or those of one kind.
function MonsterBook:AddKinds()
    local kinds, known = self:Control('Kinds', Dropdown), {}
    local function add(choice)
        if known[choice] then return end
        known[choice] = true
        local entry = DropdownEntry.New()
        entry.Caption = choice
        kinds:Append({entry})
    end
    add(LanguageService.Instance:GetFromFile(TextType.INTERFACE, 102))
    for _, monster in ipairs(self.monsters) do add(titleOf(monster)) end
    kinds:RefreshCaption()
end

function MonsterBook:Filter()
    local kinds = self:Control('Kinds', Dropdown)
    self.listed = {}
    for _, monster in ipairs(self.monsters) do
        if kinds.Value == 0 or kinds.Caption.Text == titleOf(monster) then table.insert(self.listed, monster) end
    end
    self.list:Init(#self.listed)
end

-- A row serves one monster after the other while the list moves.
function MonsterBook:FillRow(row, index)
    local monster = self.listed[index + 1]
    local face, toggle = row.Transform:Find('Face'):GetComponent(Image), row:GetComponent(Toggle)
    UITools.SetImageSprite(face, Heads, monster.kind.head)
    face.Color = self:ColorOf(monster.traits.color)
    row.Transform:Find('Name'):GetComponent(Text).Text = monster.traits.name
    row.Transform:Find('Kind'):GetComponent(Text).Text = titleOf(monster)
    toggle.OnValueChanged = nil
    toggle.IsOn = monster == self.chosen
    toggle.OnValueChanged = function() self:Choose(monster) end
end

-- The painter draws only what is in the portrait's layer, so the others stay out of the picture.
function MonsterBook:Choose(monster)
    if monster == self.chosen then return self.list:Refresh() end  -- stays chosen
    if self.chosen then self.chosen.body.SceneObject:SetLayerOfTree(InMeadow) end
    self.chosen = monster
    Audio.PressButtonSound()
    monster.body.SceneObject:SetLayerOfTree(InPortrait)
    self.painter.Transform.Position = monster.body.Position + Vector3(0, 0.85, -4)
    local traits = monster.traits
    self:Control('Name', InputField).Text = traits.name
    self:Control('Mood', Slider).Value = traits.mood
    self:Control('Size', Slider).Value = traits.size
    self:Control('Jumps', Toggle).IsOn = traits.jumps
    self.colors:Child(traits.color - 1):GetComponent(Toggle).IsOn = true
    self.list:Refresh()
end

return MonsterBook
