-- What texts may contain that players write for others. Fields with a CaretPosRecorder call DeleteInvalidChar after
-- each change, and again until nothing is deleted any more.
Str = {}

-- Deletes control characters except line breaks, and each "<" that begins markup: the texts are shown with markup, but players
-- mustn't use it. "<3" stays.
function Str.DeleteInvalidChar(text)
    return (text:gsub('[%z\1-\9\11-\31\127]', ''):gsub('<+([%a/])', '%1'))
end

-- Returns the characters in these ranges of Unicode code points.
local function characters(ranges)
    local all = {}
    for _, range in ipairs(ranges) do
        for code = range[1], range[2] or range[1] do
            table.insert(all, require('cjson').decode(('["\\u%04x"]'):format(code))[1])
        end
    end
    return all
end

-- Invisible characters, and blanks of any width. The word filter ignores them, so that they can't hide a forbidden
-- word, and a text of nothing else is blank.
local unseen = characters {
    {0x80, 0x9F}, {0xAD}, {0x34F}, {0x200B, 0x200F}, {0x2028, 0x202E}, {0x2060, 0x206F}, {0xFE00, 0xFE0F}, {0xFEFF},
    {0xA0}, {0x2000, 0x200A}, {0x202F}, {0x205F}, {0x2800}, {0x3000}, {0x3164},
}
LuaHelper.SetWordFilterPattern(table.concat(unseen))

function Str.IsBlank(text)
    for _, character in ipairs(unseen) do text = text:gsub(character, '') end
    return not text:find('%S')
end
