-- What is said in the meadow. Monsters only know their own word, and emoji. The last lines are kept for the next run.
local json = require 'cjson'
local Emoji = require 'Neighbors/Emoji'
local Neighbors = require 'Neighbors/Neighbors'
local Talk = {lines = {}}

local MostLines = 300  -- that the next run remembers
local moods = {'[hi]', '[ha]', '[lf]', '[zz]', '[oh]', '[eg] [eg]', '[yo]', '[st]', '[wk]', '[lv]', '[pw] [pw]', '[hm]'}

local path
local function remember()
    FriendChatTools.WriteChatHistory(path, json.encode {unpack(Talk.lines, math.max(#Talk.lines - MostLines, 0) + 1)})
end

-- from: a neighbor's key, or '' for the player.
local function add(from, text)
    table.insert(Talk.lines, {from = from, text = text})
end

local turn = 0
local function takeTurn()
    turn = turn + 1
    return Neighbors.all[turn % #Neighbors.all + 1]
end

-- Call this after Neighbors.Begin. Without a stored history, or with a damaged one, it begins with what the neighbors
-- have said before the player came.
function Talk.Begin()
    path = FriendChatTools.GetChatFileName('Meadow.txt', 'Meadow', 'Player ' .. LuaHelper.GetMe().IdText)
    local isWhole, lines = pcall(json.decode, FriendChatTools.ReadChatHistory(path))
    if isWhole then
        Talk.lines = lines
        return
    end
    for i = 1, 60 do
        local who = takeTurn()
        add(who.key, who.kind.says .. ' ' .. moods[i * 5 % #moods + 1])
    end
    remember()
end

local function tell(from, text)
    add(from, text)
    remember()
    EventManager.OnGlobalEvent('OnTalk', Talk.lines[#Talk.lines])
end

-- Returns the neighbor whose name comes first in a text, and where that begins and ends; nil if there is no name in it.
function Talk.FindName(text)
    local found, first, last
    for _, neighbor in ipairs(Neighbors.all) do
        local name = neighbor.traits.name
        local from, to = text:find(name, 1, true)
        if name ~= '' and from and (not first or from < first) then found, first, last = neighbor, from, to end
    end
    return found, first, last
end

-- The player says something. The neighbor whose name comes first in the text answers, or else the next one in turn: with the first emoji
-- of the text, or with [hi] if it has none.
function Talk.Say(text)
    local answers = Talk.FindName(text) or takeTurn()
    tell('', text)
    StartCoroutine(function()
        WaitForSeconds(1.2)
        tell(answers.key, answers.kind.says .. ' ' .. (Emoji.Find(text) or '[hi]'))
    end)
end

return Talk
