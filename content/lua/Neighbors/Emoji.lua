-- The emoji of this game, as the table ui/UIEmojiConfig has them: codes such as [hi], which texts are written with.
local json = require 'cjson'
local Emoji = {codes = {}}

local known = {}
for i, row in ipairs(json.decode(VantorFramework.ResourceManager.LoadConfig('ui/UIEmojiConfig'))) do
    Emoji.codes[i], known[row.Key] = row.Key, true
end

-- Returns the first emoji in a text, or nil.
function Emoji.Find(text)
    for code in text:gmatch('%[%w+%]') do
        if known[code] then return code end
    end
end

-- Returns a text without its emoji, and how many there were.
function Emoji.TakeOut(text)
    local count = 0
    local others = text:gsub('%[%w+%]', function(code)
        if not known[code] then return end
        count = count + 1
        return ''
    end)
    return others, count
end

-- Puts a zero-width space between two codes, so that a long line can break there. If it broke within a code, the rest
-- of the code, which isn't drawn, could leave an empty line.
function Emoji.KeepWhole(text) return (text:gsub('%]%[', ']\226\128\139[')) end

return Emoji
