/*
 * Checks that scripts get the same results from native objects once their code is compiled as they
 * did before. Two classes with the same members are registered; one is used so often that its code
 * is compiled, the other rarely, and short snippets have to give the same on both. A second Lua
 * program writes random programs and compares later runs of each with its first. Both take a seed
 * and return an empty text, or else what was different. The remaining tests check that compiled
 * loops reach native code directly and that they notice a destroyed object.
 */
#include "engine/script/CompiledCalls.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "tests/Fuzz.h"
#include "tests/script/ScriptFixture.h"

#include <bit>

namespace {

// A signed byte with a negative value: it has to be widened with its sign, or -1 would be read as
// 255.
enum class Mood : std::int8_t { Calm = -1, Lively = 3 };

// The same class twice: scripts use one so often that it is compiled, and the other only now and then.
template <int Which> class Probe : public Component {
public:
    // The fields range from single bytes to 64 bits and from one number to structs of four floats,
    // because compiled code has to load and store these in different ways.
    float Speed = 1.5f;
    double Exact = 0.1;
    int Count = -3;
    std::uint8_t Small = 7;
    // Only the top bit is set. Taken for a signed number, it would be -2^63 instead of 2^63, which
    // a double holds exactly.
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
    // Each instance of a template has its own static members, so Often and Seldom don't share this
    // value.
    static inline float Shared = 4;

    // Computed from Speed, so a write to one must show in the other: after SetWeight(4), Speed is
    // 2. Compiled code that went on using an older Speed would be found out here.
    float Weight() const noexcept { return Speed * 2; }
    void SetWeight(float weight) noexcept { Speed = weight / 2; }
    bool IsHeavy() const noexcept { return Speed > 1; }
    const Vector3& Position() const noexcept { return Place; }
    void SetPosition(const Vector3& position) noexcept { Place = position; }
    // Changes Count as well as returning it, so a call that is left out or made twice shows in
    // later results: from -3, Add(2, 3) gives 2, and the same call again gives 7.
    int Add(int a, std::uint8_t b) noexcept { return Count += a + b; }
    // Takes a reference, a struct by value and a number, and reads the object too. b turns a
    // first, then part scales it, then Place is added.
    Vector3 Mix(const Vector3& a, Quaternion b, float part) const noexcept { return Place + b * a * part; }
    // Has the most arguments of the methods here, three of them references.
    Vector3 Between(const Vector3& a, const Vector3& b, const Vector3& c, float part) const noexcept { return a + (b - c) * part; }
    void Switch(bool on, Mood mood) noexcept { IsOn = on, Feels = mood; }
    // Static, so scripts call it on the class, with a dot. part arrives as a double and is
    // narrowed here.
    static Color Fade(Color color, double part) noexcept { return color * static_cast<float>(part); }

private:
    static const Class<Probe> s_Class;
};
// Which is 1 for Test.Often and 0 for Test.Seldom. The member names are the same in both, so that
// one snippet fits either class.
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
    // Has no setter, so the snippet 'o.IsHeavy = a' covers a write that has to be refused in the
    // same way by both classes.
    c.Property("IsHeavy", &Probe::IsHeavy);
    c.Property("Position", &Probe::Position, &Probe::SetPosition);
    c.Function("Add", &Probe::Add);
    c.Function("Mix", &Probe::Mix);
    c.Function("Between", &Probe::Between);
    c.Function("Switch", &Probe::Switch);
    c.Function("Fade", &Probe::Fade);
});
// A static member of a template is instantiated only where it is used, and nothing uses s_Class by
// name. These two lines force it into being, and with it the registration; without them, scripts
// would find neither class.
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

// Gives a program whose first run and a later one end differently. It reads, writes and calls native things in any order, as
// the rules of a game do.
constexpr const char* Repeat = R"lua(
math.randomseed(...)
local random = math.random
local o, p = SceneObject.New('o'):AddComponent('Test.Often'), SceneObject.New('p'):AddComponent('Test.Seldom')
-- A capital stands for anything of its kind: something read, a number, a vector, a truth, a turn, an object, steps.
local kinds = {
    R = {'O.Speed', 'O.Count', 'O.Weight', 'O.Exact', 'O.Small', 'O.Feels', 'O.Flat.y', 'O.Place.z', 'O.Tint.a', 'O.Area.width', 'O.NoNumber',
         'O:Add(2, 3)', 'class.Shared', 'Clock.Time', 'Clock.DeltaTime'},
    N = {'a', 'b', 'c', 'R', 'R', 'R', 'from(R, R)', 'from(N, N)', '(N + N)', '(N - N)', '(N * N)', '(T and N or N)', 'V.x', 'V.Length',
         'Vector3.Dot(V, V)', 'math.floor(N)', 'Math.Clamp(N, N, N)', 'keep(N)', 'list[3]', '2.5'},
    V = {'v', 'w', 'O.Place', 'O.Position', 'Vector3(N, N, N)', '(V + V)', '(V * N)', '(Q * V)', 'O:Mix(V, Q, N)', 'O:Between(V, V, V, N)'},
    T = {'t', 'isPast(R, R)', '(N < N)', '(N == N)', '(V == V)', '(T and T)', 'not T', 'O.IsOn', 'O.IsHeavy'},
    Q = {'O.Turned', 'Quaternion.Euler(0, N, 0)', 'Quaternion.Slerp(Q, Q, N)', '(Q * Q)'},
    O = {'o', 'o', 'p'},
    S = {'a = N', 'b = N', 'c = N', 'a = a + from(R, R)', 'if isPast(R, R) then b = b + 1 end', 'a, b = R, R', 'v = V', 'w = V', 't = T',
         'O.Speed = N', 'O.Exact = N', 'O.Weight = N', 'O.Place = V', 'O.Position = V', 'O.Turned = Q', 'O.IsOn = T', 'class.Shared = N', 'list[3] = N',
         'v.y = N', 'O:Switch(T, 3)', 'pcall(write, O, N)', 'S S', 'S S S', 'if T then S else S end', 'for i = 1, 3 do S a = a + i end',
         'do local a, v = N, V S b = a + v.x end'},
}
local function code(kind, depth)
    local forms = kinds[kind]
    local form = forms[random(depth > 0 and #forms or 3)]
    return (form:gsub('%u%f[%A]', function(inner) return kinds[inner] and code(inner, depth - 1) end))
end
local function text(...)
    local parts = {...}
    for i, value in ipairs(parts) do
        parts[i] = value ~= value and 'no number' or type(value) == 'number' and ('%.17g'):format(value) or tostring(value)
    end
    return table.concat(parts, ' ')
end
for _ = 1, 20 do
    local steps = {}
    for i = 1, 6 do steps[i] = code('S', 4) end
    local program = table.concat(steps, '\n')
    local run = assert(loadstring([[
        local o, p, class = ...
        local list, kept = {1, 2, 3}, 0
        local function keep(number) kept = kept + 1 return number end
        local function from(a, b) return b - a end
        local function isPast(a, b) return b > a end
        local function write(object, number) object.Count = number end
        return function()
            for i = 1, 2 do
                local object = i == 1 and o or p
                object.Speed, object.Exact, object.Count, object.IsOn, object.Place = i, i / 10, -i, true, Vector3(i, 2, 3)
                object.Turned = Quaternion.Identity
            end
            class.Shared, list[3], kept = 4, 5, 0
            local a, b, c, v, w, t = 1, 2, 3, Vector3(1, 2, 3), Vector3(4, 5, 6), false
            ]] .. program .. [[

            return a, b, c, v.x, v.y, v.z, w.x, w.y, w.z, t, list[3], kept, class.Shared, o.Speed, o.Exact, o.Count, o.Place.x, o.IsOn,
                p.Speed, p.Exact, p.Count, p.Place.y, p.IsOn
        end]], 'program'))(o, p, Test.Often)
    local first = text(run())
    for i = 2, 300 do
        local now = text(run())
        if now ~= first then return ('%s\ngave %s\nand in run %d %s'):format(program, first, i, now) end
    end
end
return ''
)lua";

}  // namespace

// Compare runs each snippet 300 times on Often with fitting arguments, makes the fields of both
// objects alike, and then takes 600 random steps on both. With 27 snippets, Seldom runs each about
// 22 times. In half of the steps on average, the arguments are drawn from a list of odd values;
// index 30 is past its 29 entries and gives nil. About one step in eight draws something else in
// place of the object.
TEST_F(CompiledScripts, GetTheSameAsOthers) {
    // cjson has to be a global, as the list of values contains cjson.null. The text is wrapped in
    // a function so that its ... is the seed.
    State->DoString("cjson = require 'cjson' function Compare(...) " + std::string(Compare) + " end");
    const int seed = FuzzSetting("OMNI_FUZZ_SEED", 1);
    // Errors are compared like results, as text, after class names, addresses and code positions
    // have been evened out. All random choices of a round follow from seed + round, so the number
    // in the message is the seed to begin with when a failure has to be repeated.
    for (int round = 0; round < FuzzSetting("OMNI_FUZZ_ROUNDS", 5); ++round)
        ASSERT_EQ(Run("return Compare(" + std::to_string(seed + round) + ")"), "") << "seed " << seed + round;
}

// Repeat builds 20 programs of six steps and runs each 300 times. Capital letters are replaced by
// random forms of their kind: 'a = N' may become 'a = (N + N)' and then 'a = (b + 2.5)'. Once the
// depth is used up, only the first three forms of a kind are chosen, so those have to be ones that
// come to an end, and longer ones belong behind them.
TEST_F(CompiledScripts, EndLikeTheirFirstRun) {
    // A program first sets back what its steps can change, or its second run would differ even
    // without compiling. Feels isn't set back, which works because Switch is given 3, the value
    // Feels has from the start. A new kind of step that writes another field needs that field in
    // the reset as well.
    State->DoString("function Repeat(...) " + std::string(Repeat) + " end");
    const int seed = FuzzSetting("OMNI_FUZZ_SEED", 1);
    // No frame runs during Repeat, so programs may read Clock.Time and still have to end alike.
    // NaN is written in words, which keeps its printed sign out of the comparison.
    for (int round = 0; round < FuzzSetting("OMNI_FUZZ_ROUNDS", 10); ++round)
        ASSERT_EQ(Run("return Repeat(" + std::to_string(seed + round) + ")"), "") << "seed " << seed + round;
}

// A loop whose steps are counted together with those of a function that it calls is compiled late.
TEST_F(CompiledScripts, CallNativeCodeDirectly) {
    // The number is what the last native access gives at i = 300. Weight is 1.5 * 2 = 3, and the x
    // of Mix is 1 + 1 * 2 = 3. Neighbouring cases have different numbers, so that a result left by
    // one can't pass for that of the next; keep it so when adding cases.
    const std::pair<const char*, double> cases[] = {
        {"o.Speed = i sum = sum + o.Speed", 300},
        {"sum = sum + o.Weight", 3},
        {"o.Position = Vector3(i, 0, 0) sum = sum + o.Position.x", 300},
        {"sum = sum + o:Mix(Vector3.Right, Quaternion.Identity, 2).x", 3}};
    for (const auto& [code, last] : cases) {
        // A new object for each case, so Weight starts from a Speed of 1.5 although the case
        // before has written 300. Loop is global because it is called again and again from other
        // chunks.
        Run("local o, sum = SceneObject.New('o'):AddComponent('Test.Often'), 0 function Loop() for i = 1, 300 do " + std::string(code) +
            " end end");
        // Stops as soon as the value is where compiled calls leave their results. If it never gets
        // there, the loop ends after 5000 rounds and the check below fails.
        for (int round = 0; round < 5000 && CompiledCalls::Result(0) != last; ++round)
            ASSERT_EQ(Run("Loop()"), "");
        EXPECT_EQ(CompiledCalls::Result(0), last) << code;
    }
}

// The object goes in the middle of a loop that is compiled already.
TEST_F(CompiledScripts, NoticeThatAnObjectIsDestroyed) {
    // last is set before the object goes, so 400 shows that the very same step noticed it; 401
    // would mean that one step had still used the destroyed object. The message names Place
    // because it is read before Speed is written.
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
