/*
 * Builds the Lua closures behind native functions and variables, so that vectors cross between Lua
 * and native code as plain numbers. The constructor runs the Lua code once and keeps the maker
 * function it returns in the registry. After that, the public functions describe a signature as a
 * string of kinds; if it has a digit, PutInFront passes it to the maker together with the native
 * closures, and otherwise the native closure stands alone. Native closures hold only the address
 * of their FunctionSet, which has to stay valid for as long as scripts can call them.
 */
#include "engine/script/NativeFunctions.h"

#include "engine/script/ScriptCalls.h"
#include "engine/script/ScriptCore.h"
#include "engine/script/ShapeFields.h"

#include <lua.hpp>

#include <stdexcept>
#include <string_view>

namespace {

// For the kinds '-1-', with a class C of fields x and y under '1', codeFor tests `getmetatable(a2)
// == values.C` and calls `native(a1, a2.x, a2.y)`. Compiled code is cached by its kinds; running
// it again gives each native function its own closure. The library functions come in as arguments,
// so a wrapper doesn't depend on what the globals hold later.
constexpr std::string_view Fronts = R"lua(
local values, fields = ...

-- The code of the Lua function that scripts call in place of a native one that takes or returns vectors. It passes the fields of
-- vectors as numbers, and makes a vector of the numbers that come back. If the number of arguments or one of the vectors doesn't
-- fit, it passes all arguments unchanged to `whole`, which allows for missing ones and raises errors. Variables have no `whole`:
-- `native` raises the error.
local references = 'local values, getmetatable, setmetatable, select, native, whole = ...\n'
local functionCode, variableCode = references .. [[
    return function(...)
        local $names = ...
        if select('#', ...) == $count and $fits then $call end
        return whole(...)
    end]], references .. [[
    return function($names)
        if $fits then $call end
        return native($names)
    end]]

local function fill(code, parts) return (code:gsub('$(%a+)', parts)) end
local function list(parts, separator, none) return parts[1] and table.concat(parts, separator) or none end

-- Returns the code that calls a native function and returns its result. For a vector, the native function returns the fields, and
-- the code makes the vector of them.
local function resultOf(kind, call)
    local class, made = fields[kind], {}
    if not class then return 'return ' .. call end
    for i, field in ipairs(class) do made[i] = field .. ' = ' .. field end
    return ('local %s = %s return setmetatable({ %s }, values.%s)'):format(
        table.concat(class, ', '), call, table.concat(made, ', '), class.name)
end

-- `kinds` has a character for each parameter and one for the result: each class of vectors has its own digit, anything else is '-'.
local function codeFor(kinds, code)
    local names, fits, passed = {}, {}, {}
    for i = 1, #kinds - 1 do
        local name, class = 'a' .. i, fields[kinds:sub(i, i)]
        names[i] = name
        if class then fits[#fits + 1] = 'getmetatable(' .. name .. ') == values.' .. class.name end
        for _, field in ipairs(class or {}) do passed[#passed + 1] = name .. '.' .. field end
        if not class then passed[#passed + 1] = name end
    end
    return fill(code, {
        names = list(names, ', ', code == functionCode and '_' or ''),
        count = #names,
        fits = list(fits, ' and ', 'true'),
        call = resultOf(kinds:sub(-1), 'native(' .. table.concat(passed, ', ') .. ')'),
    })
end

local makers = { [functionCode] = {}, [variableCode] = {} }
return function(native, whole, kinds)
    local code = whole and functionCode or variableCode
    local make = makers[code][kinds] or loadstring(codeFor(kinds, code), '=vectors')
    makers[code][kinds] = make
    return make(values, getmetatable, setmetatable, select, native, whole)
end
)lua";

// Shape 3 gives '3'. Shape numbers must stay below 10: '0' + 10 is ':', which HasVectors doesn't
// look for.
char LetterOf(Bind::Shape shape) { return static_cast<char>('0' + static_cast<int>(shape)); }

char LetterOf(const Bind::ValueType& type) { return Bind::ComesAsNumbers(type) ? LetterOf(type.Form) : '-'; }

std::string KindsOf(const Bind::Form& form) {
    std::string kinds;
    for (int i = 0; i < form.ParameterCount; ++i)
        kinds += LetterOf(*form.Parameters[i]);
    // The result comes last, where the Lua code expects it, so two parameters give three
    // characters.
    return kinds + (form.Leaves == Bind::Shape::None ? '-' : LetterOf(form.Leaves));
}

bool HasVectors(const std::string& kinds) { return kinds.find_first_of("123456789") != std::string::npos; }

}  // namespace

NativeFunctions::NativeFunctions(lua_State* state, const ScriptCore& core) : m_State(state) {
    if (luaL_loadbuffer(state, Fronts.data(), Fronts.size(), "=functions"))
        throw std::logic_error(lua_tostring(state, -1));
    // The arguments must be in the order of `local values, fields = ...`. The reference
    // core.Values has to exist by now.
    lua_rawgeti(state, LUA_REGISTRYINDEX, core.Values);
    PushFields();
    lua_call(state, 2, 1);
    m_InFront = luaL_ref(state, LUA_REGISTRYINDEX);
}

// Pushes the table `fields` of the Lua code above. For each class that is passed as numbers, such as Vector3 and Color,
// it has the names of the class and of its fields. The keys are the digits of LetterOf.
void NativeFunctions::PushFields() {
    lua_newtable(m_State);
    for (int number = 1; number < ScriptCore::ShapeCount; ++number) {
        const auto shape = static_cast<Bind::Shape>(number);
        // Without an entry in `fields`, the Lua code passes a value on as it is.
        if (!Bind::IsPlain(shape))
            continue;
        lua_newtable(m_State);
        lua_pushstring(m_State, Bind::NameOf(shape));
        lua_setfield(m_State, -2, "name");
        for (int i = 0; i < Bind::CountOf(shape); ++i) {
            lua_pushstring(m_State, Bind::FieldName(shape, i));
            // Lua's ipairs starts at 1, so field 0 goes to place 1, beside the key "name".
            lua_rawseti(m_State, -2, i + 1);
        }
        // The key is a string, not a number, since the Lua code looks it up with a character cut
        // out of `kinds`.
        lua_setfield(m_State, -2, std::string(1, LetterOf(shape)).c_str());
    }
}

void NativeFunctions::PushFunction(FunctionSet& set) {
    const std::string kinds = set.Only ? KindsOf(*set.Only) : "";
    const bool hasFront = HasVectors(kinds);
    // CallDirect has to be pushed first: PutInFront takes the lower function as `native` and the
    // upper one as `whole`.
    if (hasFront)
        PushNative(Bind::CallDirect, set);
    PushNative(Bind::CallNative, set);
    if (hasFront)
        PutInFront(kinds);
}

void NativeFunctions::PushReader(FunctionSet& set, const ScriptMember& variable) {
    set.Variable = &variable;
    // A field needs no Form, so its kinds are put together here: '-' for the object, if there is
    // one, then the field as the result. A vector field with the digit 1 gives "-1".
    if (variable.Field)
        PushAccess(Bind::ReadField, set, std::string(variable.OfObject, '-') + LetterOf(*variable.Field));
    else
        PushAccess(set, variable.Call);
}

void NativeFunctions::PushWriter(FunctionSet& set, const ScriptMember& variable) {
    set.Variable = &variable;
    // Set takes precedence over writing the field directly. With neither Set nor Field, the empty
    // Set makes PushAccess push `false`.
    if (variable.Set || !variable.Field)
        PushAccess(set, variable.Set);
    else if (variable.ReadOnly || !variable.Field->Assign)
        lua_pushboolean(m_State, false);
    else
        PushAccess(Bind::WriteField, set, std::string(variable.OfObject, '-') + LetterOf(*variable.Field) + '-');
}

// The set keeps the address of the form, which must therefore outlive it. A reader and a writer
// that both come through here need separate sets, or the later one overwrites Only.
void NativeFunctions::PushAccess(FunctionSet& set, const Bind::Form& form) {
    set.Only = &form;
    if (form)
        PushAccess(Bind::CallDirect, set, KindsOf(form));
    else
        lua_pushboolean(m_State, false);
}

void NativeFunctions::PushAccess(int (*function)(lua_State*), FunctionSet& set, const std::string& kinds) {
    PushNative(function, set);
    if (HasVectors(kinds)) {
        // The nil takes the place of `whole`, which makes the Lua code choose the variant for
        // variables.
        lua_pushnil(m_State);
        PutInFront(kinds);
    }
}

void NativeFunctions::PushNative(int (*function)(lua_State*), FunctionSet& set) {
    lua_pushlightuserdata(m_State, &set);
    lua_pushcclosure(m_State, function, 1);
}

// Replaces the two functions on top of the stack by a Lua function that takes vectors apart and calls the lower one.
// If the number of arguments or one of the vectors doesn't fit, all arguments go unchanged to the upper one or, if that is
// nil, to the lower one.
void NativeFunctions::PutInFront(const std::string& kinds) {
    // The maker goes below the two functions, and the kinds on top, which gives the call its
    // order: native, whole, kinds.
    lua_rawgeti(m_State, LUA_REGISTRYINDEX, m_InFront);
    lua_insert(m_State, -3);
    Bind::PushText(m_State, kinds);
    lua_call(m_State, 3, 1);
}
