#include "engine/script/CompiledCalls.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "tests/Fuzz.h"
#include "tests/script/ScriptFixture.h"

#include <bit>

namespace {

enum class Mood : std::int8_t { Calm = -1, Lively = 3 };

// The same class twice: scripts use one so often that it is compiled, and the other only now and then.
template <int Which> class Probe : public Component {
public:
    float Speed = 1.5f;
    double Exact = 0.1;
    int Count = -3;
    std::uint8_t Small = 7;
    std::uint64_t Large = 1ull << 63;
    bool IsOn = true;
    Mood Feels = Mood::Lively;
    Vector2 Flat{1, 2};
    Vector3 Place{1, 2, 3};
    Quaternion Turned;
    Color Tint = Color::White;
    Rect Area{1, 2, 3, 4};
    // As a file may have it: to scripts, these bits would be something else than a number.
    float NoNumber = std::bit_cast<float>(0xffffffffu);
    static inline float Shared = 4;

    float Weight() const noexcept { return Speed * 2; }
    void SetWeight(float weight) noexcept { Speed = weight / 2; }
    bool IsHeavy() const noexcept { return Speed > 1; }
    const Vector3& Position() const noexcept { return Place; }
    void SetPosition(const Vector3& position) noexcept { Place = position; }
    int Add(int a, std::uint8_t b) noexcept { return Count += a + b; }
    Vector3 Mix(const Vector3& a, Quaternion b, float part) const noexcept { return Place + b * a * part; }
    void Switch(bool on, Mood mood) noexcept { IsOn = on, Feels = mood; }
    static Color Fade(Color color, double part) noexcept { return color * static_cast<float>(part); }

private:
    static const Class<Probe> s_Class;
};
template <int Which> const Class<Probe<Which>> Probe<Which>::s_Class(Which ? "Test.Often" : "Test.Seldom", [](Builder<Probe>& c) {
    c.template Base<Component>();
    c.Variable("Speed", &Probe::Speed);
    c.Variable("Exact", &Probe::Exact);
    c.Variable("Count", &Probe::Count);
    c.Variable("Small", &Probe::Small);
    c.Variable("Large", &Probe::Large);
    c.Variable("IsOn", &Probe::IsOn);
    c.Variable("Feels", &Probe::Feels);
    c.Variable("Flat", &Probe::Flat);
    c.Variable("Place", &Probe::Place);
    c.Variable("Turned", &Probe::Turned);
    c.Variable("Tint", &Probe::Tint);
    c.Variable("Area", &Probe::Area);
    c.Variable("NoNumber", &Probe::NoNumber);
    c.Variable("Shared", &Probe::Shared);
    c.Property("Weight", &Probe::Weight, &Probe::SetWeight);
    c.Property("IsHeavy", &Probe::IsHeavy);
    c.Property("Position", &Probe::Position, &Probe::SetPosition);
    c.Function("Add", &Probe::Add);
    c.Function("Mix", &Probe::Mix);
    c.Function("Switch", &Probe::Switch);
    c.Function("Fade", &Probe::Fade);
});
template class Probe<0>;
template class Probe<1>;

class CompiledScripts : public ScriptFixture {};

// Gives what was different. `codes` are compiled with arguments that fit, and then get others.
constexpr const char* Compare = R"lua(
math.randomseed(...)
local codes = {
    'o.Speed = a return o.Speed', 'o.Exact = a return o.Exact', 'o.Count = a return o.Count', 'o.Small = a return o.Small',
    'o.Large = a return o.Large', 'o.IsOn = a return o.IsOn', 'o.Feels = a return o.Feels', 'o.Flat = a return o.Flat',
    'o.Place = a return o.Place.y', 'o.Turned = a return o.Turned', 'o.Tint = a return o.Tint', 'o.Area = a return o.Area.width',
    'return o.NoNumber', 'class.Shared = a return class.Shared', 'o.Weight = a return o.Weight', 'return o.IsHeavy',
    'o.IsHeavy = a', 'o.Position = a return o.Position', 'return o:Add(a, b)', 'return o:Mix(a, b, 0.5)', 'return o:Mix(a, Quaternion.Identity, b)',
    'o:Switch(a, b) return tostring(o.IsOn) .. o.Feels', 'return class.Fade(a, b)', 'return class.Fade(a, b, b)', 'return o:Add(a)',
    'local p = o.Place p.x = p.x + a o.Place = p return o.Place', 'local s = 0 for i = 1, 9 do o.Speed = i s = s + o.Place.x * o.Weight end return s',
}
local gone = SceneObject.New('gone')
local function values(object)
    return {0, 1, -1, 3.75, 200, 2^40, 2^63, -2^63, 1e300, 0/0, 1/0, '5', 'x', true, false, object, SceneObject, print, {}, cjson.null, 1LL,
            Vector2(1, 2), Vector3(4, 5, 6), Quaternion.Euler(0, 90, 0), Color(1, 0.5, 0.25), Rect(1, 2, 3, 4),
            setmetatable({x = 1, y = '7', z = 3}, Vector3), setmetatable({x = 1, z = 3}, Vector3), setmetatable({x = 1, y = {}, z = 3}, Vector3)}
end
local function side(name)
    local object = SceneObject.New(name)
    return {class = Test[name], object = object:AddComponent('Test.' .. name), values = values(object), functions = {}}
end
local seldom, often = side 'Seldom', side 'Often'
local function text(ok, ...)
    local parts = {tostring(ok)}
    for i = 1, select('#', ...) do
        local value = select(i, ...)
        parts[#parts + 1] = type(value) == 'number' and ('%.17g'):format(value) or tostring(select(2, pcall(tostring, value)))
    end
    return (table.concat(parts, ' '):gsub('Seldom', 'Often'):gsub('0x%x+', ''):gsub('%(.-%): ', ''))
end
local function run(side, number, object, a, b)
    local code = side.functions[number]
    if not code then
        code = loadstring('local class, cjson = ... return function(o, a, b) ' .. codes[number] .. ' end', 'code')(side.class, cjson)
        side.functions[number] = code
    end
    return text(pcall(code, object, a, b))
end
local kinds = {[8] = 22, [9] = 23, [10] = 24, [11] = 25, [12] = 26, [18] = 23, [20] = 23, [21] = 23, [23] = 25, [24] = 25}
for number in ipairs(codes) do
    local a, b = often.values[kinds[number] or 2], often.values[number == 20 and 24 or 2]
    if number == 6 or number == 22 then a = true end
    for i = 1, 300 do run(often, number, often.object, a, b) end
end
-- They begin alike.
for _, name in ipairs {'Speed', 'Exact', 'Count', 'Small', 'Large', 'IsOn', 'Feels', 'Flat', 'Place', 'Turned', 'Tint', 'Area'} do
    often.object[name] = seldom.object[name]
end
often.class.Shared = 4
local different = {}
for step = 1, 600 do
    local number, a, b = math.random(#codes), math.random(30), math.random(30)
    if math.random(2) == 1 then a, b = kinds[number] or 2, number == 20 and 24 or 2 end
    local strange = math.random(8) == 1 and math.random(30)
    local function result(side)
        local object = side.object
        if strange and side.values[strange] ~= SceneObject then object = side.values[strange] end  -- both sides would share it
        return run(side, number, object, side.values[a], side.values[b])
    end
    local expected, compiled = result(seldom), result(often)
    if expected ~= compiled then
        different[#different + 1] = ('%s with the values %d and %d: %s, not %s'):format(codes[number], a, b, compiled, expected)
    end
end
return table.concat(different, '\n')
)lua";

}  // namespace

TEST_F(CompiledScripts, GetTheSameAsOthers) {
    State->DoString("cjson = require 'cjson' function Compare(...) " + std::string(Compare) + " end");
    const int seed = FuzzSetting("OMNI_FUZZ_SEED", 1);
    for (int round = 0; round < FuzzSetting("OMNI_FUZZ_ROUNDS", 5); ++round)
        ASSERT_EQ(Run("return Compare(" + std::to_string(seed + round) + ")"), "") << "seed " << seed + round;
}

// A loop whose steps are counted together with those of a function that it calls is compiled late.
TEST_F(CompiledScripts, CallNativeCodeDirectly) {
    const std::pair<const char*, double> cases[] = {
        {"o.Speed = i", 300}, {"sum = sum + o.Weight", 3}, {"o.Position = Vector3(7, i, 0)", 7}, {"sum = sum + o:Mix(Vector3.Right, Quaternion.Identity, 2).x", 3}};
    for (const auto& [code, last] : cases) {
        CompiledCalls::Numbers[0] = 0;
        Run("local o, sum = SceneObject.New('o'):AddComponent('Test.Often'), 0 function Loop() for i = 1, 300 do " + std::string(code) + " end end");
        for (int round = 0; round < 5000 && CompiledCalls::Numbers[0] != last; ++round) ASSERT_EQ(Run("Loop()"), "");
        EXPECT_EQ(CompiledCalls::Numbers[0], last) << code;
    }
}

// The object goes in the middle of a loop that is compiled already.
TEST_F(CompiledScripts, NoticeThatAnObjectIsDestroyed) {
    EXPECT_EQ(Run(R"(
        local object = SceneObject.New('o')
        local o, last = object:AddComponent('Test.Often')
        local ok, problem = pcall(function()
            for i = 1, 500 do
                last = i
                if i == 400 then object:DestroyNow() end
                o.Speed = o.Place.x + i
            end
        end)
        return last .. ' ' .. problem)"),
              "400 attempt to index Place on a nil value");
}
