-- The monster book: who lives in the meadow, and what each monster is like. What the player changes shows at once, in the
-- book and on the monster in the meadow.
local Closeup = require 'Pages/Closeup'
local Neighbors = require 'Neighbors/Neighbors'
local Page = require 'Pages/Page'
local Portrait = require 'Pages/Portrait'
local Shape = require 'Shape'
local Texts = require 'Texts'

local MonsterBook = Page.Kind('Book')
MonsterBook.square = {
    List = {24, 122, 344, 898}, ['List/View'] = {10, 10, 304, 878}, ['List/Bar'] = {322, 14, 12, 870},
    Name = {392, 122, 400, 90}, ['Name/Text'] = {20, 0, 360, 90}, ['Name/Nameless'] = {20, 0, 360, 90}, Jump = {808, 122, 224, 90},
    Stage = {392, 228, 640, 440}, Closer = {942, 228, 90, 90},
    Above = {-4000, -4000, 8000, 4228}, Below = {-4000, 668, 8000, 4000}, Left = {-4000, 228, 4392, 440}, Right = {1032, 228, 4000, 440},
    Tabs = {392, 692, 640, 90}, ['Tabs/Looks'] = {0, 0, 314, 90}, ['Tabs/Nature'] = {326, 0, 314, 90},
    ['Tabs/Looks/Caption'] = {8, 0, 298, 90}, ['Tabs/Nature/Caption'] = {8, 0, 298, 90},
    ['What it looks like'] = {392, 808, 640, 212}, ['What it looks like/Size'] = {404, 50, 236, 90},
    ['What it looks like/Size/Label'] = {0, 0, 236, 34}, ['What it looks like/Size/Groove'] = {0, 54, 236, 16},
    ['What it looks like/Size/Track'] = {28, 54, 180, 16},
    ['How it is'] = {392, 808, 640, 212}, ['How it is/Mood'] = {0, 4, 640, 90},
    ['How it is/Mood/Label'] = {0, 0, 640, 34}, ['How it is/Mood/Groove'] = {0, 54, 640, 16}, ['How it is/Mood/Track'] = {28, 54, 584, 16},
    ['How it is/Jumps'] = {0, 112, 640, 90}, ['How it is/Jumps/Label'] = {76, 0, 564, 90},
}

function MonsterBook.OpenFor(opener, monsters)
    -- A copy: monsters that hatch from now on will be in the book the next time.
    Page.Open(setmetatable({monsters = {unpack(monsters)}}, MonsterBook), opener)
end

function MonsterBook:Show()
    self.list = self:Control('List', UIWarpContent)
    if Shape.isSquare then
        self.list.viewCount = 10
        self:Control('Stage/Picture/Reach', BoxCollider).Size = Vector3(640, 440, 1)
    end
    self.list.onInitializeItemLua = self.FillRow
    self.list:AddInitFunction(self)
    self.colors = self.page:Find('What it looks like/Colors/All')
    self.portrait = Portrait.On(self.page:Find('Stage'), 'Book')
    EventManager.OnGlobalEvent('OnStage', true)

    self:HearControls()
    self:AddKinds()
    self:Filter()
    self:Choose(self.first or self.monsters[1])
    return self.list.content:Child(0)
end

function MonsterBook:OnClosed()
    self.portrait:End()
    EventManager.OnGlobalEvent('OnStage', false)
end

function MonsterBook:KeepFor(next) next.first = self.chosen end

function MonsterBook:HearControls()
    self:Click('Jump', function() self.portrait:Jump() end)
    local closer = self.page:Find('Closer').SceneObject
    self:Click('Closer', function() Closeup.OpenFor(closer, self.portrait) end)
    self:Control('Kinds', Dropdown).OnValueChanged:Add(function()
        Audio.PressButtonSound()
        self:Filter()
    end)
    self:Control('How it is/Mood', Slider).OnValueChanged:Add(function(mood) self:Change('mood', mood) end)
    self:Control('What it looks like/Size', Slider).OnValueChanged:Add(function(size) self:Change('size', size) end)
    self:Control('How it is/Jumps', Toggle).OnValueChanged:Add(function(on)
        if on == self.chosen.traits.jumps then return end
        Audio.PressButtonSound()
        self:Change('jumps', on)
    end)
    for i = 1, self.colors.ChildCount do
        self.colors:Child(i - 1):GetComponent(Toggle).OnValueChanged:Add(function(on)
            if not on or i == self.chosen.traits.color then return end
            Audio.PressButtonSound()
            local color = self:ColorOf(i)
            self:Change('tint', {color.r, color.g, color.b})
            self:Change('color', i)
            self.list:Refresh()
        end)
    end
    self:Control('Name', UICharLimit):SetCharLimit(14)
    local name = self:Control('Name', InputField)
    name.OnValueChanged:Add(function(text)
        self:Change('name', text)
        self.list:Refresh()
    end)
    name.OnEndEdit:Add(function(text)
        text = Str.IsBlank(text) and self.called or LuaHelper.FilterWord(text)  -- an empty name gives way to the last one
        self.called = text
        name.Text = text
        print('A ' .. self.chosen.model .. ' is called "' .. text .. '" now.')
    end)
end

function MonsterBook:Change(trait, value)
    self.chosen:Set(trait, value)
    self.portrait:Dress()
end

function MonsterBook:ColorOf(number)
    return self.colors:Child(number - 1):Find('Disc'):GetComponent(Image).Color
end

local function titleOf(monster)
    return Texts.Unit(monster.kind.title)
end

-- Fills the drop-down with which the player chooses whether the list has all monsters, or those of one kind.
function MonsterBook:AddKinds()
    local kinds, known = self:Control('Kinds', Dropdown), {}
    local function add(choice)
        if known[choice] then return end
        known[choice] = true
        local entry = DropdownEntry.New()
        entry.Caption = choice
        kinds:Append({entry})
    end
    add(Texts.Interface('Everyone'))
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

-- The list calls this for each monster that comes into view. A row serves one monster after another, so all its parts are set.
function MonsterBook:FillRow(row, index)
    local monster = self.listed[index + 1]
    local toggle = row:GetComponent(Toggle)
    Neighbors.ShowHead(row.Transform:Find('Face'):GetComponent(Image), monster.kind.head, monster.traits)
    row.Transform:Find('Name'):GetComponent(Text).Text = monster.traits.name
    row.Transform:Find('Kind'):GetComponent(Text).Text = titleOf(monster)
    toggle.OnValueChanged = nil
    toggle.IsOn = monster == self.chosen
    toggle.OnValueChanged = function() self:Choose(monster) end
end

function MonsterBook:Choose(monster)
    if monster == self.chosen then return self.list:Refresh() end  -- the touch has switched its toggle off: switches it on again
    if self.chosen then Audio.PressButtonSound() end  -- no sound for the monster that is shown when the book opens
    self.chosen = monster
    self.portrait:ShowPicture(monster)
    local traits = monster.traits
    self.called = traits.name
    self:Control('Name', InputField).Text = traits.name
    self:Control('How it is/Mood', Slider).Value = traits.mood
    self:Control('What it looks like/Size', Slider).Value = traits.size
    self:Control('How it is/Jumps', Toggle).IsOn = traits.jumps
    self.colors:Child(traits.color - 1):GetComponent(Toggle).IsOn = true
    self:Control('What it looks like/Colors', ScrollRect).VerticalPosition = traits.color > 6 and 0 or 1  -- six of 12 colours are in view
    self.list:Refresh()
end

return MonsterBook
