#include "engine/script/NativeFunctions.h"

#include "engine/script/ScriptCalls.h"
#include "engine/script/ScriptCore.h"
#include "engine/script/ScriptLibraries.h"
#include "engine/script/ShapeFields.h"

#include <lua.hpp>

#include <stdexcept>
#include <string_view>

namespace {

constexpr std::string_view Fronts = R"lua(
local values, fields, result, tools = ...

-- Whether the code that runs is being compiled. What is compiled takes it for a constant, since no script ever sets it: so
-- the branch behind it is for compiled code alone. It is true only for the one instruction in each function that reads it,
-- since the end of compiling can't be noticed: the library crashes now and then when it tells of that.
local compiling = false
local function isCompiling() return compiling end
local readers, was = {}, false
tools.attach(function(_, code, place)
    local is = readers[code] == place
    if is == was then return end
    was = is
    tools.setupvalue(isCompiling, 1, is)
end, 'record')

local ffi = tools.ffi
local Address = ffi.typeof('void *')
local Direct = setmetatable({}, { __index = function(types, count)  -- by how many numbers it takes
    types[count] = ffi.typeof('int (*)(void *, void *' .. (', double'):rep(count) .. ')')
    return types[count]
end })
result = ffi.cast('double (*)(int)', result)

-- What stands in front of a native function, to take vectors apart and to make the one that comes back. A variable's has
-- all its arguments. Any others that don't fit are left to `whole`, which takes what a script passes as it is.
local references = 'local compiling, values, getmetatable, setmetatable, select, type, result, direct, set, native, whole = ...\n'
local functionCode, variableCode = references .. [[
    return function(...)
        local $names = ...
        $compiled
        if select('#', ...) == $count and $fits then $call end
        return whole(...)
    end]], references .. [[
    return function($names)
        $compiled
        if $fits then $call end
        return native($names)
    end]]

-- The way of compiled code, where there is one: see CompiledCalls.h. All values come and go with calls, none through memory.
local compiledCode = [[
        if compiling and $counted and $fits and $checks and direct($object, set$numbers) ~= 0 then $result end]]

local function fill(code, parts) return (code:gsub('$(%a+)', parts)) end
local function list(parts, separator, none) return parts[1] and table.concat(parts, separator) or none end

-- What follows a call that gives a value of this kind, or its numbers.
local function resultOf(kind, call)
    local class, made = fields[kind], {}
    if not class then return 'return ' .. call end
    for i, field in ipairs(class) do made[i] = field .. ' = ' .. field end
    return ('local %s = %s return setmetatable({ %s }, values.%s)'):format(
        table.concat(class, ', '), call, table.concat(made, ', '), class.name)
end

-- Also gives the type of the function that is called.
local function codeForCompiled(kinds, passed, parts)
    local checks, numbers, given = {}, {}, {}
    for i, value in ipairs(passed) do
        local wanted = passed.types[i]
        checks[i] = ("type(%s) == '%s'"):format(value, wanted)
        if wanted ~= 'userdata' then numbers[#numbers + 1] = wanted == 'boolean' and value .. ' and 1 or 0' or value end
    end
    local kind = kinds:sub(-1)
    for i = 1, #(fields[kind] or '') do given[i] = ('result(%d)'):format(i - 1) end
    return fill(compiledCode, {
        counted = parts.counted,
        fits = parts.fits,
        checks = list(checks, ' and ', 'true'),
        object = passed.types[1] == 'userdata' and 'a1' or 'nil',
        numbers = numbers[1] and ', ' .. table.concat(numbers, ', ') or '',
        result = resultOf(kind, list(given, ', ', ({ n = 'result(0)', b = 'result(0) ~= 0' })[kind] or '')),
    }), Direct[#numbers]
end

-- `kinds` has a letter for each parameter and one for the result: that of a vector's class, 'n' for a number, 'b' for a
-- boolean, 'o' for the object, or '-'.
local types = { n = 'number', b = 'boolean', o = 'userdata' }
local function codeFor(kinds, code, isDirect)
    local names, fits, passed = {}, {}, { types = {} }
    local function pass(value, type)
        passed[#passed + 1] = value
        passed.types[#passed] = type
    end
    for i = 1, #kinds - 1 do
        local name, kind = 'a' .. i, kinds:sub(i, i)
        local class = fields[kind]
        names[i] = name
        if class then fits[#fits + 1] = 'getmetatable(' .. name .. ') == values.' .. class.name end
        for _, field in ipairs(class or {}) do pass(name .. '.' .. field, 'number') end
        if not class then pass(name, types[kind]) end
    end
    local parts = {
        names = list(names, ', ', code == functionCode and '_' or ''),
        count = #names,
        counted = code == functionCode and "select('#', ...) == " .. #names or 'true',
        fits = list(fits, ' and ', 'true'),
        call = resultOf(kinds:sub(-1), 'native(' .. table.concat(passed, ', ') .. ')'),
    }
    local compiled, direct
    if isDirect then compiled, direct = codeForCompiled(kinds, passed, parts) end
    parts.compiled = compiled or ''
    return { text = fill(code, parts), direct = direct }
end

-- Each gets a function of its own, not a closure of a shared one: to compiled scripts, all it refers to is constant then.
local codes = { [functionCode] = {}, [variableCode] = {} }
return function(native, whole, kinds, direct, set)
    local code = whole and functionCode or variableCode
    local key = direct and kinds .. ' directly' or kinds
    codes[code][key] = codes[code][key] or codeFor(kinds, code, direct)
    code = codes[code][key]
    local front = loadstring(code.text, '=vectors')(false, values, getmetatable, setmetatable, select, type, result,
        direct and ffi.cast(code.direct, direct), ffi.cast(Address, set), native, whole)
    if direct then
        tools.upvaluejoin(front, 1, isCompiling, 1)
        readers[front] = whole and 2 or 1  -- behind what takes its arguments
    end
    return front
end
)lua";

char LetterOf(Bind::Shape shape) { return static_cast<char>('0' + static_cast<int>(shape)); }

char LetterOf(const Bind::ValueType& type) {
    if (Bind::ComesAsNumbers(type))
        return LetterOf(type.Form);
    switch (type.Kind) {
    case Bind::ValueKind::Integer:
    case Bind::ValueKind::Real: return 'n';
    case Bind::ValueKind::Bool: return 'b';
    case Bind::ValueKind::Object:
    case Bind::ValueKind::Record: return 'o';
    default: return '-';
    }
}

std::string KindsOf(const Bind::Form& form) {
    std::string kinds;
    for (int i = 0; i < form.ParameterCount; ++i)
        kinds += LetterOf(*form.Parameters[i]);
    return kinds + (form.Gives ? LetterOf(*form.Gives) : form.Leaves != Bind::Shape::None ? LetterOf(form.Leaves) : '-');
}

bool HasVectors(const std::string& kinds) { return kinds.find_first_of("123456789") != std::string::npos; }

}  // namespace

NativeFunctions::NativeFunctions(lua_State* state, const ScriptCore& core) : m_State(state) {
    if (luaL_loadbuffer(state, Fronts.data(), Fronts.size(), "=functions"))
        throw std::logic_error(lua_tostring(state, -1));
    lua_rawgeti(state, LUA_REGISTRYINDEX, core.Values);
    PushFields();
    lua_pushlightuserdata(state, reinterpret_cast<void*>(CompiledCalls::Result));
    lua_getfield(state, LUA_REGISTRYINDEX, BridgeTools);
    lua_call(state, 4, 1);
    m_InFront = luaL_ref(state, LUA_REGISTRYINDEX);
}

// The names of the numbers in a vector and its like, and of its class, by letter.
void NativeFunctions::PushFields() {
    lua_newtable(m_State);
    for (int number = 1; number < ScriptCore::ShapeCount; ++number) {
        const auto shape = static_cast<Bind::Shape>(number);
        if (!Bind::IsPlain(shape))
            continue;
        lua_newtable(m_State);
        lua_pushstring(m_State, Bind::NameOf(shape));
        lua_setfield(m_State, -2, "name");
        for (int i = 0; i < Bind::CountOf(shape); ++i) {
            lua_pushstring(m_State, Bind::FieldName(shape, i));
            lua_rawseti(m_State, -2, i + 1);
        }
        lua_setfield(m_State, -2, std::string(1, LetterOf(shape)).c_str());
    }
}

void NativeFunctions::PushFunction(FunctionSet& set) {
    const std::string kinds = set.Only ? KindsOf(*set.Only) : "";
    const CompiledCalls::Call direct = CompiledCalls::ToRun(set);
    const bool hasFront = direct || HasVectors(kinds);
    if (hasFront)
        PushNative(Bind::CallDirect, set);
    PushNative(Bind::CallNative, set);
    if (hasFront)
        PutInFront(set, kinds, direct);
}

void NativeFunctions::PushReader(FunctionSet& set, const ScriptMember& variable) {
    set.Variable = &variable;
    if (variable.Field)
        PushAccess(Bind::ReadField, set, std::string(variable.OfObject, 'o') + LetterOf(*variable.Field), CompiledCalls::ToRead(set));
    else
        PushAccess(set, variable.Call);
}

void NativeFunctions::PushWriter(FunctionSet& set, const ScriptMember& variable) {
    set.Variable = &variable;
    if (variable.Set || !variable.Field)
        PushAccess(set, variable.Set);
    else if (variable.ReadOnly || !variable.Field->Assign)
        lua_pushboolean(m_State, false);
    else
        PushAccess(
            Bind::WriteField, set, std::string(variable.OfObject, 'o') + LetterOf(*variable.Field) + '-', CompiledCalls::ToWrite(set));
}

void NativeFunctions::PushAccess(FunctionSet& set, const Bind::Form& form) {
    set.Only = &form;
    if (form)
        PushAccess(Bind::CallDirect, set, KindsOf(form), CompiledCalls::ToRun(set));
    else
        lua_pushboolean(m_State, false);
}

void NativeFunctions::PushAccess(int (*function)(lua_State*), FunctionSet& set, const std::string& kinds, CompiledCalls::Call direct) {
    PushNative(function, set);
    if (direct || HasVectors(kinds)) {
        lua_pushnil(m_State);
        PutInFront(set, kinds, direct);
    }
}

void NativeFunctions::PushNative(int (*function)(lua_State*), FunctionSet& set) {
    lua_pushlightuserdata(m_State, &set);
    lua_pushcclosure(m_State, function, 1);
}

// Of the two functions on top.
void NativeFunctions::PutInFront(FunctionSet& set, const std::string& kinds, CompiledCalls::Call direct) {
    lua_rawgeti(m_State, LUA_REGISTRYINDEX, m_InFront);
    lua_insert(m_State, -3);
    Bind::PushText(m_State, kinds);
    if (direct)
        lua_pushlightuserdata(m_State, reinterpret_cast<void*>(direct));
    else
        lua_pushnil(m_State);
    lua_pushlightuserdata(m_State, &set);
    lua_call(m_State, 5, 1);
}
