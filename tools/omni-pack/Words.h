#pragma once

// The words that content files can use besides plain Lua, such as Object and Copy. This Lua chunk adds them to the table `words`. It also
// gets functions of Content.cpp: `isClass` (name), which returns false and a hint when there is no such class, `here` (), `run` (file,
// afresh) and `beginSearch` (). It returns a table that describes each value that was made with these words:
//     Kind       "object", "instance" of a class, or "class" for the name of a class without braces
//     Name       an object's name, or an asset's own
//     Class      the class's name; nothing for an object
//     Place      the line of content that made the value, as `here` returns it
inline constexpr char ContentWords[] = R"lua(
local words, isClass, here, run, beginSearch = ...
local made = setmetatable({}, {__mode = "k"})

-- The caller has noted the place before: in a tail call such as `return Light {...}`, Lua no longer knows it.
local function fail(place, text)
    error(place.File .. ":" .. place.Line .. ": " .. text, 0)
end

for _, name in next, {"find", "gmatch", "gsub", "match"} do
    local search = words.string[name]
    words.string[name] = function(...)
        beginSearch()
        return search(...)
    end
end

-- First the numbered entries, then the named ones, each in rising order: Lua's own order changes from run to run.
function words.pairs(list)
    local keys = {}
    for key in next, list do
        if type(key) ~= "number" and type(key) ~= "string" then
            error("keys of tables have to be numbers or texts", 2)
        end
        keys[#keys + 1] = key
    end
    table.sort(keys, function(a, b)
        if type(a) == type(b) then
            return a < b
        end
        return type(a) == "number"
    end)
    local at = 0
    return function()
        at = at + 1
        local key = keys[at]
        if key ~= nil then
            return key, list[key]
        end
    end
end

-- Adds what stands in braces to a thing: numbered entries as parts, named ones as fields.
local function fill(thing, body)
    if type(body) ~= "table" or made[body] then
        fail(made[thing].Place, "braces {...} are expected after " .. (made[thing].Name or made[thing].Class))
    end
    for key, value in words.pairs(body) do
        if type(key) == "number" then
            thing[#thing + 1] = value
        else
            thing[key] = value
        end
    end
    return thing
end

local function new(about)
    local thing = setmetatable({}, {__call = fill})
    made[thing] = about
    return thing
end

-- Returns a list of make(1), make(2) and so on, up to make(count).
function words.Repeat(count, make)
    local list = {}
    for i = 1, count do
        list[i] = make(i)
    end
    return list
end

-- Words that make something. They aren't in `words` itself, so that each use calls its __index, which notes the line.
local makers = {
    -- Object "Door" {...}, or without braces.
    Object = function(place, name)
        if type(name) ~= "string" then
            fail(place, 'an object begins with its name: Object "Door" {...}')
        end
        return new {Kind = "object", Name = name, Place = place}
    end,
    -- A new copy of what another file describes, with changes: Copy "props/Lantern" {LocalPosition = {1, 0, 0}}
    Copy = function(place, file)
        local result, problem = run(file, true)
        return result or fail(place, problem)
    end,
    -- What another file returns, such as a function or a table of functions. The file runs only once for each file that is packed,
    -- however many others require it.
    require = function(place, file)
        local result, problem = run(file, false)
        return result or fail(place, problem)
    end,
}

-- Every class is a word: Light {Range = 3}, Sprite "Smile" {...} for an asset with a name of its own, and plain Light for
-- a light with nothing but defaults. Dots in class names are written as they are.
local function class(name, place)
    local word = setmetatable({}, {
        __call = function(_, first)
            if type(first) == "string" then
                return new {Kind = "instance", Class = name, Name = first, Place = place}
            end
            return fill(new {Kind = "instance", Class = name, Place = place}, first)
        end,
        __index = function(_, member)
            local full = name .. "." .. tostring(member)
            local isThere, hint = isClass(full)
            if not isThere then
                fail(here(), "there is no class " .. full .. hint)
            end
            return class(full, place)
        end,
    })
    made[word] = {Kind = "class", Class = name, Place = place}
    return word
end

setmetatable(words, {
    __index = function(_, name)
        local place, make = here(), makers[name]
        if make then
            return function(...)
                return make(place, ...)
            end
        end
        local isThere, hint = isClass(name)
        if not isThere then
            fail(place, "there is no class, function or variable " .. tostring(name) .. hint)
        end
        return class(name, place)
    end,
})

return made
)lua";
