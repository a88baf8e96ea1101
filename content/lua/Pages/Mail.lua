-- The mailbox: letters in groups that open and close, and what was in them.
local Finds = require 'Neighbors/Finds'
local Neighbors = require 'Neighbors/Neighbors'
local Page = require 'Pages/Page'
local Post = require 'Neighbors/Post'
local Shape = require 'Shape'
local Texts = require 'Texts'

local Mail = Page.Kind('Mail')
Mail.square = {
    Next = {450, 32, 370, 66}, ['Next/Words'] = {24, 0, 230, 66}, ['Next/Time'] = {246, 0, 100, 66}, ['To bag'] = {844, 17, 90, 90},
    List = {24, 122, 470, 898}, ['List/View'] = {10, 10, 430, 878}, ['List/Bar'] = {448, 14, 12, 870},
    Table = {512, 122, 520, 898}, ['Table/Nothing'] = {160, 320, 200, 200}, ['Table/Letter'] = {18, 14, 484, 866},
    ['Table/Letter/Sender'] = {132, 24, 332, 84}, ['Table/Letter/Words'] = {32, 128, 424, 450},
    ['Table/Letter/Gifts'] = {0, 606, 484, 260}, ['Table/Letter/Gifts/Take'] = {30, 144, 424, 90},
    Way = {800, 400, 0, 0},
}
for i = 1, 3 do
    Mail.square['Table/Letter/Gifts/Gift ' .. i] = {54 + (i - 1) * 136, 20, 104, 104}
    Mail.square['Flight ' .. i] = {636 + (i - 1) * 136, 814, 0, 0}
end

local groups = {3, 1, 2}  -- the kinds of senders, by their numbers in the table StringConfig_Unit, in the order of the list

-- letter: is shown at once; may be missing.
function Mail.OpenFor(opener, openBag, letter) Page.Open(setmetatable({openBag = openBag, letter = letter}, Mail), opener) end

function Mail:Show()
    self.list = self:Control('List', UIGroupWarpContent)
    if Shape.isSquare then self.list.viewPixel = 878 end
    self.list.onInitializeItemLua = self.FillRow
    self.list:AddInitFunction(self)
    self.bag = self.page:Find('To bag/Middle/Picture')
    self:Click('To bag', function() self:Close(self.openBag) end)
    self:Click('Table/Letter/Gifts/Take', function() self:Take() end)
    self.page:Find('Table/Letter').SceneObject:SetActive(false)
    self:Sort()
    self.list:Init(self:Counts())
    Post.CountDown(self:Control('Next/Time', CountDownTimer))
    self.link = EventManager.Listen('OnLetter', function() self:Receive() end)
    if self.letter then self:Open(self.letter) end
    return self.page:Find('List/View/Rows/Sender(Clone)/Front')
end

function Mail:OnClosed() EventManager.Forget('OnLetter', self.link) end
function Mail:KeepFor(next) next.letter = self.chosen end

function Mail:Sort()
    self.letters = {}
    for i, group in ipairs(groups) do self.letters[i] = Post.LettersFrom(group) end
end

function Mail:Counts()
    local counts = {}
    for i, letters in ipairs(self.letters) do counts[i] = #letters end
    return counts
end

-- The list calls this for each row that comes into view. template: 'Sender' for the row of a kind of senders, any other
-- name for the row of a letter. index: the place of this kind in `groups`, or that of the letter among the letters of all kinds. Both
-- begin with 0.
function Mail:FillRow(row, template, index, isOpen)
    if template == 'Sender' then return self:FillSender(row.Transform:Find('Front'), index + 1, isOpen) end
    local letter = self.letters[self.list:GetItemGroupId(index) + 1][self.list:GetItemIndexInGroup(index) + 1]
    local function show(part, on) row.Transform:Find(part).SceneObject:SetActive(on) end
    show('Chosen', letter == self.chosen)
    show('New', not letter.isRead)
    show('Read', letter.isRead)
    show('Gift', not letter.isTaken)
    if not letter.isTaken then Finds.Show(letter.gifts[1], row.Transform:Find('Gift/Picture'):GetComponent(Image)) end
    row.Transform:Find('Name'):GetComponent(Text).Text = Post.TitleOf(letter)
    row:GetComponent(Button).OnClick = function()
        Audio.PressButtonSound()
        self:Open(letter)
    end
end

function Mail:Refresh()
    for group = 0, #groups - 1 do self.list:RefreshGroup(group) end
end

function Mail:FillSender(front, group, isOpen)
    local letters, unread = self.letters[group], 0
    for _, letter in ipairs(letters) do
        if not letter.isRead then unread = unread + 1 end
    end
    Neighbors.ShowHead(front:Find('Face'):GetComponent(Image), groups[group])
    front:Find('Name'):GetComponent(Text).Text = Texts.Unit(groups[group])
    front:Find('New').SceneObject:SetActive(unread > 0)
    front:Find('New/Count'):GetComponent(Text).Text = tostring(unread)
    front:Find('Arrow'):GetComponent(Text).Text = isOpen and '▼' or '▶'
    front:GetComponent(Button).OnClick = function()
        Audio.PressButtonSound()
        self.list:ClickHeader(group - 1)
    end
end

function Mail:Open(letter)
    self.chosen = letter
    if not letter.isRead then Post.Read(letter) end
    self:Refresh()
    local sheet = self.page:Find('Table/Letter')
    sheet.SceneObject:SetActive(true)
    self.page:Find('Table/Nothing').SceneObject:SetActive(false)
    Motiva.uTweenAlpha.Begin(sheet.SceneObject, 0, 1, 0.2, 0)
    Post.ShowSender(letter, sheet:Find('Face'):GetComponent(Image))
    sheet:Find('Sender'):GetComponent(Text).Text = Post.SenderOf(letter)
    local words = sheet:Find('Words'):GetComponent(EmojiText)
    words.FontSize = type(letter.text) == 'number' and 30 or 52
    words.Text = Post.WordsOf(letter)
    self:ShowGifts()
end

function Mail:ShowGifts()
    local gifts = self.page:Find('Table/Letter/Gifts')
    gifts.SceneObject:SetActive(not self.chosen.isTaken)
    for i = 1, 3 do
        local gift, find = gifts:Find('Gift ' .. i), self.chosen.gifts[i]
        gift.SceneObject:SetActive(find ~= nil)
        if find then Finds.Show(find, gift:Find('Picture'):GetComponent(Image)) end
    end
end

-- Takes the gifts of the letter. They fly into the bag, one after the other.
function Mail:Take()
    Post.Take(self.chosen)
    for i, find in ipairs(self.chosen.gifts) do
        local flight = self.page:Find('Flight ' .. i)
        for _, part in ipairs {'Image_Icon', 'Move/Picture'} do Finds.Show(find, flight:Find(part):GetComponent(Image)) end
        flight:GetComponent(EffectPlayer):PlayEffect(0, 0, 0, 0.5, 0.1 + 0.15 * i, 0.4)
        self.screen:StartRoutine(WrapLuaCoroutine(function()
            local shine = flight:Find('Shine').SceneObject
            while not shine.IsActiveInHierarchy do Yield() end
            Audio.Play(Audio.Take)
            Motiva.uTweenShake.Begin(self.bag.SceneObject, Vector3(9, 7, 0), 0.4, 0)
        end))
    end
    self:ShowGifts()
    self:Refresh()
end

-- A letter has come while the page is open.
function Mail:Receive()
    self:Sort()
    for i, letters in ipairs(self.letters) do
        local change = #letters - self.list:GetGroupCount(i - 1)
        self.list:AddItem(i - 1, change)
        self.list:DelItem(i - 1, -change)
    end
    self:Refresh()
    Post.CountDown(self:Control('Next/Time', CountDownTimer))
end

return Mail
