#include "engine/base/Nearest.h"
#include "engine/base/Text.h"
#include "engine/log/ScriptError.h"
#include "engine/object/Class.h"
#include "engine/script/FunctionSum.h"
#include "engine/script/MissingGlobal.h"
#include "engine/script/NativeFunctions.h"
#include "engine/script/ReadArgument.h"
#include "engine/script/ScriptBox.h"
#include "engine/script/ScriptCalls.h"
#include "engine/script/ScriptCore.h"
#include "engine/script/ScriptLibraries.h"
#include "engine/script/ScriptState.h"

#include <lua.hpp>

#include <algorithm>
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>

// How scripts see the registered classes: a global table for each, and a metatable for its instances.

namespace {

// Members are looked up by Lua code: to call a native function just for that would take longer than all the rest of an access.
constexpr std::string_view DescribeClasses = R"lua(
local unknown, mark, collect, common = ...
local rawget, rawset, setmetatable, pairs, ipairs = rawget, rawset, setmetatable, pairs, ipairs

-- Lets a class's table `own` inherit from the same table of its base. Inherited entries are copied when they are first used. An
-- entry that is false hides the one of the base.
local function below(own, base)
    return setmetatable(own, { __index = base and function(self, key)
        local member = base[key]
        if member ~= nil then rawset(self, key, member) end
        return member
    end })
end

-- The tables of classes and enumerations are empty, except for nested classes, so that assignments to members call __newindex.
-- Scripts see the entries of the tables in `shownBy`.
local shownBy = {}
function _G.pairs(table) return pairs(shownBy[table] or table) end

-- Makes __index and __newindex for the instances of a class.
local accessCode = [[
    local type, functions, get, set, unknown = ...
    return function(self, key)
        local member = functions[key]
        if member then return member end
        local read = get[key]
        if read then return read(self) end
        return unknown(type, self, key, set[key] and 'read')
    end, function(self, key, value)
        local write = set[key]
        if write then return write(self, value) end
        unknown(type, self, key, get[key] and 'write' or 'new')
    end]]

-- What `describe` has made for each class, by the class's ClassInfo.
local parts = {}

-- Sets an entry that a script adds to a class. Derived classes that inherited the old one drop it, and so inherit the new one.
local function put(part, key, old, value)
    rawset(part.functions, key, value)
    rawset(part.shown, key, value)
    for _, derived in ipairs(part.derived) do
        if rawget(derived.functions, key) == old then put(derived, key, old, nil) end
    end
end

local function describe(class, type, baseType, name, ownFunctions, ownGet, ownSet, ownClassGet, ownClassSet)
    local base = parts[baseType] or { functions = common, instances = common, derived = {} }
    local functions, get, set = below(ownFunctions, base.functions), below(ownGet, base.get), below(ownSet, base.set)
    local classGet, classSet = below(ownClassGet, base.classGet), below(ownClassSet, base.classSet)
    local instances, shown = {}, {}
    for key, method in pairs(base.instances) do instances[key] = method end
    for key, method in pairs(functions) do
        if key:sub(1, 2) == '__' then instances[key] = method end
        shown[key] = method or nil
    end
    instances.__gc = collect
    instances.__index, instances.__newindex = loadstring(accessCode, '=members')(type, functions, get, set, unknown)
    local part = {
        functions = functions, get = get, set = set, classGet = classGet, classSet = classSet, instances = instances,
        shown = shown, derived = {},
    }
    parts[type] = part
    base.derived[#base.derived + 1] = part
    shownBy[class] = shown
    setmetatable(shown, { __index = function(self, key)
        local read = classGet[key]
        if read then return read() end
        local member = functions[key]
        if not member then return unknown(type, nil, key, classSet[key] and 'read') end
        rawset(self, key, member)
        return member
    end })
    setmetatable(class, {
        [mark] = type,
        __index = shown,
        __newindex = function(_, key, value)
            local write = classSet[key]
            if write then return write(value) end
            if classGet[key] or get[key] or set[key] then unknown(type, nil, key, 'write') end
            put(part, key, functions[key], value)
        end,
        __call = function(self, ...) return self.New(...) end,
        __tostring = function() return name end,
    })
    return instances
end

local function describeEnumeration(enumeration, type, name, values, toValue)
    local functions = { IntToEnum = toValue }
    shownBy[enumeration] = values
    setmetatable(values, { __index = function(_, key) return functions[key] or unknown(type, nil, key) end })
    setmetatable(enumeration, {
        [mark] = type,
        __index = values,
        __newindex = function(_, key) unknown(type, nil, key, 'write') end,
        __tostring = function() return name end,
    })
end

return describe, describeEnumeration
)lua";

const ClassInfo& TypeAt(lua_State* state, int index) { return *static_cast<const ClassInfo*>(lua_touserdata(state, index)); }

std::vector<std::string_view> MembersOf(const ClassInfo& type) {
    std::vector<std::string_view> names;
    for (const ClassInfo* info = &type; info; info = info->Base)
        for (const ScriptMember& member : info->Members)
            names.push_back(member.Name);
    for (const auto& [name, value] : type.Values)
        names.push_back(name);
    return names;
}

bool HasVariable(const ClassInfo& type, std::string_view name, bool ofObject) {
    const auto isMeant = [=](const ScriptMember& member) {
        return member.Name == name && member.IsVariable && member.OfObject == ofObject;
    };
    return std::ranges::any_of(type.Members, isMeant) || (type.Base && HasVariable(*type.Base, name, ofObject));
}

// Raises the error for a member that a script can't use. Arguments: the ClassInfo; the object, or nil for the class itself;
// the member's name; and "read" or "write", if the error is to say that scripts can't do that with the member.
int RaiseUnknown(lua_State* state) {
    return Bind::Guarded(state, [](lua_State* state) -> int {
        lua_pushvalue(state, 3);
        const char* const text = lua_tostring(state, -1);
        const std::string member = text ? text : lua_typename(state, lua_type(state, 3));
        if (const ScriptBox* box = ScriptBox::At(state, 2); box && box->Id && !box->Target())
            throw ScriptError("attempt to index " + member + " on a nil value");
        const std::string_view problem = lua_isstring(state, 4) ? lua_tostring(state, 4) : "";
        const ClassInfo& type = TypeAt(state, 1);
        if (const bool ofClass = lua_isnil(state, 2); HasVariable(type, member, ofClass) && !HasVariable(type, member, !ofClass)) {
            if (!ofClass)
                throw ScriptError("'" + member + "' belongs to the class, not to an object of it: " + type.Name + "." + member);
            const std::string object = Bind::OnlyObjectOf(type);
            throw ScriptError("'" + member + "' belongs to an object of " + type.Name + ", not to the class" +
                              (object.empty() ? "" : ": " + object + "." + member));
        }
        if (problem == "read" || problem == "write")
            throw ScriptError(Bind::LabelOf(type) + " doesn't let scripts " + std::string(problem) + " '" + member + "'");
        throw ScriptError(Bind::LabelOf(type) + " has no member '" + member + "'" + DidYouMean(member, MembersOf(type)));
    });
}

int IndexNil(lua_State* state) {
    lua_settop(state, 2);
    const char* const member = lua_tostring(state, 2);
    lua_pushfstring(state, "attempt to index %s on a nil value", member ? member : luaL_typename(state, 2));
    MissingGlobal::Explain(state, lua_tostring(state, -1));
    return lua_error(state);
}

// Two destroyed objects are equal. A destroyed object also equals nil, but only in `object:__eq(nil)`: for
// `object == nil`, Lua doesn't call this.
int Equals(lua_State* state) {
    const auto targetAt = [state](int index) -> const void* {
        const ScriptBox* const box = ScriptBox::At(state, index);
        return !box ? nullptr : box->Id ? box->Target() : box->Record;
    };
    const bool comparable =
        (ScriptBox::At(state, 1) || lua_isnoneornil(state, 1)) && (ScriptBox::At(state, 2) || lua_isnoneornil(state, 2));
    lua_pushboolean(state, comparable && targetAt(1) == targetAt(2));
    return 1;
}

int ToString(lua_State* state) {
    return Bind::Guarded(state, [](lua_State* state) -> int {
        const ScriptBox* const box = ScriptBox::At(state, 1);
        if (box && box->Id)
            Bind::PushText(state, ToText(box->Target()));
        else
            Bind::PushText(state, box && box->Type ? box->Type->Name : "list");
        return 1;
    });
}

// A destroyed object has no members any more, except the functions that all instances share, such as __tostring.
int IndexDestroyed(lua_State* state) {
    lua_settop(state, 2);
    lua_pushvalue(state, 2);
    lua_rawget(state, lua_upvalueindex(1));
    return lua_isnil(state, -1) ? IndexNil(state) : 1;
}

// Called when an object is destroyed that scripts have got at some time. If they still hold its userdata, that gets the
// metatable of destroyed objects.
void BecomeDestroyed(int id) {
    ScriptCore* const core = ScriptCore::Active;
    if (!core || !core->Main)
        return;
    lua_State* const state = core->Thread;
    lua_checkstack(state, 4);
    lua_rawgeti(state, LUA_REGISTRYINDEX, core->Objects);
    lua_rawgeti(state, -1, id);
    if (ScriptBox* const box = ScriptBox::At(state, -1)) {
        if (Object* const kept = std::exchange(box->Kept, nullptr))
            core->DroppedObjects.push_back(kept);
        lua_rawgeti(state, LUA_REGISTRYINDEX, core->Destroyed);
        lua_setmetatable(state, -2);
        lua_pushnil(state);
        lua_rawseti(state, -3, id);
    }
    lua_pop(state, 2);
}

// The __gc of all ScriptBoxes. The garbage collector may run in the middle of anything, so what the box held isn't
// freed yet: see ScriptCore::DroppedObjects.
int Collect(lua_State* state) {
    ScriptBox* const box = ScriptBox::At(state, 1);
    if (!box)
        return 0;
    ScriptCore& core = *ScriptCore::Active;
    if (box->Owner)
        core.DroppedRecords.push_back(std::move(box->Owner));
    if (box->Id && ObjectTable::Slots[box->Slot].Id == box->Id)
        --ObjectTable::Slots[box->Slot].Uses;
    if (box->Kept)
        core.DroppedObjects.push_back(box->Kept);
    box->Magic = nullptr;  // a script may still find the finalized value, in a table with weak keys
    return 0;
}

// Converts a number to a value of an enumeration. Any 32-bit integer is allowed, also one without a name there.
int IntToEnum(lua_State* state) {
    return Bind::Guarded(state, [](lua_State* state) -> int {
        Bind::Argument number;
        if (!Bind::Read(state, 1, Bind::Convert<std::int32_t>::Type, number))
            throw ScriptError("the value of an enumeration must be a whole number, not " + Bind::Received(state, 1));
        lua_pushnumber(state, static_cast<std::int32_t>(number.Integer));
        return 1;
    });
}

// --- Lists that came from native code: elements from 0 ---

ScriptBox& ListAt(lua_State* state) {
    ScriptBox* const box = ScriptBox::At(state, 1);
    if (!box || !box->ListType)
        throw ScriptError("expected a list, not " + Bind::Received(state, 1));
    return *box;
}
std::size_t CountOf(const ScriptBox& list) { return list.ListType->List->Count(list.Record); }

std::size_t PositionAt(lua_State* state, int index, std::size_t end) {
    const double position = lua_tonumber(state, index);
    if (!lua_isnumber(state, index) || !(position >= 0) || !(position < static_cast<double>(end)))
        throw ScriptError("a list of " + std::to_string(end) + " has no element " + Bind::Received(state, index));
    return static_cast<std::size_t>(position);
}
void SetElement(lua_State* state, const ScriptBox& list, std::size_t position, int index) {
    const Bind::ValueType& type = *list.ListType->Element;
    Bind::Argument argument;
    if (!Bind::Read(state, index, type, argument))
        throw ScriptError("an element of this list must be " + Bind::Expected(type) + ", not " + Bind::Received(state, index));
    type.Assign(list.ListType->List->At(list.Record, position), argument);
}

int IndexList(lua_State* state) {
    return Bind::Guarded(state, [](lua_State* state) -> int {
        const ScriptBox& list = ListAt(state);
        if (lua_type(state, 2) == LUA_TSTRING) {
            const std::string member = lua_tostring(state, 2);
            lua_rawget(state, lua_upvalueindex(1));
            if (member == "Count" || member == "Length")
                lua_pushnumber(state, static_cast<double>(CountOf(list)));
            else if (lua_isnil(state, -1))
                throw ScriptError("a list has no member '" + member + "'");
            return 1;
        }
        const std::size_t position = PositionAt(state, 2, CountOf(list));
        list.ListType->Element->Push(state, list.ListType->List->At(list.Record, position));
        return 1;
    });
}
int AssignInList(lua_State* state) {
    return Bind::Guarded(state, [](lua_State* state) -> int {
        const ScriptBox& list = ListAt(state);
        SetElement(state, list, PositionAt(state, 2, CountOf(list)), 3);
        return 0;
    });
}
int CountList(lua_State* state) {
    return Bind::Guarded(state, [](lua_State* state) -> int {
        lua_pushnumber(state, static_cast<double>(CountOf(ListAt(state))));
        return 1;
    });
}
int AddToList(lua_State* state) {
    return Bind::Guarded(state, [](lua_State* state) -> int {
        const ScriptBox& list = ListAt(state);
        const std::size_t count = CountOf(list);
        list.ListType->List->Resize(list.Record, count + 1);
        try {
            SetElement(state, list, count, 2);
        } catch (const std::exception&) {
            list.ListType->List->Resize(list.Record, count);
            throw;
        }
        return 0;
    });
}
int ClearList(lua_State* state) {
    return Bind::Guarded(state, [](lua_State* state) -> int {
        const ScriptBox& list = ListAt(state);
        list.ListType->List->Resize(list.Record, 0);
        return 0;
    });
}

// Pushes the table that contains the last part of a name with dots, and returns that part. Makes missing tables on the way.
std::string_view PushHome(lua_State* state, std::string_view name) {
    lua_pushvalue(state, LUA_GLOBALSINDEX);
    for (std::size_t dot; (dot = name.find('.')) != std::string_view::npos; name.remove_prefix(dot + 1)) {
        Bind::PushText(state, name.substr(0, dot));
        lua_pushvalue(state, -1);
        lua_rawget(state, -3);
        if (!lua_istable(state, -1)) {
            lua_pop(state, 1);
            lua_newtable(state);
            lua_pushvalue(state, -2);
            lua_pushvalue(state, -2);
            lua_rawset(state, -5);
        }
        lua_replace(state, -3);
        lua_pop(state, 1);
    }
    return name;
}

class ClassMaker {
public:
    ClassMaker(lua_State* state, ScriptCore& core) : m_State(state), m_Core(core), m_Functions(state, core) {}

    void MakeAll() {
        // Stops the garbage collector meanwhile, as nearly everything that is made here stays. After the restart, it
        // first runs when scripts use twice as much memory.
        lua_gc(m_State, LUA_GCSTOP, 0);
        SetPlainValues();
        MakeCommon();
        LoadDescriptions();
        MakeLists();
        for (const ClassInfo* type : ClassInfo::All())
            Make(*type);
        lua_gc(m_State, LUA_GCRESTART, -1);
    }

private:
    // Adds functions to the table on top of the stack.
    void SetFunctions(std::initializer_list<std::pair<const char*, lua_CFunction>> functions) {
        for (const auto& [name, function] : functions) {
            lua_pushcfunction(m_State, function);
            lua_setfield(m_State, -2, name);
        }
    }

    // Sets the metatables of nil and of functions: reading a member of nil is an error that names the member, and
    // functions can be added and subtracted (FunctionSum).
    void SetPlainValues() {
        lua_pushnil(m_State);
        lua_newtable(m_State);
        SetFunctions({{"__index", IndexNil}, {"__newindex", IndexNil}});
        LockMetatable(m_State);
        lua_setmetatable(m_State, -2);
        lua_pushcfunction(m_State, IndexNil);
        lua_newtable(m_State);
        SetFunctions({{"__add", FunctionSum::Add}, {"__sub", FunctionSum::Subtract}});
        LockMetatable(m_State);
        lua_setmetatable(m_State, -2);
        lua_pop(m_State, 2);
    }

    void LoadDescriptions() {
        if (luaL_loadbuffer(m_State, DescribeClasses.data(), DescribeClasses.size(), "=classes"))
            throw std::logic_error(lua_tostring(m_State, -1));
        lua_pushcfunction(m_State, RaiseUnknown);
        lua_pushlightuserdata(m_State, const_cast<const void**>(&ScriptBox::Mark));
        lua_pushcfunction(m_State, Collect);
        lua_rawgeti(m_State, LUA_REGISTRYINDEX, m_Core.Common);
        lua_call(m_State, 4, 2);
        m_Core.DescribeEnumeration = luaL_ref(m_State, LUA_REGISTRYINDEX);
        m_Core.DescribeClass = luaL_ref(m_State, LUA_REGISTRYINDEX);
    }

    // Makes the metatable of ScriptBoxes without a class: those of lists and of native callbacks.
    void MakeLists() {
        lua_newtable(m_State);
        lua_newtable(m_State);
        SetFunctions({{"Add", AddToList}, {"Clear", ClearList}});
        lua_pushcclosure(m_State, IndexList, 1);
        lua_setfield(m_State, -2, "__index");
        SetFunctions({{"__newindex", AssignInList}, {"__len", CountList}, {"__gc", Collect}, {"__eq", Equals}, {"__tostring", ToString}});
        LockMetatable(m_State);
        m_Core.Classes[nullptr].Metatable = luaL_ref(m_State, LUA_REGISTRYINDEX);
    }

    void Make(const ClassInfo& type) {
        const int bottom = lua_gettop(m_State);
        luaL_checkstack(m_State, 20, "class");
        ScriptCore::ClassPart part;
        if (!type.Values.empty())
            MakeEnumeration(type);
        else
            MakeClass(type, part);
        // The class table stands on top.
        lua_getmetatable(m_State, -1);
        LockMetatable(m_State);
        lua_pop(m_State, 1);
        lua_pushvalue(m_State, -1);
        part.ClassTable = luaL_ref(m_State, LUA_REGISTRYINDEX);
        m_Core.Classes[&type] = part;
        const int table = lua_gettop(m_State);
        const std::string_view name = PushHome(m_State, type.Name);
        // A class with a longer name, "A.B" for this "A", may have come before and made a plain table of this name. Its
        // entries are kept.
        Bind::PushText(m_State, name);
        lua_rawget(m_State, -2);
        if (lua_istable(m_State, -1))
            CopyEntries(table);
        lua_pop(m_State, 1);
        Bind::PushText(m_State, name);
        lua_pushvalue(m_State, table);
        lua_rawset(m_State, -3);
        lua_settop(m_State, bottom);
    }

    void MakeEnumeration(const ClassInfo& type) {
        lua_newtable(m_State);
        lua_rawgeti(m_State, LUA_REGISTRYINDEX, m_Core.DescribeEnumeration);
        lua_pushvalue(m_State, -2);
        lua_pushlightuserdata(m_State, const_cast<ClassInfo*>(&type));
        Bind::PushText(m_State, type.Name);
        lua_createtable(m_State, 0, static_cast<int>(type.Values.size()));
        for (const auto& [name, value] : type.Values) {
            lua_pushnumber(m_State, static_cast<double>(value));
            lua_setfield(m_State, -2, name.c_str());
        }
        lua_pushcfunction(m_State, IntToEnum);
        lua_call(m_State, 5, 0);
    }

    // Pushes the class's table, and sets the part's Metatable.
    void MakeClass(const ClassInfo& type, ScriptCore::ClassPart& part) {
        lua_newtable(m_State);
        const int classTable = lua_gettop(m_State);
        lua_rawgeti(m_State, LUA_REGISTRYINDEX, m_Core.DescribeClass);
        lua_pushvalue(m_State, classTable);
        lua_pushlightuserdata(m_State, const_cast<ClassInfo*>(&type));
        lua_pushlightuserdata(m_State, const_cast<ClassInfo*>(type.Base));
        Bind::PushText(m_State, type.Name);
        const int tables = lua_gettop(m_State) + 1;
        for (int i = 0; i < 5; ++i)
            lua_newtable(m_State);
        // Constructors aren't inherited: `false` hides the one of the base class.
        lua_pushboolean(m_State, false);
        lua_setfield(m_State, tables, "New");
        FillMembers(type, tables);
        lua_call(m_State, 9, 1);
        LockMetatable(m_State);
        part.Metatable = luaL_ref(m_State, LUA_REGISTRYINDEX);
    }

    // Copies the entries of the table on top of the stack.
    void CopyEntries(int to) {
        for (lua_pushnil(m_State); lua_next(m_State, -2);) {
            lua_pushvalue(m_State, -2);
            lua_insert(m_State, -2);
            lua_rawset(m_State, to);
        }
    }

    // Fills five successive tables on the stack: functions, getters and setters of member variables, getters and
    // setters of static ones.
    void FillMembers(const ClassInfo& type, int tables) {
        std::map<std::string_view, FunctionSet*> functions;
        for (const ScriptMember& member : type.Members) {
            if (member.IsVariable) {
                const int reading = tables + (member.OfObject ? 1 : 3);
                m_Functions.PushReader(NewSet(type, member), member);
                Put(reading, member.Name);
                m_Functions.PushWriter(NewSet(type, member), member);
                Put(reading + 1, member.Name);
                lua_pushboolean(m_State, false);
                Put(tables, member.Name);
                continue;
            }
            FunctionSet*& set = functions[member.Name];
            if (!set) {
                set = &NewSet(type, member);
            } else {
                set->OneErrorText |= member.OneErrorText;
                set->OfObject &= member.OfObject;
            }
            set->Forms.push_back(&member.Call);
        }
        for (const auto& [name, set] : functions) {
            if (set->Forms.size() == 1 && set->Forms.front()->Defaults.empty())
                set->Only = set->Forms.front();
            m_Functions.PushFunction(*set);
            Put(tables, set->Name);
        }
    }

    FunctionSet& NewSet(const ClassInfo& type, const ScriptMember& member) {
        auto set = std::make_unique<FunctionSet>();
        set->Class = &type;
        set->Name = member.Name;
        set->OneErrorText = member.OneErrorText;
        set->IsConstructor = member.Name == "New" && !member.OfObject;
        set->OfObject = member.OfObject;
        m_Core.Functions.push_back(std::move(set));
        return *m_Core.Functions.back();
    }

    // Moves the value on top of the stack into the table.
    void Put(int table, const std::string& name) {
        Bind::PushText(m_State, name);
        lua_insert(m_State, -2);
        lua_rawset(m_State, table);
    }

    // Makes the functions that all classes share. Lua only calls __eq when both values have the same one.
    void MakeCommon() {
        lua_newtable(m_State);
        // Adding and subtracting works for events only; for all other instances, it is an error.
        SetFunctions({{"__eq", Equals}, {"__tostring", ToString}, {"__add", FunctionSum::Add}, {"__sub", FunctionSum::Subtract}});
        const int common = lua_gettop(m_State);
        lua_newtable(m_State);
        for (const char* name : {"__eq", "__tostring"}) {
            lua_getfield(m_State, common, name);
            lua_setfield(m_State, -2, name);
        }
        SetFunctions({{"__gc", Collect}, {"__newindex", IndexNil}});
        lua_pushvalue(m_State, common);
        lua_pushcclosure(m_State, IndexDestroyed, 1);
        lua_setfield(m_State, -2, "__index");
        LockMetatable(m_State);
        m_Core.Destroyed = luaL_ref(m_State, LUA_REGISTRYINDEX);
        m_Core.Common = luaL_ref(m_State, LUA_REGISTRYINDEX);
        ObjectTable::DestroyedInScripts = BecomeDestroyed;
    }

    lua_State* m_State;
    ScriptCore& m_Core;
    NativeFunctions m_Functions;
};

}  // namespace

void ScriptState::RegisterClasses() {
    Protected([this](lua_State* state) { ClassMaker(state, *m_Core).MakeAll(); });
}
