/*
 * Gives scripts a few small classes and a set of native functions under the name Take, then runs
 * Lua snippets that call them and compares the text that comes back with the expected one. Many
 * functions in Take just report what they received, so a wrong conversion shows up as wrong text.
 * Those that keep a value put it into the statics of Taker, where a later call, perhaps from
 * another Run of the same test, reads it. The registrations are constants at namespace scope, so
 * they are in place before a fixture starts to use them.
 */
#include "engine/base/Text.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/script/Callback.h"
#include "tests/script/ScriptFixture.h"

#include <memory>
#include <optional>

// How values of each kind are converted between Lua and C++, in both directions.

namespace {

// The values leave a gap and don't start at 0, so a value can't be mistaken for a position in the
// list: Angry is 5, not 1.
enum class Mood { Calm = 1, Angry = 5 };
const Class<Mood> s_Mood("Test.Mood", [](Builder<Mood>& c) {
    c.Value("Calm", Mood::Calm);
    c.Value("Angry", Mood::Angry);
});

// A class whose instances scripts and native code share, and one that is derived from it.
struct Player {
    Player() = default;
    explicit Player(std::string name) : Name(std::move(name)) {}
    // The constructors don't touch s_Living, so it is no count by itself: a test sets it to the
    // number of players that it is about to make and watches it fall. Being virtual, the
    // destructor also makes the class polymorphic, so the real class of a Hero can be told through
    // a Player pointer.
    virtual ~Player() { --s_Living; }
    std::string Name;
    int Level = 1;
    static inline int s_Living = 0;
};
struct Hero : Player {
    using Player::Player;
    int Strength = 7;
};
const Class<Player> s_Player("Test.Player", [](Builder<Player>& c) {
    // Scripts can reach this constructor in two ways, as Test.Player('x') or as
    // Test.Player.New('Max'); the tests use both.
    c.New<std::string>();
    c.Variable("Name", &Player::Name);
    c.Variable("Level", &Player::Level);
});
// Scripts get its table, Test.Hero.Badge, before that of Test.Hero: classes without a base come first.
struct Badge {};
const Class<Badge> s_Badge("Test.Hero.Badge", [](Builder<Badge>& c) { c.New<>(); });
const Class<Hero> s_Hero("Test.Hero", [](Builder<Hero>& c) {
    // Lets a Hero pass where a Player is wanted, as in Player(Test.Hero('Ash')), and makes it
    // inherit what scripts add to Test.Player.
    c.Base<Player>();
    c.New<std::string>();
    c.Variable("Strength", &Hero::Strength);
});

// Keeps values between calls. s_Kept shares ownership of a list with the script, so both sides
// work on one vector; s_Any takes a value of any kind.
struct Taker {
    static std::shared_ptr<std::vector<int>> s_Kept;
    static ScriptValue s_Any;
};
std::shared_ptr<std::vector<int>> Taker::s_Kept;
ScriptValue Taker::s_Any;

// T is the parameter type that the conversion must produce, so each instantiation tests one type,
// and the text shows what C++ received.
template <class T> std::string Show(T value) { return ToText(value); }

const Class<Taker> s_Taker("Take", [](Builder<Taker>& c) {
    c.Function("Int", &Show<std::int32_t>);
    c.Function("UInt", &Show<std::uint32_t>);
    c.Function("Int64", &Show<std::int64_t>);
    c.Function("UInt64", &Show<std::uint64_t>);
    c.Function("Float", &Show<float>);
    c.Function("Double", &Show<double>);
    c.Function("Bool", [](bool value) { return Show(value); });
    // Returns the length because that shows whether a string was cut at a zero byte: 'a\0b' must
    // give 3.
    c.Function("Text", [](const std::string& value) { return value.size(); });
    // Arguments that are left out at the end take their defaults: Standards() joins "a", the size
    // 2 of {5, 6} and 7 to a27, while Standards('b', {1}) gives b17.
    c.Function(
        "Standards",
        [](ScriptValue first, std::vector<int> numbers, ScriptValue last) { return ToText(first) + ToText(numbers.size()) + ToText(last); },
        Defaults("a", std::vector<int>{5, 6}, 7));
    // A string can become a number, as Int('12') shows, but it also fits the bytes of the next
    // overload. Select('12') must pick the bytes although the number is registered first. A node
    // fits neither, which is an error.
    c.Function("Select", [](std::int32_t) { return "number"; });
    c.Function("Select", [](std::vector<std::uint8_t>) { return "bytes"; });
    // The quotes tell an empty string, which gives '', from nil, which arrives as an empty
    // optional and gives "missing".
    c.Function("MaybeText", [](std::optional<std::string> value) { return value ? "'" + *value + "'" : "missing"; });
    c.Function("Mood", &Show<Mood>);
    // A pointer may be null, so nil and a destroyed object both arrive as null and give "none".
    // SureObject takes a reference, which can't be null, so the same two arguments are errors
    // there.
    c.Function("Object", [](SceneObject* value) { return value ? value->Name() : "none"; });
    c.Function("Component", [](Ref<Transform> value) { return value ? value->Name() : "none"; });
    c.Function("SureObject", [](SceneObject& value) { return value.Name(); });
    c.Function("Type", [](const ClassInfo& type) { return type.Name; });
    c.Function("Vector2", &Show<Vector2>);
    c.Function("Vector3", &Show<Vector3>);
    c.Function("Quaternion", &Show<Quaternion>);
    c.Function("Color", &Show<Color>);
    c.Function("Rect", &Show<Rect>);
    c.Function("Ray", &Show<Ray>);
    c.Function("Player", [](const Player& player) { return player.Name; });
    // Elements are converted one by one like a single int: {1, '2', 3.5} gives "1 2 3 ", with a
    // space after the last number too. One element that can't be converted, such as {}, fails the
    // whole call.
    c.Function("Numbers", [](std::vector<int> values) {
        std::string text;
        for (int value : values)
            text += std::to_string(value) + " ";
        return text;
    });
    // Bytes can come from a string as well as from a table, which a list of int doesn't allow.
    // 'a\0b' gives 3:98, the size and the code of the last character, b.
    c.Function("ByteList", [](const std::vector<std::uint8_t>& bytes) {
        return std::to_string(bytes.size()) + ":" + std::to_string(bytes.empty() ? 0 : bytes.back());
    });
    c.Function("Texts", [](const std::vector<std::string>& values) { return values.size(); });
    c.Function("Places", [](const std::vector<Vector3>& values) { return values.empty() ? "" : ToText(values.back()); });
    c.Function("KeepNumbers", [](std::shared_ptr<std::vector<int>> values) { Taker::s_Kept = values; });
    c.Function("KeptCount", [] { return Taker::s_Kept ? Taker::s_Kept->size() : 0; });
    c.Function("KeptNumbers", [] { return Taker::s_Kept; });
    // The -1 tells nil from an empty table, whose length is 0.
    c.Function("Table", [](ScriptTable table) { return table ? table.Length() : -1; });
    c.Function("Function", [](ScriptFunction function) { return function ? function.Call<std::string>(1, "x") : "none"; });
    c.Function("Callback", [](Callback<int(int, const std::string&)> callback) { return callback ? callback(4, "x") : -1; });
    // Ties a script function to an object that it gets as self: with {add = 10}, the call with 4
    // in Callback computes self.add + n and gives 14. The default lets scripts leave the object
    // out.
    c.Function("Adder", &CallbackOf<int(int, const std::string&)>, Defaults(nullptr));
    // The other direction, a C++ function that Lua can call: Native(3)(4, 'x') is 7. Scripts can
    // also hand it back to C++, where Callback passes 4 to Native(100) and gets 104.
    c.Function(
        "Native", [](int add) { return Callback<int(int, const std::string&)>([add](int n, const std::string&) { return n + add; }); });
    c.Function("Keep", [](ScriptValue value) { Taker::s_Any = value; });
    c.Function("Kept", [] { return Taker::s_Any; });
    c.Function("KeptText", [] { return ToText(Taker::s_Any); });
    // The int is required, so Count() is an error. The open arguments keep nils at the end:
    // Count(1, 2, nil, nil) has 3 of them.
    c.Function("Count", [](int, OpenArguments rest) { return rest.size(); });
    // The second result is an out parameter: scripts can pass a value in its place, or leave it out.
    c.Function("Point", [](Vector3 centre, Vector3& point) { return point = centre * 2, true; });
    // A number as the second argument selects this overload, so Point(Vector3.One, 5) gives (5.0,
    // 5.0, 5.0). A nil there stands for the out parameter of the overload above, which doubles the
    // vector to (2.0, 2.0, 2.0).
    c.Function("Point", [](Vector3 centre, float radius, Vector3& point) { return point = centre * radius, false; });
    // Only the kind of value that is passed for the out parameter tells which overload is meant.
    c.Function("Asset", [](std::string name, std::vector<std::uint8_t>& bytes) { return bytes = {1, 2}, name; });
    // ByteList shows that a string would do for bytes as well, but here it must lead to the text
    // overload, and a table to the other one.
    c.Function("Asset", [](std::string name, std::string& text) { return text = "text", name; });
    c.Function("Pair", [] { return std::pair(1, std::string("two")); });
    c.Function("Nobody", []() -> SceneObject* { return nullptr; });
    // A power of two, so a Lua number holds it exactly even though it is above 2^53.
    c.Function("Big", [] { return std::uint64_t(1) << 60; });
    // The length is given because the constructor would otherwise stop at the zero byte and keep
    // just the "a".
    c.Function("Bytes", [] { return std::string("a\0b", 3); });
    // Declares a Player but makes a Hero, so that Take.Hero().Strength can be read only if the
    // script gets the real class of the object.
    c.Function("Hero", []() -> std::shared_ptr<Player> { return std::make_shared<Hero>("Ash"); });
});

}  // namespace

class ScriptValues : public ScriptFixture {
protected:
    ScriptValues() {
        SceneObject* const node = SceneObject::Create("node");
        State->Globals().Set("node", node);
        State->Globals().Set("transform", &node->GetTransform());
        SceneObject* const gone = SceneObject::Create("gone");
        State->Globals().Set("gone", gone);
        // Destroyed after the script has got it, so that `gone` is still a value in Lua while its
        // object no longer exists.
        DestroyNow(gone);
    }
};

TEST_F(ScriptValues, ArgumentsAreConverted) {
    constexpr const char* Error = nullptr;  // any error, whatever its text
    // Fractions are cut towards zero, so -3.9 becomes -3. Int wraps 2^32 - 1 to -1 and UInt wraps
    // -1 to 4294967295, but 2^32 is an error for both, as -2^31 - 1 is for Int. NaN and infinity
    // are errors for Int and valid for Float. Strings with a number pass as numbers, but a number
    // doesn't pass as text, nor 1 as a bool.
    const std::pair<const char*, const char*> cases[] = {
        {"Int(3.9)", "3"},
        {"Int(-3.9)", "-3"},
        {"Int('12')", "12"},
        {"Int('0x10')", "16"},
        {"Int(4294967295)", "-1"},
        {"Int(4294967296)", Error},
        {"Int(-2147483649)", Error},
        {"Int(0/0)", Error},
        {"Int(1/0)", Error},
        {"Int('x')", Error},
        {"Int(nil)", Error},
        {"Int(true)", Error},
        {"Int({})", Error},
        {"UInt(-1)", "4294967295"},
        {"UInt(4294967295)", "4294967295"},
        {"UInt(4294967296)", Error},
        {"Int64(-2^53)", "-9007199254740992"},
        {"Int64(2^65)", Error},
        {"UInt64(2^63)", "9223372036854775808"},
        {"UInt64(-1)", "18446744073709551615"},
        {"Float(0.1)", "0.1"},
        {"Float('1.5')", "1.5"},
        {"Float(0/0)", "NaN"},
        {"Float(1/0)", "Infinity"},
        {"Float({})", Error},
        {"Double(1/3)", "0.333333333333333"},
        {"Bool(true)", "True"},
        {"Bool(1)", Error},
        {"Bool(nil)", Error},
        {"Text('a\\0b')", "3"},
        {"Text(12)", Error},
        {"Text(nil)", Error},
        {"MaybeText(nil)", "missing"},
        {"MaybeText('')", "''"},
        {"MaybeText(1)", Error},
        {"Mood(Test.Mood.Angry)", "Angry"},
        {"Mood(1)", "Calm"},
        {"Mood(Test.Mood.IntToEnum(77))", "77"},
        {"Mood('Calm')", Error},
        {"Object(node)", "node"},
        {"Object(nil)", "none"},
        {"Object(gone)", "none"},
        {"Object(transform)", Error},
        {"Object(5)", Error},
        {"Object(Vector3.Zero)", Error},
        {"Component(transform)", "node"},
        {"Component(nil)", "none"},
        {"SureObject(node)", "node"},
        {"SureObject(nil)", Error},
        {"SureObject(gone)", Error},
        {"Type(Transform)", "Transform"},
        {"Type(typeof(Test.Player))", "Test.Player"},
        {"Type({})", Error},
        {"Type(node)", Error},
        {"Vector2(Vector2(1, 2))", "(1.0, 2.0)"},
        {"Vector3(Vector3(1, 2, 3))", "(1.0, 2.0, 3.0)"},
        {"Vector3(Vector2(1, 2))", Error},
        {"Vector3({x=1, y=2, z=3})", Error},
        {"Vector3(nil)", Error},
        {"Quaternion(Quaternion.Identity)", "(0.0, 0.0, 0.0, 1.0)"},
        {"Color(Color.Red)", "(1.000, 0.000, 0.000, 1.000)"},
        {"Rect(Rect(1, 2, 3, 4))", "(1.0, 2.0, 3.0, 4.0)"},
        {"Ray(Ray(Vector3.Zero, Vector3.Up))", "(0.0, 0.0, 0.0) (0.0, 1.0, 0.0)"},
        {"Player(Test.Player.New('Max'))", "Max"},
        {"Player(Test.Hero('Ash'))", "Ash"},
        {"Player(nil)", Error},
        {"Player(node)", Error},
        {"Numbers({1, '2', 3.5})", "1 2 3 "},
        {"Numbers({})", ""},
        {"Numbers({1, {}})", Error},
        {"Numbers(nil)", Error},
        {"ByteList('a\\0b')", "3:98"},
        {"ByteList({1, 2, 300})", Error},
        {"Numbers('12')", Error},
        {"Int({value = 5})", Error},
        {"Texts({'a', 'b'})", "2"},
        {"Texts({'a', 1})", Error},
        {"Places({Vector3.Zero, Vector3.One})", "(1.0, 1.0, 1.0)"},
        {"Table({1, 2})", "2"},
        {"Table(nil)", "-1"},
        {"Table(1)", Error},
        {"Function(function(a, b) return a .. b end)", "1x"},
        {"Function(nil)", "none"},
        {"Function({})", Error},
        {"Callback(function(n, text) return n * 2 end)", "8"},
        {"Callback(nil)", "-1"},
        {"Callback(Take.Adder(function(self, n) return self.add + n end, {add = 10}))", "14"},
        {"Callback(Take.Native(100))", "104"},
        {"Native(3)(4, 'x')", "7"},
        {"Count(1)", "0"},
        {"Count(1, 2, nil, nil)", "3"},
        {"Count()", Error},
        {"Standards()", "a27"},
        {"Standards('b')", "b27"},
        {"Standards('b', {1})", "b17"},
        {"Select('12')", "bytes"},
        {"Select({1})", "bytes"},
        {"Select(node)", Error},
    };
    for (const auto& [call, expected] : cases) {
        // Run returns the message of a failed script as text, which could be taken for a result,
        // so pcall turns a failure into False. A call that should succeed runs a second time for
        // its value and must give the same result again. An expected "" isn't a null pointer, so
        // it still means success.
        const bool isError = Run(std::string("return pcall(function() return Take.") + call + " end)") == "False";
        if (expected)
            EXPECT_EQ(Run(std::string("return Take.") + call), expected) << call;
        else
            EXPECT_TRUE(isError) << call;
    }
}

TEST_F(ScriptValues, AnyValueComesBackUnchanged) {
    // rawequal ignores metamethods, so a Vector3 or an object must come back as the very same Lua
    // value, not as an equal copy or a second wrapper. Take.KeptNumbers isn't called here: the
    // native function itself is the value.
    for (const char* value : {"1.5", "'text'", "true", "{}", "function() end", "node", "transform", "Test.Player('x')", "Vector3(1, 2, 3)",
                              "coroutine.create(print)", "Take.KeptNumbers", "nil"})
        EXPECT_EQ(Run(std::string("local value = ") + value + " Take.Keep(value) return rawequal(Take.Kept(), value)"), "True") << value;
    EXPECT_EQ(Run("Take.Keep(3) return Take.KeptText()"), "3");
    EXPECT_EQ(Run("Take.Keep(0.25) return Take.KeptText()"), "0.25");
    EXPECT_EQ(Run("Take.Keep(node) return Take.KeptText()"), "node (SceneObject)");
    EXPECT_EQ(Run("Take.Keep(nil) return Take.KeptText()"), "");
    EXPECT_EQ(Run("Take.Keep(Vector3(1, 2, 3)) return Take.KeptText()"), "(1.0, 2.0, 3.0)");
    EXPECT_EQ(Run("Take.Keep({}) return Take.KeptText()"), "table");
}

TEST_F(ScriptValues, ResultsAreConverted) {
    // Out parameters follow the ordinary result, so select(2, ...) skips the bool of Point or the
    // name of Asset. Comparisons give "True" since Run writes the boolean, not Lua's tostring.
    const std::pair<const char*, const char*> cases[] = {
        {"select('#', Take.Point(Vector3.One))", "2"},
        {"tostring(select(2, Take.Point(Vector3.One)))", "(2.0, 2.0, 2.0)"},
        {"tostring(select(2, Take.Point(Vector3.One, nil)))", "(2.0, 2.0, 2.0)"},
        {"tostring(select(2, Take.Point(Vector3.One, 5)))", "(5.0, 5.0, 5.0)"},
        {"tostring(select(2, Take.Point(Vector3.One, 5, nil)))", "(5.0, 5.0, 5.0)"},
        {"select(2, Take.Asset('x', ''))", "text"},
        {"#select(2, Take.Asset('x', {}))", "2"},
        {"select(2, Take.Pair())", "two"},
        {"Take.Nobody() == nil", "True"},
        {"Take.Big() == 2 ^ 60", "True"},
        {"#Take.Bytes()", "3"},
        {"Take.Hero().Strength", "7"},  // has the class of the object, not the one that the function declares
        {"getmetatable(Vector3.One) == Vector3 and Vector3.One == Vector3(1, 1, 1)", "True"},
        {"tostring(transform)", "node (Transform)"},
        {"Test.Mood.Angry", "5"},
        {"Test.Hero.Badge ~= nil and Test.Hero.New ~= nil", "True"},
    };
    for (const auto& [expression, expected] : cases)
        EXPECT_EQ(Run(std::string("return ") + expression), expected) << expression;
}

TEST_F(ScriptValues, EnumerationsCanBeListedButNotChanged) {
    // The values 1 and 5 make 6 in 2 entries. IntToEnum can be called on the same table but must
    // not turn up in the loop, where adding a function to the sum would fail.
    EXPECT_EQ(Run("local sum, count = 0, 0 for name, value in pairs(Test.Mood) do sum, count = sum + value, count + 1 end "
                  "return sum .. ' ' .. count"),
              "6 2");
    // An existing name and a new one are both refused, and the read afterwards shows that Calm is
    // still 1.
    EXPECT_EQ(Run("Test.Mood.Calm = 7"), "Test.Mood doesn't let scripts write 'Calm'");
    EXPECT_EQ(Run("Test.Mood.Merry = 7"), "Test.Mood doesn't let scripts write 'Merry'");
    EXPECT_EQ(Run("return Test.Mood.Calm"), "1");
    // Being able to list enumerations must not cost pairs its usual error for nil.
    EXPECT_EQ(Run("for i in pairs(nil) do end"), "[string \"test\"]:1: bad argument #1 to 'pairs' (table expected, got nil)");
}

TEST_F(ScriptValues, WhatScriptsAddToAClassThoseBelowItHaveToo) {
    // Both objects exist before Greet is added, so the method has to be looked up when it is
    // called. The globals and the changed classes carry over to the next Run calls, so their order
    // matters.
    Run("hero, player = Test.Hero('Ash'), Test.Player('Max') function Test.Player:Greet() return 'Hi ' .. self.Name end");
    EXPECT_EQ(Run("return hero:Greet() .. Test.Hero.Greet(player)"), "Hi AshHi Max");
    // A function that a derived class inherits changes with that of its base class. The derived class may also get its own.
    EXPECT_EQ(Run("function Test.Player:Greet() return 'Ho' end return hero:Greet() .. Test.Hero.Greet(player)"), "HoHo");
    EXPECT_EQ(Run("function Test.Hero:Greet() return 'Ha' end return hero:Greet() .. player:Greet()"), "HaHo");
    // Hero keeps its own Greet when that of Player goes. Reading a member that isn't there raises
    // an error instead of giving nil, so pcall returns false for player.
    EXPECT_EQ(Run("Test.Player.Greet = nil return hero:Greet() .. tostring(pcall(function() return player.Greet end))"), "Hafalse");
    EXPECT_EQ(Run("Test.Hero.Greet = nil return pcall(function() return hero.Greet end)"), "False");
    // Scripts can replace native functions, too, and put them back.
    EXPECT_EQ(Run("local find = node.Transform.Find function Transform:Find(path) return path end "
                  "local own = transform:Find('x') Transform.Find = find return own .. tostring(transform:Find('x'))"),
              "xnil");
}

TEST_F(ScriptValues, AListObjectIsSharedWithNativeCode) {
    // The table becomes a vector that KeptNumbers hands out as a list object. Its indexes start at
    // 0, so the length 2, the first element 5 and the Count 2 add up to 9.
    EXPECT_EQ(Run("Take.KeepNumbers({5, 6}) list = Take.KeptNumbers() return #list + list[0] + list.Count"), "9");
    // KeptCount looks at the vector from C++, so 3 proves that Add changed that vector and not a
    // copy.
    EXPECT_EQ(Run("list:Add(7) list[0] = 1 return Take.KeptCount()"), "3");
    EXPECT_EQ(Run("Take.KeepNumbers(list) return rawequal(Take.KeptNumbers(), list)"), "True");
    // With 3 elements the valid indexes are 0 to 2. A wrong index raises an error here, where a
    // Lua table would give nil.
    EXPECT_EQ(Run("return list[3]"), "a list of 3 has no element 3");
    EXPECT_EQ(Run("return list.Lenght"), "a list has no member 'Lenght'");
    // The refused element must leave the list as it was, which the count of 3 below confirms.
    EXPECT_EQ(Run("list:Add('x')"), "an element of this list must be a whole number in range, not a string");
    EXPECT_EQ(Run("return Take.KeptCount()"), "3");
}

TEST_F(ScriptValues, ScriptsKeepWhatNobodyElseKeeps) {
    // Set by hand because only the destructor changes it, and players of earlier tests may have
    // left another number. One player follows, so 1 means that none was destroyed, not even a
    // temporary copy.
    Player::s_Living = 1;
    // Level gets a value other than its default 1, so reading 4 after the collection proves that
    // the same object survived.
    Run("player = Test.Player('x') player.Level = 4");
    State->CollectGarbage();
    EXPECT_EQ(Run("return player.Level"), "4");
    EXPECT_EQ(Player::s_Living, 1);
    // The global was the last reference, so the next collection must run the destructor exactly
    // once and bring the number to 0.
    Run("player = nil");
    State->CollectGarbage();
    EXPECT_EQ(Player::s_Living, 0);
}
