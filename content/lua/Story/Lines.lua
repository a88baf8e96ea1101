-- Breaks a text into the lines of its label before it is written letter by letter. Else a word would begin at the end of a line, and jump to
-- the next one as it grows.
local Lines = {}

-- The characters at which words end. The last one, a zero-width space, stands between Thai words.
local Blanks = {[' '] = true, ['\n'] = true, ['\u{200B}'] = true}
-- Chinese lines may end behind any character, but they neither begin with a closing mark nor end with an opening one.
local Closing, Opening = '，。！？、；：」』）》”’…', '「『（《“‘'
local function isChinese(character)
    return character >= '\u{2E80}' and character <= '\u{9FFF}' or character >= '\u{FF00}' and character <= '\u{FFEF}'
end
local function canPart(a, b)
    return (isChinese(a) or isChinese(b)) and not Closing:find(b, 1, true) and not Opening:find(a, 1, true)
end

-- Returns the pieces of a text that stay on one line, each with the blanks behind it.
local function split(text)
    local pieces, last = {}, nil
    for character in text:gmatch('[%z\1-\127\194-\244][\128-\191]*') do
        local piece = pieces[#pieces]
        if piece and Blanks[character] then
            piece.blanks = piece.blanks .. character
        elseif piece and piece.blanks == '' and not canPart(last, character) then
            piece.text = piece.text .. character
        else
            table.insert(pieces, {text = character, blanks = ''})
        end
        last = character
    end
    return pieces
end

-- Returns the text with its line breaks. The label shows it afterwards.
function Lines.Break(label, text)
    local done, blanks, height = '', '', nil
    for _, piece in ipairs(split(text)) do
        label.Text = done .. blanks .. piece.text
        if height and label.PreferredHeight > height and not blanks:find('\n') then label.Text = done .. '\n' .. piece.text end
        done, blanks, height = label.Text, piece.blanks, label.PreferredHeight
    end
    return done
end

return Lines
