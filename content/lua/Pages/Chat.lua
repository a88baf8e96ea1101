-- The talk in the meadow, and what the player says there.
local Emoji = require 'Neighbors/Emoji'
local KeyCursor = require 'KeyCursor'
local Neighbors = require 'Neighbors/Neighbors'
local Page = require 'Pages/Page'
local Shape = require 'Shape'
local Talk = require 'Neighbors/Talk'

local Chat = Page.Kind('Chat')
Chat.square = {
    Field = {24, 122, 700, 90}, Send = {742, 122, 290, 90},
    List = {24, 230, 1008, 584}, ['List/View'] = {12, 10, 960, 564}, ['List/View/Lines'] = {0, 0, 960, 0}, ['List/Bar'] = {984, 14, 12, 556},
    ['List/Down'] = {876, 484, 90, 90}, Emoji = {39, 832, 1008, 180},
}
for _, words in ipairs {'Text', 'Nothing'} do Chat.square['Field/' .. words] = {20, 0, 660, 90} end

local Batch = 20  -- so many lines are added to the list at once
local Width = 560  -- of the words, at most
local Edge = {x = 20, y = 12}  -- of a bubble, around them
local Line = {width = 790, face = 76, name = 36}
local EmojiWidth = 34

function Chat.OpenFor(opener) Page.Open(setmetatable({}, Chat), opener) end

function Chat:Show()
    self.list = self:Control('List', UIDiffSizeWarpContent)
    self.measure = self:Control('Measure', EmojiText)
    self.field = self:Control('Field', ReInputField)
    self.list:SetSelf(self)
    Line.width = Shape.isSquare and 960 or 790
    self.list.onLoadHistoryItemLua = self.LoadOlder
    self.list.onHistoryAddLua = function() self.first, self.loading = self.loading, nil end

    self.first = math.max(#Talk.lines - Batch, 0)  -- so many lines are older than those in the list
    for i = self.first + 1, #Talk.lines do self.list:AddItem(i - self.first - 1, self:SizeOf(Talk.lines[i])) end
    -- Each line was in view for a moment while it was added. So the list gets its callback only now, and the lines that
    -- are still in view are filled here.
    local items = self.list.lstData
    for i = 0, items.Count - 1 do
        if items[i].ItemPoolCtrl then self:FillLine(items[i].ItemPoolCtrl.SceneObject, i) end
    end
    self.list.onInitializeItemLua = self.FillLine
    self.link = EventManager.Listen('OnTalk', function(line) self:Hear(line) end)
    local view, down = self.list._ScrollRect, self.page:Find('List/Down').SceneObject
    view.OnValueChanged:Add(function()
        if self:IsAtEnd() then down:SetActive(false) end
    end)
    self:Click('List/Down', function() view.VerticalPosition = 0 end)

    self.field.OnValueChanged:Add(function(text) self:ShowDraft(text) end)
    self.field.Text = self.draft or ''
    if self.isWriting then self:GoOnWriting() end
    self:AddEmoji()
    self:Click('Send', function() self:Send() end)
    self.field.OnEndEdit:Add(function()
        if not KeyCursor.WasEnterPressed() then return end
        self:Send()
        self.field:Activate()  -- at once: a quick player has typed on already
    end)
    return self.page:Find('Send')
end

function Chat:OnClosed() EventManager.Forget('OnTalk', self.link) end
function Chat:KeepFor(next)
    next.isWriting = self.field.IsFocused
    KeyCursor.Select(nil)  -- the field takes over what an input method still composes
    next.draft = self.field.Text
end

-- --- What has been said ---

-- Returns the width and height of a text in a bubble. It is laid out with the codes of emoji, which are wider than
-- their pictures. So the width is that of the text without codes, and of the pictures.
function Chat:Measure(text)
    local others, count = Emoji.TakeOut(text)
    self.measure.Text = others
    local width = self.measure.preferredWidth + count * EmojiWidth
    self.measure.Text = Emoji.KeepWhole(text)
    local height = self.measure.preferredHeight
    self.measure.Text = ''
    return math.min(width, Width), height
end

function Chat:SizeOf(line)
    local _, height = self:Measure(line.text)
    return Vector2(Line.width, height + 2 * Edge.y + (line.from == '' and 0 or Line.name))
end

-- The list calls this for a row that comes into view: it shows another line each time.
function Chat:FillLine(row, index)
    local line = Talk.lines[self.first + index + 1]
    local who = Neighbors.Find(line.from)
    local width, height = self:Measure(line.text)
    local speaker, bubble, name, words = row.Transform:Find('Speaker'), row.Transform:Find('Bubble'), row.Transform:Find('Name'), row.Transform:Find('Words')
    speaker.SceneObject:SetActive(who ~= nil)
    name.SceneObject:SetActive(who ~= nil)
    if who then
        local called = Str.DeleteInvalidChar(who.traits.name)
        width = math.max(width, (self:Measure(called)))
        Neighbors.ShowHead(speaker:Find('Face'):GetComponent(Image), who.kind.head, who.traits)
        name:GetComponent(EmojiText).Text = called
    end
    local left, top = who and Line.face or Line.width - width - 2 * Edge.x, who and Line.name or 0
    bubble.AnchoredPosition = Vector2(left, 0)
    bubble.SizeDelta = Vector2(width + 2 * Edge.x, height + top + 2 * Edge.y)
    bubble:GetComponent(Image).Color = who and Color(1, 0.98, 0.94) or Color(0.8, 0.91, 0.73)
    words.AnchoredPosition = Vector2(left + Edge.x, -Edge.y - top)
    words.SizeDelta = Vector2(Width, height)

    -- The player calls a monster by a touch on anything that it has said, or on its name in his own lines.
    local shown = words:GetComponent(EmojiText)
    shown.IsHandleHref = not who
    if who then
        shown.Text = Emoji.KeepWhole(line.text)
        speaker.SizeDelta = Vector2(left + bubble.SizeDelta.x, bubble.SizeDelta.y)
        speaker:GetComponent(Button).OnClick = function() self:CallOn(who) end
    else
        local text = Emoji.KeepWhole(line.text)
        local called, first, last = Talk.FindName(text)
        shown.Text = not called and text or
            text:sub(1, first - 1) .. '<a href=name><color=#3f7a2f>' .. text:sub(first, last) .. '</color></a>' .. text:sub(last + 1)
        shown.HrefClickAction = function() self:CallOn(called) end
    end
end

-- The list calls this when the player pulls it down at its upper end: it wants older lines.
function Chat:LoadOlder()
    self.loading = math.max(self.first - Batch, 0)
    for i = self.loading + 1, self.first do self.list:AddItem(i - self.loading - 1, self:SizeOf(Talk.lines[i]), 0) end
end

function Chat:IsAtEnd()
    local view, lines = self.list._ScrollRect, self.list._Content
    return lines.AnchoredPosition.y > lines.Rect.height - view.Viewport.Rect.height - 20
end

-- New lines come into view, unless the player reads older ones.
function Chat:Hear(line)
    self.list.needMoveTop = line.from == '' or self:IsAtEnd()
    if not self.list.needMoveTop then self.page:Find('List/Down').SceneObject:SetActive(true) end
    self.list:AddItem(#Talk.lines - self.first - 1, self:SizeOf(line))
    if line.from ~= '' then Audio.Play(Neighbors.Find(line.from).kind.call) end
end

-- --- What the player says ---

-- Shows all emoji. A touch on one inserts it where the caret was.
function Chat:AddEmoji()
    local choices = self:Control('Emoji', PrefabHelper)
    if Shape.isSquare then self:Control('Emoji', GridLayoutGroup).CellSize = Vector2(126, 90) end
    choices.onInitializeItemLua = function(item, index)
        item:GetComponentInChildren(EmojiText).Text = Emoji.codes[index + 1]
        item:GetComponent(Button).OnClick = function()
            Audio.PressButtonSound()
            self:Insert(Emoji.codes[index + 1])
            if KeyCursor.IsByMouse() then self:GoOnWriting() end
        end
    end
    choices:CheckAndCreateObjs(#Emoji.codes)
end

-- Inserts a text only if all of it fits: a field that is full would cut off its end, or that of the line.
function Chat:Insert(text)
    local before = self.field.Text
    local longer = Str.DeleteInvalidChar(self:Control('Field', CaretPosRecorder):GetEmojiString(before, text))
    self.field.Text = longer
    if self.field.Text ~= longer then self.field.Text = before end
end

-- The field shows the codes of emoji. Beside it, the player sees the pictures.
function Chat:ShowDraft(text)
    local draft = self.page:Find('Draft')
    draft.SceneObject:SetActive(Emoji.Find(text) ~= nil)
    draft:Find('Words'):GetComponent(EmojiText).Text = text
end

-- Somebody was touched, and the player writes to him.
function Chat:CallOn(who)
    Audio.Play(who.kind.call)
    print(who.traits.name .. ' listens.')
    if not self.field.Text:find(who.traits.name, 1, true) then self:Insert(who.traits.name .. ' ') end
    self:GoOnWriting()
end

-- Gives the field the focus again, two frames later: the caret only goes behind an inserted text while the field doesn't have it.
function Chat:GoOnWriting()
    self.screen:StartRoutine(WrapLuaCoroutine(function()
        for _ = 1, 2 do Yield() end
        self.field:Activate()
    end))
end

function Chat:Send()
    local text = LuaHelper.FilterWord(self.field.Text:match('^%s*(.-)%s*$'))
    self.field.Text = ''
    if Str.IsBlank(text) then return end
    Audio.Play(Audio.Send)
    Talk.Say(text)
end

return Chat
