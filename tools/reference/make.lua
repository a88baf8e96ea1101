-- Writes the reference for content and scripts, from what `omni --members` says of every class and from the comments that
-- stand beside the code:
--
--     luajit tools/reference/make.lua MEMBERS SOURCES OUT
--
-- What is said of a member is the comment at its line in the class's registration (`s_Class`) or, if there is none, that of its function
-- or field in the header.
local json = require 'cjson'

local members, sources, out = ...

local function read(path)
    local file = assert(io.open(path, 'rb'))
    local text = file:read('*a')
    file:close()
    return text
end

local function filesOf(pattern)
    local list = {}
    local found = io.popen(("cd '%s' && find engine client -name '%s' | LC_ALL=C sort"):format(sources:gsub("'", "'\\''"), pattern))
    for path in found:lines() do list[#list + 1] = path end
    found:close()
    return list
end

local function linesOf(text)
    local lines = {}
    for line in (text .. '\n'):gmatch('(.-)\n') do lines[#lines + 1] = line end
    return lines
end

-- Comments -----------------------------------------------------------------------------------------------------------

-- Returns a line's code, and the text of the comment behind it or nil.
local function split(line)
    local at = 1
    while true do
        at = line:find('//', at, true)
        if not at then return line, nil end
        local _, quotes = line:sub(1, at - 1):gsub('"', '')
        if quotes % 2 == 0 then return line:sub(1, at - 1), line:sub(at + 2):match('^%s*(.-)%s*$') end
        at = at + 2
    end
end
local function isComment(line) return line and line:match('^%s*//') ~= nil end

-- Returns the comment right above a line as a list of its paragraphs and examples.
local function paragraphs(lines, at)
    local first = at
    while isComment(lines[first - 1]) do first = first - 1 end
    local blocks, isNew = {}, true
    for i = first, at - 1 do
        local text = lines[i]:match('^%s*//%s?(.-)%s*$')
        if text:find('^%-%-%-') then
            blocks, isNew = {}, true  -- a heading for this part of the class: what is above it belongs to something else
        elseif text == '' then
            isNew = true
        elseif isNew then
            blocks[#blocks + 1], isNew = #blocks > 0 and text or text:match('^%s*(.*)'), false
        else
            local isExample = blocks[#blocks]:find('^    ')
            blocks[#blocks] = blocks[#blocks] .. (isExample and '\n' .. text or ' ' .. text:match('^%s*(.*)'))
        end
    end
    return blocks
end
local function above(lines, at) return paragraphs(lines, at)[1] or '' end

-- The comment behind a line, and the lines below that only continue it.
local function behind(lines, at)
    local code, text = split(lines[at])
    if not text then return '' end
    local place = #code
    while isComment(lines[at + 1]) and #lines[at + 1]:match('^%s*') >= place and place > 8 do
        at = at + 1
        text = text .. ' ' .. lines[at]:match('^%s*//%s*(.-)%s*$')
    end
    return text
end

local function sentence(text)
    text = text:gsub('^%l', string.upper):gsub('[,;] see %w+%.h', ''):gsub('(%u%w+)::(%u%w+)', '%1.%2')
    return text == '' and '' or text:find('[.!?:]$') and text or text .. '.'
end
local function join(...)
    local texts = {}
    for _, text in ipairs {...} do
        if text ~= '' then texts[#texts + 1] = sentence(text) end
    end
    return table.concat(texts, ' ')
end

-- Headers: what they say of types and their members ---------------------------------------------------------------------

local types = {}  -- by C++ name without namespace and outer class, and also by "PATH:NAME": About, Lines of the body

local function readTypes(path)
    local lines = linesOf(read(sources .. '/' .. path))
    for i, line in ipairs(lines) do
        local code = split(line)
        local name = code:match('^%s*class ([%w_]+)[^;]*{') or code:match('^%s*struct ([%w_]+)[^;]*{') or
                     code:match('^%s*enum class ([%w_]+)[^;]*{') or code:match('^namespace ([%w_]+) {') or
                     -- The base classes may stand on lines of their own.
                     (code:match('^class ([%w_]+)[^;{]*$') or code:match('^struct ([%w_]+)[^;{]*$'))
        if name then
            local body, depth, begun = {}, 0, false
            for j = i, #lines do
                body[#body + 1] = lines[j]
                for brace in split(lines[j]):gmatch('[{}]') do
                    depth = depth + (brace == '{' and 1 or -1)
                    begun = true
                end
                if begun and depth <= 0 then break end
            end
            local start = lines[i - 1] and lines[i - 1]:match('^template') and i - 1 or i
            local type = {About = paragraphs(lines, start), Lines = body}
            types[path .. ':' .. name] = type
            if not types[name] or #types[name].About == 0 then types[name] = type end
        end
    end
end
for _, path in ipairs(filesOf('*.h')) do readTypes(path) end

-- A parameter's name, or false where it has none.
local function nameIn(parameter) return parameter:match('%S.*[%s&*]([%w_]+)%s*$') or false end

-- Returns the comment of a function or field, and the names of its parameters.
local function findDeclaration(type, name, count)
    for i, line in ipairs(type.Lines) do
        local code = split(line)
        local at = code:find('%f[%w_]' .. name .. '%f[^%w_]')
        local before = at and code:sub(1, at - 1):gsub('%b<>', '')  -- without the brackets of a type such as Callback<void(int)>
        if i > 1 and at and not code:match('^%s*return') and not code:match('^%s*friend') and not before:find('[({]') then
            local rest = code:sub(at + #name)
            local list = rest:match('^%s*(%b())')
            for next = i + 1, rest:match('^%s*%(') and i + 3 or i do
                if not list then
                    rest = rest .. ' ' .. split(type.Lines[next] or '')
                    list = rest:match('^%s*(%b())')
                end
            end
            local names = {}
            if list then
                for parameter in (list:sub(2, -2):gsub('%b<>', ''):gsub('%b{}', '') .. ','):gmatch('(.-),') do
                    if parameter:find('%S') then names[#names + 1] = nameIn(parameter:gsub('=.*', '')) end
                end
            end
            if not count or #names == count then
                return join(above(type.Lines, i), behind(type.Lines, i)), names
            end
        end
    end
    return nil
end

-- Registrations: where each class is, and what is said there ---------------------------------------------------------------

local registered = {}  -- by script name: Path of the source file, Type in C++, Rows with the code and comment of each member
local nameOf = {}      -- script name by C++ name without namespace and outer class

local function readRegistrations(path)
    local lines = linesOf(read(sources .. '/' .. path))
    local class
    local helpers = {}  -- names of members, each by the name of a function that registers several forms of it
    for i, line in ipairs(lines) do
        local helper, helped = line:match('^%s*const auto (%w+) = %[&c%]%(auto form%) { c%.%w+%("([%w_]+)"')
        if helper then helpers[helper] = helped end
        -- The name of a class or member may stand on the next line.
        local whole = line:match('%($') and line .. (lines[i + 1] or ''):match('^%s*(.*)') or line
        local type, name = whole:match('Class<(.-)>%s+[%w_:<>]*%("([%w_.]+)"')
        if name then
            local plainType = type:gsub('<.*', '')
            class = {Path = path, Type = plainType:match('([%w_]+)$'), Rows = {}}
            registered[name], nameOf[class.Type] = class, name
        end
        local member = class and (whole:match('^%s*c%.%w+%("([%w_]+)"') or helpers[line:match('^%s*(%w+)%(%[%]')])
        if member then
            local row, last = line, i
            while not row:find('%);') and lines[last + 1] do
                last = last + 1
                row = row .. ' ' .. lines[last]:match('^%s*(.*)')
            end
            local rows = class.Rows[member] or {}
            rows[#rows + 1] = {Text = join(above(lines, i), behind(lines, last)), Code = (split(row))}
            class.Rows[member] = rows
        end
    end
end
-- What things in content have to be called so that the client finds them, by the values of an enumeration: for each AnimType, for example,
-- the end of its clip's name. The sources have these names in tables below a line such as "// By AnimType."
local namesBy = {}

local function readNames(path)
    local names
    for _, line in ipairs(linesOf(read(sources .. '/' .. path))) do
        local enumeration = line:match('^// By (%w+)%.$')
        if enumeration then
            names = {}
            namesBy[enumeration] = names
        elseif names and line:match('^};') then
            names = nil
        elseif names then
            local isRow = line:match('^%s*{')  -- only the first text of a row is a name
            for name in split(line):gmatch('"(.-)"') do
                names[#names + 1] = name
                if isRow then break end
            end
        end
    end
end

for _, path in ipairs(filesOf('*.cpp')) do
    readRegistrations(path)
    readNames(path)
end

-- Returns what the headers say of a registered class, preferably the one beside its registration.
local function typeOf(class)
    local about = registered[class.name]
    return about and (types[about.Path:gsub('%.cpp$', '.h') .. ':' .. about.Type] or types[about.Type])
end

-- Types as makers of content know them -----------------------------------------------------------------------------------------

local described = {}  -- by script name: the descriptions from `omni --members`
local list = json.decode(read(members))
for _, class in ipairs(list.classes) do described[class.name] = class end

local function anchor(name) return '#' .. name:lower():gsub('[^%w_-]', '') end
-- Classes that the reference leaves out: only the base scripts, other components, native code or omni-pack use them.
local hidden = {
    VectorMath = true, RoutineBridge = true, NavMeshData = true, InputCaret = true, PackManifest = true, ScriptProfiler = true, Tween = true,
}
-- Gesture recognizers are for native code.
for name in pairs(described) do hidden[name] = hidden[name] or name:find('^FG') ~= nil end
local function link(name) return described[name] and not hidden[name] and ('[%s](%s)'):format(name, anchor(name)) or name end

local plain = {
    void = 'nothing', bool = 'boolean', float = 'number', double = 'number', int = 'integer', ['unsigned int'] = 'integer',
    long = 'integer', ['unsigned long'] = 'integer', string = 'text', string_view = 'text', ['basic_string<char>'] = 'text',
    ['basic_string_view<char>'] = 'text', char = 'text', ScriptValue = 'anything', ScriptFunction = 'function',
    ScriptTable = 'table', ClassInfo = 'class', OpenArguments = '...', ['unsigned char'] = 'byte', nullptr_t = 'nil',
    Curve = 'Curve', RoutineHandle = 'Routine', Type = 'class',
}

local function splitList(text)
    local parts, depth, from = {}, 0, 1
    for at = 1, #text do
        local letter = text:sub(at, at)
        if letter:find('[<(]') then depth = depth + 1 elseif letter:find('[>)]') then depth = depth - 1 end
        if letter == ',' and depth == 0 then
            parts[#parts + 1] = text:sub(from, at - 1)
            from = at + 1
        end
    end
    if text:find('%S') then parts[#parts + 1] = text:sub(from) end
    return parts
end

local word
local function words(text)
    local parts = splitList(text)
    for i, part in ipairs(parts) do parts[i] = word(part) end
    return table.concat(parts, ', ')
end
function word(type)
    type = type:gsub('^%s*const ', ''):gsub('%s*const%s*$', ''):gsub('%s*[&*]+%s*$', ''):gsub('^%s+', ''):gsub('std::', '')
    type = type:gsub('^__cxx11::', '')
    if plain[type] then return plain[type] end
    local outer, inner = type:match('^([%w_:]+)<(.*)>$')
    if outer then
        outer = outer:match('[%w_]+$')
        if outer == 'Ref' or outer == 'Use' or outer == 'Keep' or outer == 'shared_ptr' then return word(inner) end
        if outer == 'vector' then return 'list of ' .. word((splitList(inner)[1])) end
        if outer == 'optional' then return word(inner) .. ' or nil' end
        if outer == 'tuple' or outer == 'pair' then return words(inner) end
        if outer == 'Event' then return 'event(' .. words(inner) .. ')' end
        if outer == 'Callbacks' then return 'functions(' .. words(inner) .. ')' end
        if outer == 'Callback' then return 'function(' .. words(inner:match('%((.*)%)') or '') .. ')' end
    end
    local name = type:match('([%w_]+)$') or type
    return link(nameOf[name] or name)
end

local fieldWords = {
    bool = 'boolean', int = 'integer', int64 = 'integer', float = 'number', double = 'number', text = 'text',
    vector2 = 'Vector2', vector3 = 'Vector3', vector4 = 'Vector4', quaternion = 'rotation', color = 'Color', rect = 'Rect',
    curve = 'Curve',
}
local function fieldWord(field)
    local type, lists = field.type:gsub('list ', '')
    return ('list of '):rep(lists) .. (fieldWords[type] or link(field.class))
end

local function number(value) return ('%.6g'):format(value) end
local function valueWord(field, value)
    if type(value) == 'boolean' then return tostring(value) end
    if type(value) == 'string' then return value ~= '' and ('"%s"'):format(value) or nil end
    if field.type == 'enum' then
        for _, entry in ipairs(described[field.class].values) do
            if entry[2] == value then return '"' .. entry[1] .. '"' end
        end
    end
    if type(value) == 'number' then return field.type ~= 'reference' and number(value) or nil end
    if type(value) ~= 'table' then return nil end
    for _, parts in ipairs {{'x', 'y', 'width', 'height'}, {'x', 'y', 'z', 'w'}, {'x', 'y', 'z'}, {'x', 'y'}, {'r', 'g', 'b', 'a'}} do
        local numbers, count = {}, 0
        for _ in pairs(value) do count = count + 1 end
        for i, part in ipairs(parts) do numbers[i] = value[part] and number(value[part]) end
        if #numbers == #parts and #parts == count then
            return field.type ~= 'quaternion' and '{' .. table.concat(numbers, ', ') .. '}' or nil
        end
    end
end

-- One class -----------------------------------------------------------------------------------------------------------------

-- Returns the comments of a class's own member, and the names of its parameters. Of several functions with this name, `form` is the index
-- of the one that is meant, and `count` the number of its parameters.
local function aboutMember(class, name, count, form)
    local about = registered[class.name]
    if not about then return '', nil end
    local type = typeOf(class)
    local texts, names, said = {}, nil, {}
    local rows = about.Rows[name] or {}
    if form and rows[form] then rows = {rows[form]} end
    for _, row in ipairs(rows) do
        if row.Text ~= '' and not said[row.Text] then
            said[row.Text] = true
            texts[#texts + 1] = row.Text
        end
        -- If the row has the function itself, a lambda, its parameters have their names there.
        local own = row.Code:match('%[%]%s*(%b())')
        if own and count then
            local parameters = splitList(own:sub(2, -2))
            if #parameters == count + 1 and parameters[1]:find('&') then table.remove(parameters, 1) end
            if #parameters == count then
                names = {}
                for i, parameter in ipairs(parameters) do names[i] = nameIn(parameter) end
            end
        end
    end
    -- The header names the parameters, and has the comment if the registration has none: at a member with the registered name, perhaps with
    -- Get, Is, Has or Set before it, or at the C++ member that the registration refers to.
    local candidates = {{type, name}, {type, 'Get' .. name}, {type, 'Is' .. name}, {type, 'Has' .. name}}
    for _, row in ipairs(rows) do
        for owner, own in row.Code:gmatch('&([%w_:]+)::([%w_]+)') do
            owner = owner:match('[%w_]+$')
            candidates[#candidates + 1] = {owner == about.Type and type or types[owner], own}
        end
    end
    candidates[#candidates + 1] = {type, 'Set' .. name}
    -- Of several lambdas for one member, perhaps only the first has a comment. Then the header's isn't used for the others either.
    local hasRowText = #texts > 0
    for _, row in ipairs(names and about.Rows[name] or {}) do hasRowText = hasRowText or row.Text ~= '' end
    for _, candidate in ipairs(candidates) do
        local text, found
        if candidate[1] then text, found = findDeclaration(candidate[1], candidate[2], count) end
        if text then
            names = names or found
            if not hasRowText and text ~= '' and not said[text] then
                said[text] = true
                texts[#texts + 1] = text
            end
        end
    end
    return table.concat(texts, ' '), names
end

local function signature(member, names)
    local result, parameters = member.takes:match('^(.-)%s*%((.*)%)$')
    local list, results = splitList(parameters), {}
    if result ~= 'void' and member.name ~= 'New' then results[1] = word(result) end
    local taken = {}
    for i, parameter in ipairs(list) do
        local isOutput = parameter:find('&%s*$') and not parameter:find('const') and not described[nameOf[parameter:match('([%w_]+)%s*&')] or '']
        if isOutput then
            results[#results + 1] = word(parameter)
        else
            local type, name = word(parameter), names and names[i]
            local text = type == '...' and type or name and name .. ': ' .. type or type
            if i > #list - (member.optional or 0) then text = '[' .. text .. ']' end
            taken[#taken + 1] = text
        end
    end
    return '(' .. table.concat(taken, ', ') .. ')' .. (#results > 0 and ' → ' .. table.concat(results, ', ') or '')
end

local function typeForScripts(member)
    local setter = member.type:match('^void%s*%((.*)%)')
    return word(setter or (member.type:gsub('%s*%(.*%)$', '')))
end

-- Returns the class's own members, without inherited ones: first what content sets, then what only scripts use.
local function membersOf(class)
    local fields, rows, byName = {}, {}, {}
    local base = described[class.base or '']
    local inherited = {}
    for _, field in ipairs(base and base.fields or {}) do inherited[field.name] = true end
    for _, field in ipairs(class.fields or {}) do
        if not inherited[field.name] then
            local row = {Name = field.name, Type = fieldWord(field), InContent = true}
            -- If scripts get another type than content, the reference names both here. For rotations and enumerations, a table in
            -- intro.md does so.
            row.MayDiffer = field.type ~= 'quaternion' and not (described[field.class or ''] or {}).values
            row.Default = valueWord(field, (class.defaults or {})[field.name])
            row.IsEvent = field.class == 'StoredListener'
            row.About = aboutMember(class, field.name)
            rows[#rows + 1], byName[field.name] = row, row
        end
    end
    local forms = {}
    for _, member in ipairs(class.members or {}) do
        if not member.name:find('^__') then
            forms[member.name] = (forms[member.name] or 0) + 1
            local row = member.type and byName[member.name]
            if not row then
                row = {Name = member.name}
                rows[#rows + 1] = row
                if member.type then
                    row.Type = typeForScripts(member)
                    row.About = aboutMember(class, member.name)
                else
                    local count = #splitList(member.takes:match('%((.*)%)'))
                    local about, names = aboutMember(class, member.name, count, forms[member.name])
                    row.About, row.Signature = about, signature(member, names)
                end
                row.OfClass = member.isOfClass
            end
            if row.IsEvent then
                row.Type = word(member.type)
            elseif row.MayDiffer then
                local type = typeForScripts(member)
                if type ~= row.Type and type ~= row.Type .. ' or nil' then row.TypeForScripts = type end
            end
            row.InScripts = member.isWritten and 'written' or member.type and 'read' or 'called'
            if member.type and member.type:find('^void%s*%(') and not row.InContent then row.InScripts = 'only written' end
        end
    end
    return rows
end

local lines = {}
local function write(text) lines[#lines + 1] = text or '' end

local function writeRow(class, row)
    local name = (row.OfClass and class.name .. '.' or '') .. row.Name
    local text = '- `' .. name .. '`' .. (row.Signature or '')
    if row.Type then text = text .. ' ' .. row.Type end
    if row.Default then text = text .. ' = ' .. row.Default end
    if row.TypeForScripts then text = text .. ', for scripts ' .. row.TypeForScripts end
    write(text .. (row.About ~= '' and ' — ' .. row.About or ''))
end

local groups = {
    {'Content sets, scripts read and write', function(row) return row.InContent and row.InScripts == 'written' end},
    {'Content sets, scripts read', function(row) return row.InContent and row.InScripts == 'read' end},
    {'Content sets', function(row) return row.InContent and not row.InScripts end},
    {'Scripts read and write', function(row) return not row.InContent and row.InScripts == 'written' end},
    {'Scripts write', function(row) return row.InScripts == 'only written' end},
    {'Scripts read', function(row) return not row.InContent and row.InScripts == 'read' end},
    {'Scripts call', function(row) return row.InScripts == 'called' end},
}

-- An inherited member in short: the class that it comes from describes it.
local function brief(class, row)
    local name = '`' .. (row.OfClass and class.name .. '.' or '') .. row.Name .. '`'
    return name .. (row.Signature or ' ' .. row.Type):gsub('%[([%w_.]+)%]%(#[%w_-]+%)', '%1')
end

local function isBelow(class, name)
    while class do
        if class.name == name then return true end
        class = described[class.base or '']
    end
    return false
end

-- Of the comments of these classes, only the first paragraph is for those who use them.
local shortened = {}
for name in ([[
    Behaviour Clock Font Graphic InputField LoginManager Net Object PointerEvent Renderer ResourceUpdateModule ScrollRect Selectable SettingsAsset Text
    VantorCmtBase
]]):gmatch('%w+') do shortened[name] = true end

local function writeClass(class)
    local type = typeOf(class)
    write('### ' .. class.name)
    write()
    for i, block in ipairs(type and type.About or {}) do
        local isShort = class.values or shortened[class.name]
        if i > 1 and isShort then break end
        write(i > 1 and block or sentence(isShort and block:gsub(':$', '') or block))
        write()
    end
    if class.values then
        local body = type and type.Lines or {}
        for _, entry in ipairs(class.values) do
            local text = ''
            for i, line in ipairs(body) do
                -- When there are several values on a line, its comment is for none of them alone.
                local code = split(line)
                if i > 1 and code:match('^%s*([%w_]+)[%s=%w_]*,?%s*$') == entry[1] then text = join(above(body, i), behind(body, i)) end
            end
            local named = (namesBy[class.name] or {})[entry[2] + 1] or ''
            if named ~= '' then text = join('`' .. named .. '`', text) end
            write(('- `%s`%s'):format(entry[1], text ~= '' and ' — ' .. text or ''))
        end
        write()
        return
    end
    if class.files then
        write(('Files that end in %s become one.'):format(class.files:gsub(' ', ', ')))
        write()
    end
    local rows = membersOf(class)
    for _, group in ipairs(groups) do
        local title, fits = unpack(group)
        for _, row in ipairs(rows) do
            if fits(row) then
                if title then
                    write('**' .. title .. '**')
                    write()
                    title = nil
                end
                writeRow(class, row)
            end
        end
        if not title then write() end
    end
    -- Functions that a class inherits from Behaviour, Component or Object are only named: with parameters and results, they would hide the
    -- other members.
    local base, common, commonBases = described[class.base or ''], {}, {}
    while base do
        local isCommon = base.name == 'Behaviour' or base.name == 'Component' or base.name == 'Object'
        local texts = {}
        for _, row in ipairs(membersOf(base)) do
            if row.Name ~= 'New' then
                texts[#texts + 1] = isCommon and row.Signature and '`' .. row.Name .. '`()' or brief(base, row)
            end
        end
        if isCommon then
            for _, text in ipairs(texts) do common[#common + 1] = text end
            commonBases[#commonBases + 1] = link(base.name)
        elseif #texts > 0 then
            write(('From %s: %s.'):format(link(base.name), table.concat(texts, ', ')))
            write()
        end
        base = described[base.base or '']
    end
    if #common > 0 then
        write(('From %s: %s.'):format(table.concat(commonBases, ', '), table.concat(common, ', ')))
        write()
    end
end

-- The whole ---------------------------------------------------------------------------------------------------------------------

local topics = {
    {'Objects and where they are', 'engine/object'},
    {'Screens: what is seen', 'engine/ui', 'engine/text'},
    {'Screens: what is touched', 'engine/controls', 'engine/events'},
    {'Pictures, cameras and light', 'engine/draw'},
    {'Models and their movement', 'engine/model'},
    {'Sound', 'engine/audio'},
    {'Bodies and walking', 'engine/physics', 'engine/navigation'},
    {'Fingers, mouse and keys', 'engine/input'},
    {'Packs, files and the web', 'engine/pack', 'engine/web'},
    {'Clocks, events and routines', 'engine/script', 'engine/frame', 'engine/app', 'engine/tween'},
}
local byFolder = {}
local clearer = {Clock = 'engine/frame'}  -- classes that readers look for in another topic than that of their folder
for _, class in ipairs(list.classes) do
    local about = registered[class.name]
    local folder = clearer[class.name] or about and about.Path:match('^(%w+/%w+)') or 'other'
    if not hidden[class.name] then
        byFolder[folder] = byFolder[folder] or {}
        table.insert(byFolder[folder], class)
    end
end
local known = {}
for _, topic in ipairs(topics) do
    for i = 2, #topic do known[topic[i]] = true end
end
local others = {}
for folder in pairs(byFolder) do
    if not known[folder] then others[#others + 1] = folder end
end
table.sort(others)
for _, folder in ipairs(others) do topics[#topics + 1] = {'The game: ' .. folder:match('%w+$'), folder} end

write((read(sources .. '/tools/reference/intro.md'):gsub('%s+$', '')))
write()
write('## Contents')
write()
local bodies = {}
for _, topic in ipairs(topics) do
    local classes = {}
    for i = 2, #topic do
        for _, class in ipairs(byFolder[topic[i]] or {}) do classes[#classes + 1] = class end
    end
    table.sort(classes, function(a, b) return a.name < b.name end)
    if #classes > 0 then
        local names = {}
        for _, class in ipairs(classes) do
            if not class.values then names[#names + 1] = link(class.name) end
        end
        write(('**%s**: %s'):format(topic[1], table.concat(names, ' · ')))
        write()
        bodies[#bodies + 1] = {topic[1], classes}
    end
end
write('**What scripts have besides**: [values and functions](#values-and-functions-of-scripts)')
write()
write('**For content**: [files](#files) · [layers](#layers-1) · [shaders](#shaders) · [input file](#input-file) · [device profile](#device-profile)')
write()
for _, body in ipairs(bodies) do
    write('## ' .. body[1])
    write()
    for _, class in ipairs(body[2]) do writeClass(class) end
end

-- Values and functions of the base scripts. Their sections begin with a line such as "-- Vector3 ------".
write('## Values and functions of scripts')
write()
local function writeScripts(path)
    local scripts = linesOf(read(sources .. '/' .. path))
    local isOpen, group, names = false, nil, {}
    local function put(name, i, behindName)
        if not isOpen then
            write(('### %s'):format(path:match('(%w+)%.lua$')))
            write()
            isOpen = true
        end
        local block, at = {}, i
        while (scripts[at - 1] or ''):match('^%-%- ') and not scripts[at - 1]:match('%-%-%-%-$') do
            at = at - 1
            table.insert(block, 1, scripts[at]:match('^%-%- (.*)'))
        end
        local _, trailing = scripts[i]:match('^(.-)%s%-%-%s(.*)$')
        local text = join(table.concat(block, ' '), trailing or '')
        write('- `' .. name .. '`' .. (behindName or '') .. (text ~= '' and ' — ' .. text or ''))
    end
    for i, line in ipairs(scripts) do
        local title, about = line:match('^%-%- ([%w]+):?%s*(.-)%s*%-%-%-%-+$')
        if title then
            if lines[#lines] ~= '' then write() end
            write('### ' .. title)
            write()
            if about ~= '' then
                write(sentence(about))
                write()
            end
            isOpen = true
        end
        -- Gathers the names of a value's fields, or of its class's constants.
        local isOneLine = line:match('^%u%w* = { %u') ~= nil
        if isOneLine or (group and line:match('^    %u%w* = ')) then
            for field in line:gmatch('(%u%w*) = ') do
                if not (isOneLine and line:find('^' .. field)) then names[#names + 1] = '`' .. field .. '`' end
            end
        end
        if #names > 0 and (isOneLine or not line:match('^    ')) then
            write(('- %s: %s'):format(isOneLine and 'Members' or group, table.concat(names, ', ')))
            names, group = {}, nil
        end
        if line:match('valueClass%(') or line:match('^local %l+Fields') then group = 'Fields' end
        if line:match('^}, {') or line:match('^local colors') then group = 'Constants' end
        local name, parameters = line:match('^function ([%w_.:]+)(%b())')
        local own, native = line:match('^(%u%w*%.%u%w*) = native%.(%w+)$')
        if name then
            put(name .. parameters, i)
        elseif own then
            for _, member in ipairs((described.VectorMath or {}).members or {}) do
                if member.name == native then
                    local _, known = aboutMember(described.VectorMath, native, #splitList(member.takes:match('%((.*)%)')))
                    put(own, i, signature(member, known))
                end
            end
        elseif line:match('^%u%w* = Event') then
            put(line:match('^(%S+)'), i)
        end
    end
    write()
end
for _, name in ipairs {'Vectors', 'Values', 'Events', 'Routines'} do writeScripts('engine/script/lua/Bridge/' .. name .. '.lua') end

write('## Files')
write()
write('Beside Lua files, which describe things, these become assets by themselves, named like the file without its ending:')
write()
for _, class in ipairs(list.classes) do
    if class.files then write(('- %s: %s'):format(class.files:gsub(' ', ', '), link(class.name))) end
end
write()

write('## Layers')
write()
write('Each object is in one of these: `Layer = "Water"` in content, its number in scripts. A mask has a bit for each. A camera with ' ..
      '`CullingMask = 2^32 - 1 - 2^5` draws all but the layer `UI`; scripts say `Layers.MaskOfNames("UI", "UI2")`.')
write()
local layer = 0
for _, line in ipairs(linesOf(read(sources .. '/engine/object/Layers.cpp'):match('Names%[%] = {(.-)};'))) do
    local code, text = split(line)
    for name in code:gmatch('"(%w*)"') do
        if name ~= '' then write(('- %d `%s`%s'):format(layer, name, text and ' — ' .. sentence(text) or '')) end
        layer, text = layer + 1, nil
    end
end
write()

write('## Shaders')
write()
write('For `Material {Shader = "UI/Gray"}`. A value is set by `Properties = {{Name = "_Progress", Number = 0.5}}`, with Number, ' ..
      'Vector or Picture as it says here, and by scripts with `SetFloat`, `SetVector`, `SetTexture`. Those of UI, Sprite and Effect can also be kept inside areas ' ..
      'that are marked in the stencil buffer: `_Stencil`, `_StencilComp`, `_StencilOp`, `_StencilReadMask`, `_StencilWriteMask`.')
write()
local shaderTexts = {}
for _, path in ipairs(filesOf('*Shader*.cpp')) do
    local sourceLines = linesOf(read(sources .. '/' .. path))
    for i, line in ipairs(sourceLines) do
        local name = line:match('"(%w+/[%w_/]+)"')
        -- A comment of one line is a heading for several shaders if an empty line or the beginning of a block is above it.
        if name and isComment(sourceLines[i - 1]) and (sourceLines[i - 2]:match('%S') or isComment(sourceLines[i - 2])) and
           not sourceLines[i - 2]:match('{$') then
            shaderTexts[name] = above(sourceLines, i)
        end
    end
end
for _, shader in ipairs(list.shaders) do
    local texts = {}
    for _, property in ipairs(shader.properties) do
        local default = not property.name:find('^_Stencil') and property.default
        if type(default) == 'table' then
            for i, value in ipairs(default) do default[i] = number(value) end
            default = '{' .. table.concat(default, ', ') .. '}'
        end
        if not property.name:find('^_Stencil') then
            texts[#texts + 1] = ('`%s` %s%s'):format(property.name, property.type, default and ' = ' .. default or '')
        end
    end
    for _, keyword in ipairs(shader.keywords) do texts[#texts + 1] = ('keyword `%s`'):format(keyword) end
    local about = shaderTexts[shader.name] or ''
    -- Hidden shaders are only for the program itself.
    if not shader.name:find('^Hidden/') then
        write(('- `%s`%s%s'):format(shader.name, #texts > 0 and ': ' .. table.concat(texts, ', ') or '',
                                    about ~= '' and ' — ' .. sentence(about) or ''))
    end
end
write()

write('## Input file')
write()
for _, block in ipairs(types.InputTrace.About) do
    write(block)
    write()
end

write('## Device profile')
write()
write('What `omni --device FILE` reads: a JSON object with any of these.')
write()
local profile = types.DeviceProfile.Lines
for i = 2, #profile do
    local kind, name, default = split(profile[i]):match('^%s+([%w_:]+) ([%w_]+)%s*=?%s*(.-);')
    if name then
        local text = behind(profile, i)
        local choices = types[kind] and table.concat(types[kind].Lines, ' '):match('{(.-)}')
        default = default:gsub('.*::', '')
        if choices then text = join('One of' .. (' ' .. choices):gsub('%s+', ' '):gsub('%s$', ''), text) end
        write(('- `%s` %s%s%s'):format(name, choices and 'text' or word(kind), default ~= '' and ' = ' .. default or '', text ~= '' and ' — ' .. sentence(text) or ''))
    end
end

local file = assert(io.open(out, 'wb'))
file:write(table.concat(lines, '\n'), '\n')
file:close()
