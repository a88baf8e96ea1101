-- What may stand in texts that players write for others. Fields with a CaretPosRecorder ask after each change, and again until
-- nothing goes any more.
Str = {}

-- Such texts are shown with markup, which is not for players. "<3" is none.
function Str.DeleteInvalidChar(text)
    return (text:gsub('[%z\1-\9\11-\31\127]', ''):gsub('<([%a/])', '%1'))
end
