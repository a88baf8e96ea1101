-- The emoji of this game, as the table ui/UIEmojiConfig has them: codes such as [hi], which texts are written with.
local json = require 'cjson'
local Emoji = {codes = {}}

local known = {}
for i, row in ipairs(json.decode(VantorFramework.ResourceManager.LoadConfig('ui/UIEmojiConfig'))) do
    Emoji.codes[i], known[row.Key] = row.Key, true
end

-- The first one in a text, or none.
function Emoji.Find(text)
    for code in text:gmatch('%[%w+%]') do
        if known[code] then return code end
    end
end

-- The text without them, and how many there were.
function Emoji.TakeOut(text)
    local count = 0
    local others = text:gsub('%[%w+%]', function(code)
        if not known[code] then return end
        count = count + 1
        return ''
    end)
    return others, count
end

-- A line that is too long ends between two codes, and not within one: nothing would be seen of its rest.
function Emoji.KeepWhole(text) return (text:gsub('%]%[', ']\226\128\139[')) end

return Emoji
