-- The book over the meadow: who lives there, and what each of them is like. Changes show at once, in the book and outside.
local KeyCursor = require 'KeyCursor'

local MonsterBook = {}
MonsterBook.__index = MonsterBook

local Panels = VantorFramework.PanelManager
local InMeadow, InPortrait = 0, 9  -- layers
local RowHeight, Gap = 96, 10

function MonsterBook.Open(opener, monsters)
    -- Who hatches from now on will be in it the next time.
    local self = setmetatable({opener = opener, monsters = {unpack(monsters)}}, MonsterBook)
    Panels.CreatePanel('book/Book', self.Show, self)
end

function MonsterBook:Show(panel)
    self.book = panel.transform
    self.page = self.book:Find('Page')
    self.rows = self.page:Find('List/View/Rows')
    self.colors = self.page:Find('Colors')
    self.painter = SceneObject.Find('Painter'):GetComponent(Camera)

    self:HearControls()
    self:AddRows()
    self:Filter()
    self.rows:GetChild(0):GetComponent(Toggle).isOn = true
    self.painter.enabled = true
    self.opener:SetActive(false)
    KeyCursor.Lead(self.page:Find('Cursor'), self.rows:GetChild(0))
end

function MonsterBook:Close()
    self.book:GetComponent(CanvasGroup).interactable = false
    local fade = self.book:GetComponent(Motiva.uTweenAlpha)
    fade:SetActionOnFinished(function()
        self.chosen.body.sceneObject:SetLayerOfTree(InMeadow)
        self.painter.enabled = false
        self.opener:SetActive(true)
        EventSystem.current.selected = self.opener
        Panels.ClosePanelUI(self.book.sceneObject)
    end)
    fade:PlayReverse()
end

function MonsterBook:Control(path, class)
    return self.page:Find(path):GetComponent(class)
end

function MonsterBook:HearControls()
    local function jump() self.chosen:Jump() end
    local bound = self.book:GetComponent(VantorFramework.LuaBehaviour)
    bound:AddClick(self.page:Find('Jump').sceneObject, jump)
    bound:AddClick(self.page:Find('Close').sceneObject, function() self:Close() end)
    self:Control('Stage/Portrait', Turntable).tapped:AddListener(jump)
    self:Control('Kinds', Dropdown).onValueChanged:AddListener(function() self:Filter() end)
    self:Control('Mood', Slider).onValueChanged:AddListener(function(mood) self.chosen:Set('mood', mood) end)
    self:Control('Size', Slider).onValueChanged:AddListener(function(size) self.chosen:Set('size', size) end)
    self:Control('Jumps', Toggle).onValueChanged:AddListener(function(on) self.chosen:Set('jumps', on) end)
    for i = 1, self.colors.childCount do
        self.colors:GetChild(i - 1):GetComponent(Toggle).onValueChanged:AddListener(function(on)
            if not on or i == self.chosen.traits.color then return end
            Audio.PressButtonSound()
            local color = self:ColorOf(i)
            self.chosen:Set('tint', {color.r, color.g, color.b})
            self.chosen:Set('color', i)
            self:ShowRows()
        end)
    end
    local name = self:Control('Name', InputField)
    name.onValueChanged:AddListener(function(text)
        self.chosen:Set('name', text)
        self:ShowRows()
    end)
    name.onEndEdit:AddListener(function(text) print('A ' .. self.chosen.body.name .. ' is called "' .. text .. '" now.') end)
end

function MonsterBook:ColorOf(number)
    return self.colors:GetChild(number - 1):Find('Disc'):GetComponent(Image).color
end

-- A row for each monster, and a choice for each kind.
function MonsterBook:AddRows()
    local kinds, known = self:Control('Kinds', Dropdown), {}
    for _, monster in ipairs(self.monsters) do
        local title = monster.kind.title
        local row = SceneObject.Copy(SampleGame.FindTemplate('Row'), self.rows).transform
        row:Find('Face'):GetComponent(Image).sprite = SampleGame.FindSprite(monster.body.name)
        row:Find('Kind'):GetComponent(Text).text = title
        local toggle = row:GetComponent(Toggle)
        toggle.group = self.rows:GetComponent(ToggleGroup)
        toggle.onValueChanged:AddListener(function(on) if on then self:Choose(monster) end end)
        if not known[title] then
            known[title] = true
            local entry = DropdownEntry.New()
            entry.text = title
            kinds:AddOptions({entry})
        end
    end
    self:ShowRows()
end

function MonsterBook:ShowRows()
    for i, monster in ipairs(self.monsters) do
        local row = self.rows:GetChild(i - 1)
        row:Find('Name'):GetComponent(Text).text = monster.traits.name
        row:Find('Face'):GetComponent(Image).color = self:ColorOf(monster.traits.color)
    end
end

function MonsterBook:Filter()
    local kinds, count = self:Control('Kinds', Dropdown), 0
    for i, monster in ipairs(self.monsters) do
        local fits = kinds.value == 0 or kinds.captionText.text == monster.kind.title
        self.rows:GetChild(i - 1).sceneObject:SetActive(fits)
        count = count + (fits and 1 or 0)
    end
    self.rows.sizeDelta = Vector2(self.rows.sizeDelta.x, count * (RowHeight + Gap) - Gap)
end

-- The painter draws only what is in the portrait's layer, so the others stay out of the picture.
function MonsterBook:Choose(monster)
    if self.chosen then self.chosen.body.sceneObject:SetLayerOfTree(InMeadow) end
    self.chosen = monster
    Audio.PressButtonSound()
    monster.body.sceneObject:SetLayerOfTree(InPortrait)
    self.painter.transform.position = monster.body.position + Vector3(0, 0.85, -4)
    self:Control('Stage/Portrait', Turntable).thing = monster.body
    local traits = monster.traits
    self:Control('Name', InputField).text = traits.name
    self:Control('Mood', Slider).value = traits.mood
    self:Control('Size', Slider).value = traits.size
    self:Control('Jumps', Toggle).isOn = traits.jumps
    self.colors:GetChild(traits.color - 1):GetComponent(Toggle).isOn = true
end

return MonsterBook
