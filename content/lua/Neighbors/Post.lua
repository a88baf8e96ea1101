-- The player's letters, and the next one that is on its way. They come from neighbors and from the post mole. Some have finds in them.
local Emoji = require 'Neighbors/Emoji'
local Finds = require 'Neighbors/Finds'
local Neighbors = require 'Neighbors/Neighbors'
local Texts = require 'Texts'
local Post = {}

local FirstPause, Pause = 30, 300  -- seconds until a new player gets the next letter, and after that between two letters
local Mole = 3                     -- its number in StringConfig_Unit and ABFileConfigHead, where the kinds of neighbors have theirs
local Welcome, Tip = 1, 2          -- the mole's letters, by their numbers in StringConfig_Dialogue
local MostLetters = 100            -- then the oldest is thrown away, and what is still in it comes into the bag
local writings = {'{0} [hi]\n[lf] [lf] [st]\n{0} [lv]', '{0} [oh]\n[eg] [hm] [eg]\n{0} [ha]', '{0} [yo]\n[pw] [pw] [pw]\n{0} [wk]'}

local state  -- letters, the oldest first; sent, how many there ever were; due, when the next one comes
local function remember() Player.Remember('Post', state) end

-- from: the key of a neighbor, or '' for the mole. text: the number of a text in the table StringConfig_Dialogue, or
-- one of `writings`. gifts: the number of finds.
local function add(from, text, gifts)
    state.sent = state.sent + 1
    local letter = {number = state.sent, from = from, text = text, gifts = {}, isRead = false, isTaken = gifts == 0}
    for _ = 1, gifts do table.insert(letter.gifts, Finds.New()) end
    table.insert(state.letters, letter)
    while #state.letters > MostLetters do Post.Take(table.remove(state.letters, 1)) end
    return letter
end

local function write()
    local who = Neighbors.all[state.sent % #Neighbors.all + 1]
    return add(who.key, writings[state.sent % #writings + 1], 1 + state.sent % 3)
end

-- Call this after Neighbors.Begin and Finds.Begin. A new player finds some letters.
function Post.Begin()
    local now = LuaHelper.GetCurTime()
    state = Player.Recall('Post')
    if state then
        state.due = math.max(state.due, now + 10)
        return
    end
    state = {letters = {}, sent = 0, due = now + FirstPause}
    add('', Tip, 0)
    for _ = 1, 12 do write().isRead = true end
    add('', Welcome, 3)
    remember()
end

-- Starts a countdown to the next letter. It is never longer than Pause, even if the server's clock was wrong when `due`
-- was set. The timer in UI_Buttons_Panel also brings the letter: see lua/Buttons.lua.
function Post.CountDown(timer)
    timer:StartTimer(math.max(math.min(state.due - LuaHelper.GetCurTime(), Pause), 0))
end

function Post.Deliver()
    local letter = write()
    state.due = LuaHelper.GetCurTime() + Pause
    remember()
    print(Post.SenderOf(letter) .. ' has written.')
    EventManager.OnGlobalEvent('OnLetter', letter)
end

-- The number of the sender's kind, evolved or not.
function Post.KindOf(letter)
    local who = Neighbors.Find(letter.from)
    return who and who.kind.family or Mole
end

function Post.ShowSender(letter, image)
    local who = Neighbors.Find(letter.from)
    Neighbors.ShowHead(image, who and who.kind.head or Mole, who and who.traits)
end

-- Returns the letters from one kind of sender, the latest first.
function Post.LettersFrom(kind)
    local found = {}
    for i = #state.letters, 1, -1 do
        if Post.KindOf(state.letters[i]) == kind then table.insert(found, state.letters[i]) end
    end
    return found
end

function Post.CountUnread()
    local count = 0
    for _, letter in ipairs(state.letters) do
        if not letter.isRead then count = count + 1 end
    end
    return count
end

function Post.SenderOf(letter)
    local who = Neighbors.Find(letter.from)
    return who and who.traits.name or Texts.Unit(Mole)
end

function Post.WordsOf(letter)
    if type(letter.text) == 'number' then
        return Texts.Dialogue(letter.text, Str.DeleteInvalidChar(LuaHelper.GetMe().NickName))
    end
    return (letter.text:gsub('{0}', Neighbors.Find(letter.from).kind.says))
end

-- Returns what the list of letters shows: the name of a neighbor, or the first line of a letter from the mole.
function Post.TitleOf(letter)
    if Neighbors.Find(letter.from) then return Post.SenderOf(letter) end
    return (Emoji.TakeOut(Post.WordsOf(letter):match('^[^\n]*')))
end

function Post.Read(letter)
    letter.isRead = true
    remember()
    EventManager.OnGlobalEvent('OnLetterRead')
end

function Post.Take(letter)
    if letter.isTaken then return end  -- such as a letter that was thrown away while the player reads it: its finds are in the bag already
    letter.isTaken = true
    Finds.Keep(letter.gifts)
    remember()
end

return Post
