#include "engine/app/MainLoop.h"
#include "engine/base/Text.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "tests/Fuzz.h"
#include "tests/script/ScriptFixture.h"

#include <cstdlib>
#include <set>

// Whatever scripts hand over, the answer is a result or an error.

namespace {

// Makes the function that tries so many random values for random functions and variables of the classes given. `last` names
// what is being tried.
constexpr const char* Storm = R"lua(
local seed, classes = ...
math.randomseed(seed)
local random = math.random

local gone, goneBehaviour = SceneObject.New('gone'), SceneObject.New('gone'):AddComponent('Test.Worker')
gone:DestroyNow()
goneBehaviour.sceneObject:DestroyNow()
local node
local function living()
    if not node or node:__eq(nil) then node = SceneObject.New('node') end
    return node
end
local values = {
    function() return nil end,
    function() return random(-5, 5) end,
    function() return ({0/0, 1/0, -1/0, 2^31, 2^32, -2^31 - 1, 2^53, 2^63, 2^64, 1e300, 0.5, -0.0})[random(12)] end,
    function() return random() < 0.5 end,
    function() return ({'', 'x', '12', '0x1F', 'a\0b', '\255\254', ('long'):rep(300), '%s%n', '../../x'})[random(9)] end,
    function() return {} end,
    function() return {1, 'x', Vector3.one, nil, {}} end,
    function() return setmetatable({}, {__index = function() error('no') end}) end,
    function() return Vector3.New(random(), 0/0, 1/0) end,
    function() return setmetatable({x = 'x'}, Vector3) end,
    function() return Quaternion.New(0, 0, 0, 0) end,
    function() return Ray.New() end,
    function() return setmetatable({}, Ray) end,
    function() return Color.red end,
    function() return function(...) return ... end end,
    function() return function() error({}) end end,
    function() return print end,
    function() return coroutine.create(print) end,
    function() return newproxy() end,
    function() return gone end,
    function() return goneBehaviour end,
    living,
    function() return living().transform end,
    function() return SceneObject end,
    function() return Test.Hero('hero') end,
    function() return Take.KeptNumbers() end,
    function() return living():GetComponents(Transform) end,
    function() return living():AddComponent('Test.Worker') end,
    function() return living():AddComponent('Test.Worker'):Work() end,
}
local kept = {}
local function value()
    if random(4) == 1 and #kept > 0 then return kept[random(#kept)] end
    return values[random(#values)]()
end

local function instanceOf(class)
    local made, instance = pcall(function() return living():AddComponent(class) end)
    if not made then made, instance = pcall(function() return class.New(value(), value()) end) end
    return made and instance or value()
end

local function try()
    local entry = classes[random(#classes)]
    local class, member = entry.class, entry.members[random(#entry.members)]
    last = entry.name .. '.' .. member
    local arguments, count = {}, random(0, 6)
    for i = 1, count do arguments[i] = value() end
    if random(3) > 1 then arguments[1] = instanceOf(class) end
    local results = {pcall(function()
        local what = class[member]
        return what(unpack(arguments, 1, count))
    end)}
    if not results[1] then assert(type(results[2]) == 'string', last) end
    for i = 2, #results do
        if #kept < 200 then kept[#kept + 1] = results[i] else kept[random(200)] = results[i] end
    end
    -- The same name as a variable, and members of whatever came out of it.
    if type(arguments[1]) == 'userdata' then
        pcall(function() arguments[1][member] = value() end)
        pcall(function() kept[#kept + 1] = arguments[1][member] end)
    end
    local target = kept[random(math.max(1, #kept))]
    pcall(function() target[value()] = value() end)
    pcall(function() return tostring(target) .. #target end)
end

return function(rounds)
    for _ = 1, rounds do try() end
    if random(4) == 1 then
        living():DestroyNow()  -- it has collected a lot of components
        collectgarbage()
    end
end
)lua";

}  // namespace

class ScriptFuzz : public ScriptFixture {
protected:
    // Those of these names, or all.
    static ScriptTable ClassesWithMembers(const std::set<std::string>& names) {
        const ScriptTable classes = ScriptTable::Create();
        int count = 0;
        for (const ClassInfo* type : ClassInfo::All()) {
            if (type->Members.empty() || (!names.empty() && !names.contains(type->Name)))
                continue;
            const ScriptTable entry = ScriptTable::Create(), members = ScriptTable::Create();
            for (const ScriptMember& member : type->Members)
                members.Set(members.Length() + 1, member.Name);
            entry.Set("name", type->Name);
            entry.Set("class", type);
            entry.Set("members", members);
            classes.Set(++count, entry);
        }
        return classes;
    }
};

// OMNI_FUZZ_ROUNDS, OMNI_FUZZ_SEED and OMNI_FUZZ_CLASSES ("Text Image") make it another run.
TEST_F(ScriptFuzz, RandomValuesGiveResultsOrErrors) {
    Clock::SetFixedFrameTime(1.0 / 60);
    MainLoop::Start();
    std::set<std::string> names = {"Take",        "Test.Slider", "Test.Hero",   "Test.Plain",
                                   "Test.Worker", "VectorMath",  "SceneObject", "Transform",
                                   "EventList",   "Curve",       "Routine",     "RoutineBridge"};
    if (const char* const list = std::getenv("OMNI_FUZZ_CLASSES")) {
        const std::vector<std::string> own = Split(list, ' ');
        names = {own.begin(), own.end()};
    }
    State->DoString("function Storm(...) " + std::string(Storm) + " end");
    const auto storm = State->Find("Storm").As<ScriptFunction>().Call<ScriptFunction>(FuzzSetting("OMNI_FUZZ_SEED", 1),
                                                                                       ClassesWithMembers(names));
    for (int rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 20000); rounds > 0; rounds -= 100) {
        ASSERT_NO_THROW(storm(100)) << Run("return last");
        MainLoop::RunFrame();
        Logged.clear();
    }
    EXPECT_EQ(Run("return 1 + 1"), "2");
}
