-- What may stand in texts that players write for others. Fields with a CaretPosRecorder ask after each change, and again until
-- nothing goes any more.
Str = {}

-- Such texts are shown with markup, which is not for players. "<3" is none.
function Str.DeleteInvalidChar(text)
    return (text:gsub('[%z\1-\9\11-\31\127]', ''):gsub('<+([%a/])', '%1'))
end

-- Nobody sees these: they hide no forbidden word, and are no word themselves.
local unseen = {'\u{AD}', '\u{200B}', '\u{200C}', '\u{200D}', '\u{2060}', '\u{FEFF}'}
LuaHelper.SetWordFilterPattern(table.concat(unseen))

function Str.IsBlank(text)
    for _, character in ipairs(unseen) do text = text:gsub(character, '') end
    return not text:find('%S')
end
