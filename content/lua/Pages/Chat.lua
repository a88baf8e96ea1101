-- The chat page: what the monsters of the meadow and the player have said, and where to write.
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

local Batch = 20  -- lines that the list gets when the page opens, and each time that the player wants older ones
local Width = 560  -- of the text in a bubble, at most
local Edge = {x = 20, y = 12}  -- between the border of a bubble and its text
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

    self.first = math.max(#Talk.lines - Batch, 0)  -- the number of lines that are older than those in the list
    for i = self.first + 1, #Talk.lines do self.list:AddItem(i - self.first - 1, self:SizeOf(Talk.lines[i])) end
    -- While lines are added, each is in view for a moment, and the list would fill a row for it. So the list gets its
    -- callback only now, and the lines that are still in view are filled here.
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
        self.field:Activate()  -- at once: the keys of a quick player's next line may be there already
    end)
    return self.page:Find('Send')
end

function Chat:OnClosed() EventManager.Forget('OnTalk', self.link) end
function Chat:KeepFor(next)
    next.isWriting = self.field.IsFocused
    KeyCursor.Select(nil)  -- the field loses the focus, and takes over what the player still composes with an input method
    next.draft = self.field.Text
end

-- --- What has been said ---

-- Returns the width and height of a text in a bubble. The text is laid out with the codes of emoji, which are wider than
-- their pictures. So its width is that of the text without codes, plus that of the pictures.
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

-- The list calls this for each line that comes into view. A row serves one line after another, so all of its parts are set here.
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

    -- A touch on a monster's line, or on its name in one of the player's own lines, addresses this monster: see CallOn.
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

-- The list calls this when the player pulls it down at its upper end, or turns the mouse wheel there, to see older lines.
function Chat:LoadOlder()
    self.loading = math.max(self.first - Batch, 0)
    for i = self.loading + 1, self.first do self.list:AddItem(i - self.loading - 1, self:SizeOf(Talk.lines[i]), 0) end
end

function Chat:IsAtEnd()
    local view, lines = self.list._ScrollRect, self.list._Content
    return lines.AnchoredPosition.y > lines.Rect.height - view.Viewport.Rect.height - 20
end

-- Adds a new line, and scrolls to it if the player has said it or if the list was at its end. Otherwise, the player is
-- reading older lines, and sees a button that leads down to the new one.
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

-- Inserts a text at the caret, but only if all of it fits: a full field would cut off the end of the player's line.
function Chat:Insert(text)
    local before = self.field.Text
    local longer = Str.DeleteInvalidChar(self:Control('Field', CaretPosRecorder):GetEmojiString(before, text))
    self.field.Text = longer
    if self.field.Text ~= longer then self.field.Text = before end
end

-- The field shows the codes of emoji, such as [hi]. If there are any, the same text also appears with their pictures.
function Chat:ShowDraft(text)
    local draft = self.page:Find('Draft')
    draft.SceneObject:SetActive(Emoji.Find(text) ~= nil)
    draft:Find('Words'):GetComponent(EmojiText).Text = text
end

-- Writes a monster's name into the player's line, unless the name is there already, and lets the player go on writing.
function Chat:CallOn(who)
    Audio.Play(who.kind.call)
    print(who.traits.name .. ' listens.')
    if not self.field.Text:find(who.traits.name, 1, true) then self:Insert(who.traits.name .. ' ') end
    self:GoOnWriting()
end

-- Gives the field the focus again, but two frames later: CaretPosRecorder only moves the caret behind an inserted text
-- while the field has no focus.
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
