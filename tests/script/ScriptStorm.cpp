/*
 * Makes random calls from Lua into the engine's classes, also while other calls are still under
 * way. The constructor turns the ClassInfo data into nested script tables, compiles the Lua text
 * as a function and calls it once with these tables; the function that this returns goes to
 * m_Calls and makes the actual rounds of calls. Meddler leads the other way: its hooks call back
 * into the script through a static function. The order matters: the tables must be complete before
 * the script gets them, and the global `Meddle` can be looked up only after the script has set it.
 */
#include "tests/script/ScriptStorm.h"

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/object/Behaviour.h"
#include "engine/object/Class.h"
#include "engine/script/ScriptState.h"
#include "tests/Folders.h"
#include "tests/Fuzz.h"

#include <algorithm>
#include <functional>
#include <string_view>

namespace {

// Lua code that returns a function, which makes a given number of random calls. The global variable `last` names what it tries.
constexpr const char* Storm = R"lua(
local seed, tried, known, most, content = ...
math.randomseed(seed)
local random = math.random
local function any(list) return list[random(#list)] end

local gone, goneBehaviour = SceneObject.New('gone'), SceneObject.New('gone'):AddComponent('Test.Worker')
gone:DestroyNow()
goneBehaviour.SceneObject:DestroyNow()

-- One of six objects; a destroyed one is made anew. Half of them have a component whose hooks call `meddle`.
local nodes = {}
local function living()
    local place = random(6)
    if not nodes[place] or nodes[place]:__eq(nil) then
        nodes[place] = SceneObject.New('node' .. place)
        if random(2) == 1 then pcall(nodes[place].AddComponent, nodes[place], 'Test.Meddler') end
    end
    return nodes[place]
end

-- A random component of this class from all scenes. The scenes are searched once for each ScriptStorm::Call, so the component may be
-- destroyed already.
local present = {}
local function found(class)
    present[class] = present[class] or SceneObject.FindComponents(class, true)
    return present[class][random(#present[class]) - 1]
end
local function thing() return found(Transform).SceneObject end

-- A test may add names here, as keys: those of the objects that it needs, and of their ancestors. The interferences below don't destroy
-- or deactivate objects with these names, or give them another parent. Random calls still may.
Spared = {}
local function loose(object)
    assert(not Spared[object.Name])
    return object
end

local kept, lists = {}, {}
local function keep(value)
    if value == nil then return end
    kept[#kept < 200 and #kept + 1 or random(200)] = value
    local text = select(2, pcall(tostring, value))
    if text == 'list' then lists[#lists < 20 and #lists + 1 or random(20)] = value end
    local class = type(value) == 'userdata' and known[text:match '%(([%w_.]+)%)$' or text]
    if class then class.made[#class.made < 10 and #class.made + 1 or random(10)] = value end
end

local depth, calls, try, fitting = 0, {}

-- Calls a function; now and then also where the scripts' stack is nearly full.
local function callSomehow(call, ...)
    if random(400) == 1 then
        local arguments, deepest = { ... }, 0
        local function dive(level)
            deepest = level
            pcall(dive, level + 1)
            if deepest - level < 20 then pcall(call, unpack(arguments, 1, 8)) end
        end
        dive(1)
    end
    return call(...)
end

local function attempt(call, ...)
    calls[#calls + 1] = { call, ... }
    local results = { pcall(callSomehow, call, ...) }
    calls[#calls] = nil
    for i = 2, #results do keep(results[i]) end
    return unpack(results, 1, 2)
end

-- What a script may do while native code is in the middle of calling it.
local interferences = {
    function() try() end,
    function() try() end,
    function() try() end,
    function() pcall(unpack(any(calls))) end,  -- a call that is under way, once more
    function(given) loose(given):DestroyNow() end,
    function() loose(any(calls)[2]):DestroyNow() end,
    function() loose(any(calls)[2].SceneObject):DestroyNow() end,
    function() loose(any(known.Object.made)):DestroyNow() end,
    function() loose(found(Component)):DestroyNow() end,
    function() loose(thing()):Destroy() end,
    function() loose(thing()):SetActive(random(2) == 1) end,
    function() loose(thing()):SetActive(random(2) == 1) end,
    function() found(Behaviour).Enabled = random(2) == 1 end,
    function() loose(thing()).Transform:SetParent(thing().Transform) end,
    function() thing().Transform.SiblingIndex = random(0, 3) end,
    function() if #present[Transform] < 500 then SceneObject.Copy(thing()) end end,
    function() coroutine.yield() end,
    function()  -- empties a table that is an argument of a call under way
        local given = any(any(calls))
        if type(given) == 'table' and not getmetatable(given) then for key in pairs(given) do given[key] = nil end end
    end,
    function() any(lists):Clear() end,
    function() if random(20) == 1 then collectgarbage() end end,
}
local function meddle(...)
    if depth < 3 and random(2) == 1 then
        depth = depth + 1
        pcall(any(interferences), ...)
        depth = depth - 1
    end
    if random(20) == 1 then error('refused') end
    return ...
end
Meddle = meddle

-- A metatable whose metamethods call `meddle`.
local watchful = {}
for _, event in ipairs { 'index', 'newindex', 'call', 'tostring', 'len', 'eq', 'lt', 'le', 'concat', 'add', 'mul', 'unm' } do
    watchful['__' .. event] = function(...) return (select(random(3), meddle(...))) end
end

-- Components call these functions of the global table that is named like their object: UI_Loading_Update calls Update and Close,
-- LuaBehaviour the others. So each name from the content gets such a table.
local hooks = { Awake = meddle, Start = meddle, OnDestroy = meddle, OnClick = meddle, Update = meddle, Close = meddle }
local texts = { '', 'x', '12', '0x1F', 'a\0b', '\255\254', ('long'):rep(300), '%s%n', '../../x', 'node1', '\240\159\146\150' }
for i = 1, #content do
    _G[content[i]], _G[content[i] .. '(Clone)'] = hooks, hooks
    texts[#texts + 1] = content[i]
end

local numbers = { 0, 1, 2, 3, 5, 10, math.min(100, most), -1, -2, 0.5, -0.0, 1e-30, most }
local extremes = { 0/0, 1/0, -1/0, 2^31, 2^31 - 1, -2^31, 2^32, 2^53, 2^63, 2^64, 1e300, -1e38 }
local function number() return any(random(8) == 1 and extremes or numbers) end
local function instance(name)
    local class = known[name]
    if not class or random(15) == 1 then return any { gone, goneBehaviour } end
    if random(3) == 1 then
        local there, one = pcall(name == 'SceneObject' and thing or found, class.class)
        if there and one then return one end
    end
    if #class.made > 0 and random(3) > 1 then return any(class.made) end
    local maker = #class.makers > 0 and known[any(class.makers)]
    if not maker then return kept[random(math.max(1, #kept))] or gone end  -- perhaps a call has returned an instance
    local made, new
    if maker.isComponent then
        made, new = pcall(function() return living():AddComponent(maker.class) end)
    elseif depth < 3 then
        depth = depth + 1
        made, new = pcall(function()
            local arguments = {}
            for i, type in ipairs(any(maker.constructors)) do arguments[i] = fitting(type) end
            return maker.class.New(unpack(arguments))
        end)
        depth = depth - 1
    end
    if not made or new == nil then return living() end
    class.made[#class.made < 10 and #class.made + 1 or random(10)] = new
    return new
end
local function vector() return Vector3.New(number(), number(), number()) end
local shapes = {
    Ray = function() return Ray.New(vector(), vector()) end,
    Bounds = function() return Bounds.New(vector(), vector()) end,
    Plane = function() return Plane.New(vector(), number()) end,
}
local kinds = {
    Bool = function() return random() < 0.5 end,
    Integer = function() return math.floor(number()) end,
    Real = number,
    Text = function() return any(texts) end,
    Floats = function(type)
        return shapes[type.shape] and shapes[type.shape]() or _G[type.shape].New(number(), number(), number(), number())
    end,
    Object = function(type) return instance(type.class) end,
    Record = function(type) return instance(type.class) end,
    Type = function() return any(tried).class end,
    Table = function() return { number(), any(texts), key = any(texts), [2.5] = {} } end,
    Function = function() return meddle end,
    List = function(type)
        local list = {}
        for i = 1, random(0, 4) do list[i] = fitting(type.element) end
        return random(4) == 1 and setmetatable(list, watchful) or list
    end,
}
local others = {
    function() return nil end,
    function() return setmetatable({}, { __index = function() error('no') end }) end,
    function() return setmetatable({}, watchful) end,
    function() return setmetatable({ x = 'x' }, Vector3) end,
    function() return setmetatable({}, Ray) end,
    function() return Quaternion.New(0, 0, 0, 0) end,
    function() return function() error({}) end end,
    function() return coroutine.create(meddle) end,
    function() return WrapLuaCoroutine(function() while true do coroutine.yield(meddle(living())) end end) end,
    function() return living():GetComponents(Transform) end,
    function() return kept[random(math.max(1, #kept))] end,
}
local names = {}
for name in pairs(kinds) do names[#names + 1] = name end
table.sort(names)
function fitting(type)
    if random(12) > 1 and kinds[type.kind] then return kinds[type.kind](type) end
    if random(2) == 1 then return any(others)() end
    return kinds[any(names)] { shape = 'Vector3', class = any(tried).name, element = { kind = 'Integer' } }
end

-- Functions of Lua's libraries and modules. Leaves out `rep` and `insert`, which may take very long or very much memory with random
-- arguments, `yield`, which suspends the caller, and `randomseed`, since this code uses `random` itself.
local functions, left = {}, { rep = true, insert = true, yield = true, randomseed = true }
for _, library in ipairs {
    string, table, math, bit, coroutine, os, debug, require 'cjson', require 'pb', require 'lpeg', getmetatable(require 'lpeg'.P(1)),
    { tostring = tostring, tonumber = tonumber, next = next, select = select, unpack = unpack, pcall = pcall, loadstring = loadstring },
} do
    local found = {}
    for name, value in pairs(library) do
        if type(value) == 'function' and not left[name] then found[#found + 1] = name end
    end
    table.sort(found)
    for _, name in ipairs(found) do functions[#functions + 1] = { name = name, call = library[name] } end
end
local function callLibrary()
    local chosen, arguments, count = any(functions), {}, random(0, 4)
    last = chosen.name
    for i = 1, count do
        arguments[i] = random(2) == 1 and any(texts) or
            fitting { kind = any(names), shape = 'Vector3', class = any(tried).name, element = { kind = 'Text' } }
    end
    attempt(chosen.call, unpack(arguments, 1, count))
end

local function useList()
    local list = any(lists)
    last = 'list'
    pcall(function() keep(list[random(0, #list)]) end)
    pcall(function() list[random(0, #list)] = random(2) == 1 and any(others)() or any(kept) end)
    pcall(function() list:Add(random(2) == 1 and any(others)() or list[0]) end)
end

-- A test may add functions that do what random calls hardly ever hit upon.
Deeds = {}

function try()
    if #Deeds > 0 and random(5) > 1 then
        local deed = random(#Deeds)
        last = 'deed ' .. deed
        return attempt(Deeds[deed])
    end
    if random(30) == 1 then return callLibrary() end
    if #lists > 0 and random(30) == 1 then return useList() end
    local class = any(tried)
    local member = any(class.members)
    last = class.name .. '.' .. member.name
    local arguments, count = {}, #member
    -- Making one argument may destroy what another one needs.
    if not pcall(function() for i = 1, count do arguments[i] = fitting(member[i]) end end) then return end
    if random(20) == 1 then count = random(0, 6) end
    local done, result
    if member.isVariable then
        done, result = attempt(function(owner, value)
            if random(2) == 1 then owner[member.name] = value end
            return owner[member.name]
        end, member.ofObject and arguments[1] or class.class, arguments[count])
    else
        done, result = attempt(class.class[member.name], unpack(arguments, 1, count))
    end
    if not done and depth == 0 then assert(type(result) == 'string', last) end
    local target = kept[random(math.max(1, #kept))]
    pcall(function() target[any(others)()] = any(others)() end)
    pcall(function() return tostring(target) .. #target end)
    -- For scripts, native callbacks are functions: calls one. Adding nil to an event gives one function for all of its listeners, which
    -- may outlive the event.
    if type(target) == 'function' then pcall(target, any(others)(), any(others)()) end
    if type(target) == 'userdata' then pcall(function() keep(target + nil) end) end
    pcall(function() target:Raise(any(others)()) end)
end

local sleepers = {}
return function(rounds)
    depth, calls, present = 0, {}, {}
    for _ = 1, rounds do
        if random(10) > 1 then
            try()
        else
            local place = random(5)
            if not sleepers[place] or not coroutine.resume(sleepers[place]) then
                sleepers[place] = coroutine.create(function() while true do try() coroutine.yield() end end)
            end
        end
    end
    if random(4) == 1 then
        pcall(function() living():DestroyNow() end)  -- else, the six objects would get more and more components
        collectgarbage()
    end
end
)lua";

// A component whose hooks call a script.
class Meddler : public Behaviour {
public:
    // One function for all instances, set by the constructor of ScriptStorm and cleared by its
    // destructor. So only one storm can be in use at a time: a second would redirect the hooks,
    // and the end of either would silence them.
    static inline std::function<void()> Meddle;

    // Each hook does the same, so that the script can destroy, copy or deactivate objects while
    // the engine is still in the middle of creating, enabling, updating or destroying one.
    void OnCreated() override { Call(); }
    void OnEnabled() override { Call(); }
    void OnStarted() override { Call(); }
    void OnFrame() override { Call(); }
    void OnDisabled() override { Call(); }
    void OnDestroyed() override { Call(); }

private:
    static const Class<Meddler> s_Class;

    static void Call() {
        // Hooks may also run when there is no storm, for example if an object outlives it. Calling
        // an empty std::function would throw std::bad_function_call.
        if (Meddle)
            Meddle();
    }
};
// This name is repeated in the Lua function `living`, which adds the component by it, and in
// IsKnown. Keep the three equal: `living` makes the call within a pcall, so a wrong name there
// would raise no error and merely leave the objects without a Meddler.
const Class<Meddler> Meddler::s_Class("Test.Meddler", [](Builder<Meddler>& c) { c.Base<Behaviour>(); });

// Whether the storm uses a class: those of the program and two test components, but no enumerations, and no classes of other tests.
bool IsKnown(const ClassInfo& type) {
    // Filled at the first call and kept, since Describe asks for every class once more for each
    // class that it describes.
    static const std::set<std::string_view> names = [] {
        // The set holds views and not copies of the names, so the parsed list has to live as long
        // as the set. Being static, and complete before the set is, it is also destroyed after it.
        static const Json list = Json::Parse(Files::ReadText(BuildFolder + "/classes"));
        std::set<std::string_view> names = {"Test.Worker", "Test.Meddler"};
        // The file must have an array `classes` whose elements each have a `name`, as both results
        // of Find are dereferenced at once.
        for (const Json& type : list.Find("classes")->Elements())
            names.insert(type.Find("name")->Text());
        return names;
    }();
    return type.Values.empty() && names.contains(type.Name);
}

const char* NameOf(Bind::ValueKind kind) {
    // The position of a name is the number of its ValueKind, so a new kind needs its name at the
    // same place here. The names are also the keys of the table `kinds` in the script. `Any`,
    // `Rest` and `Output` have no entry there; for them, `fitting` takes one of its odd values or
    // a value of a random kind.
    constexpr const char* Names[] = {
        "Bool", "Integer", "Real", "Text", "Floats", "Object", "Record", "Type", "Table", "Function", "List", "Any", "Rest", "Output"};
    return Names[static_cast<int>(kind)];
}

// Tells `fitting` in the script what value to make. Lists nest: a list of integers becomes { kind
// = 'List', element = { kind = 'Integer' } }, and the script calls `fitting` again with the inner
// table for each element.
ScriptTable Describe(const Bind::ValueType& type) {
    const ScriptTable description = ScriptTable::Create();
    description.Set("kind", NameOf(type.Kind));
    // The script looks for this name in its table `shapes` first, and otherwise takes the global
    // of this name and calls its `New` with four numbers. So the name must be the one that scripts
    // use.
    if (type.Kind == Bind::ValueKind::Floats)
        description.Set("shape", Bind::NameOf(type.Form));
    // `instance` looks this name up in `known`. For a class that is not there, it returns an
    // object or component that is already destroyed.
    if (type.GetClass)
        description.Set("class", type.GetClass().Name);
    if (type.Element)
        description.Set("element", Describe(*type.Element));
    return description;
}

// Gives a Lua list, so the parameter at index 0 gets the key 1. The keys must have no gaps,
// because the script takes the number of arguments from the list's length.
ScriptTable Describe(const Bind::Form& form) {
    const ScriptTable parameters = ScriptTable::Create();
    for (int i = 0; i < form.ParameterCount; ++i)
        parameters.Set(i + 1, Describe(*form.Parameters[i]));
    return parameters;
}

// The result is a list of parameters and a record at once: parameters have the keys 1, 2 and so
// on, while `name`, `isVariable` and `ofObject` stand beside them and don't count for `#member`.
ScriptTable Describe(const ScriptMember& member, const ClassInfo& type) {
    // If there is a setter, its parameters are used, since they include the value to assign.
    ScriptTable parameters = Describe(member.Set ? member.Set : member.Call);
    // A field's parameters are put together here. Starting from an empty list, a field of an
    // object gets the object as 1 and the value as 2, while a static field gets only the value, as
    // 1. The script relies on this order: it uses the first argument as the owner, if the member
    // belongs to an object, and the last one as the value to assign.
    if (member.Field) {
        if (member.OfObject)
            parameters.Set(1, Describe({.Kind = Bind::ValueKind::Object}));
        parameters.Set(parameters.Length() + 1, Describe(*member.Field));
    }
    // The object should be of the class under test, whatever class the binding names. For fields
    // this is also the only place that sets a class; without it, `instance` would find nothing in
    // `known` and offer only destroyed objects.
    if (member.OfObject)
        parameters.Get<ScriptTable>(1).Set("class", type.Name);
    parameters.Set("name", member.Name);
    // Decides how the script uses the member: variables are read and sometimes written by name on
    // their owner, all others are called with the list of arguments.
    parameters.Set("isVariable", member.IsVariable);
    parameters.Set("ofObject", member.OfObject);
    return parameters;
}

// Collects what the script needs both to try the members of a class and to get instances of it for
// the parameters of other calls.
ScriptTable Describe(const ClassInfo& type) {
    const ScriptTable description = ScriptTable::Create(), members = ScriptTable::Create(), constructors = ScriptTable::Create(),
                      makers = ScriptTable::Create();
    for (const ScriptMember& member : type.Members) {
        members.Set(members.Length() + 1, Describe(member, type));
        // Such a member is in both lists: among `members` it is tried like any other, among
        // `constructors` it serves to make arguments. Making those may take further constructors,
        // so the script stops at a depth of three, with a counter that it shares with `meddle`.
        if (member.Name == "New")
            constructors.Set(constructors.Length() + 1, Describe(member.Call));
    }
    // This class and those derived from it, if scripts can construct them.
    for (const ClassInfo* below : ClassInfo::All()) {
        // Scripts get components by adding them to an object rather than by `New`, so here it
        // counts whether the engine can construct the class.
        const bool isComponent = below->IsA(Class<Component>::Info()) && below->ConstructObject;
        // Only known classes qualify, because the script looks each maker up in `known`. For
        // Behaviour, the list includes Test.Meddler, so a parameter of type Behaviour may receive
        // a Meddler. A maker that is no component has a `New`, hence its list of constructors is
        // not empty when the script picks from it.
        if (IsKnown(*below) && below->IsA(type) &&
            (isComponent || std::ranges::find(below->Members, "New", &ScriptMember::Name) != below->Members.end()))
            makers.Set(makers.Length() + 1, below->Name);
    }
    description.Set("name", type.Name);
    // The class itself, as scripts see it. The script finds functions and static variables in it
    // by the member's name, and passes it to AddComponent and to the search for components.
    description.Set("class", &type);
    // Tells `instance` how to make one: a component is added to one of the six objects of the
    // script, anything else comes from a constructor with random arguments.
    description.Set("isComponent", type.IsA(Class<Component>::Info()));
    description.Set("members", members);
    description.Set("constructors", constructors);
    description.Set("makers", makers);
    // Filled by the script with up to ten instances, to be used again as arguments. With three in
    // it, the next gets the key 4; with ten, it replaces a random one. Some may be destroyed by
    // the time they are used, which is intended.
    description.Set("made", ScriptTable::Create());
    return description;
}

}  // namespace

// An empty `wanted` means all classes. `most` joins the usual numbers but is no upper limit: with
// 20, the list has 20 twice, once from math.min(100, most), and still 10; one number in eight
// comes from the extremes, such as 2^64 or NaN.
ScriptStorm::ScriptStorm(ScriptState& state, std::set<std::string> wanted, int most, const std::vector<std::string>& content) {
    // The variable replaces the classes that the test asked for. Its names are separated by
    // spaces: `SceneObject Transform` tries the members of just these two.
    if (const char* const list = std::getenv("OMNI_FUZZ_CLASSES")) {
        const std::vector<std::string> names = Split(list, ' ');
        wanted = {names.begin(), names.end()};
    }
    // `tried` is a list to draw from, `known` is keyed by name. Both refer to the same
    // descriptions, so instances collected through one are found through the other.
    const ScriptTable tried = ScriptTable::Create(), known = ScriptTable::Create();
    for (const ClassInfo* type : ClassInfo::All()) {
        if (!IsKnown(*type))
            continue;
        const ScriptTable description = Describe(*type);
        // Comes before the checks below, so that classes whose members are not tried can still
        // serve as arguments. The script also finds the class of a returned value by this key: a
        // text that ends in `(Test.Worker)` leads to the entry `Test.Worker`, and a text without
        // such an ending is looked up as a whole.
        known.Set(type->Name, description);
        // A Spawner may copy its own object, and so may each copy, until no memory is left.
        if (type->Name == "Spawner")
            continue;
        // The script draws a class and then one of its members, so a class without members must
        // stay out. For the same reason, at least one of the wanted names has to pass.
        if (!type->Members.empty() && (wanted.empty() || wanted.contains(type->Name)))
            tried.Set(tried.Length() + 1, description);
    }
    // For each name, the script sets two globals to its table of hooks, the name itself and the
    // name with `(Clone)` after it, and adds the name to its random texts. So a name must not
    // equal a global that the script needs, such as `Transform`.
    const ScriptTable names = ScriptTable::Create();
    for (const std::string& name : content)
        names.Set(names.Length() + 1, name);
    // Wrapped in a function with `...`, as the text takes its arguments from there in its first
    // statement.
    state.DoString("function Storm(...) " + std::string(Storm) + " end");
    // The arguments must keep the order of that statement. The seed goes to math.randomseed; the
    // script also sorts the names that it gathers with `pairs`, whose order may vary and would
    // change what a seed picks. In the function returned, nine rounds in ten try something
    // directly, the others within one of five coroutines.
    m_Calls = state.Find("Storm").As<ScriptFunction>().Call<ScriptFunction>(FuzzSetting("OMNI_FUZZ_SEED", 1), tried, known, most, names);
    // Hooks pass no arguments, so the interference that destroys the object it is given fails
    // within its pcall and has no effect here. About one call in twenty raises an error on
    // purpose, to make hooks fail too.
    Meddler::Meddle = [meddle = state.Find("Meddle").As<ScriptFunction>()] { meddle(); };
}

// Releases the captured script function and turns the hooks of remaining Meddlers into no-ops.
// Otherwise they would call into a script state that may be gone.
ScriptStorm::~ScriptStorm() { Meddler::Meddle = nullptr; }
