/*
 * Compares the errors that scripts get from bound classes word for word. A table row gives a
 * label, members and a Shape; a template makes one class of each row, Describe binds its members
 * as the Shape asks, and the first test walks the same table to work out the expected texts. The
 * row number links these: Lua knows the class as "Quoted" and the number, while errors show the
 * label. The other tests use the class Plain and classes of the engine. Run returns a chunk's
 * result or its error as text.
 */
#include "engine/log/ScriptError.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "tests/script/ScriptFixture.h"

#include <stdexcept>

// The texts of errors about wrong arguments and missing objects mustn't change, as the game's scripts may compare them. The classes below
// are labelled like classes of the game, and their members have the Shape on which the text depends.

namespace {

// The Shape decides how exact an error can be. With two overloads, none can be blamed, so the text
// is general. With one, the error would name the count or the argument, unless OneErrorText asks
// for the general text.
enum class Shape {
    Forms,      // a function with two overloads: for 1 and for 3 arguments, the object included
    OneText,    // a function with one overload, for 3 arguments, and OneErrorText
    New,        // a constructor that takes a text
    Variable,
};

// Members holds names separated by single spaces, and is empty for a class of which only the
// constructor matters. Labels may repeat, as BlurShotManager does, so they can't identify a row.
struct Quoted {
    Shape What;
    const char* Label;
    const char* Members;
};

// A new row is registered and tested without further changes. The first one becomes Quoted0, and
// calling its CallAnim with four arguments must give "invalid arguments to method:
// AnimationCtrl.CallAnim".
constexpr Quoted QuotedClasses[] = {
    {Shape::Forms, "AnimationCtrl", "CallAnim Stop"},
    {Shape::Forms, "BlurShotManager", "Lua_Snapshot"},
    {Shape::Forms, "CountDownTimer", "StartTimer"},
    {Shape::Forms, "DialogueAction", "DialogueFireEvent"},
    {Shape::OneText, "EffectPlayer", "PlayEffect"},
    {Shape::Forms, "EnhancedScrollView", "InitScroll"},
    {Shape::Forms, "GameGuildSceneControl", "RandomPoint"},
    {Shape::OneText, "IsleOfConquestSceneControl", "PlayPlayerAnime"},
    {Shape::Forms, "LerpMoveCamera", "MoveTo"},
    {Shape::OneText, "Motiva.uTweenAlpha", "Begin"},
    {Shape::OneText, "Motiva.uTweenBezier", "Begin GetBezierPoint SetPath"},
    {Shape::OneText, "Motiva.uTweenGameObjectTranslate", "Begin"},
    {Shape::OneText, "Motiva.uTweenGameObjectTranslatePosToScreen", "Begin"},
    {Shape::OneText, "Motiva.uTweenLocalPosition", "Begin"},
    {Shape::OneText, "Motiva.uTweenPosition", "Begin"},
    {Shape::OneText, "Motiva.uTweenScale", "Begin"},
    {Shape::OneText, "Motiva.uTweenWorldPosition", "Begin"},
    {Shape::Forms, "PrefabHelper", "CheckAndCreateObjs"},
    {Shape::Forms, "SceneSchedulerNative", "ClearScene"},
    {Shape::OneText, "ShowUIModel", "CreateUIModel"},
    {Shape::Forms, "TutorialHelper", "FindGameObject"},
    {Shape::Forms, "TutorialNav", "SetTarget"},
    {Shape::Forms, "UIDiffSizeWarpContent", "AddItem"},
    {Shape::Forms, "UIImageText", "SetValue"},
    {Shape::Forms, "UI_Waiting_Panel_Manager", "ShowUI"},
    {Shape::Forms, "VantorActorCtrl", "Initialize PlayAnim Release StopAnim"},
    {Shape::OneText, "VantorBattleEngine", "PlayTimeLine"},
    {Shape::Forms, "VantorFramework.LuaBehaviour", "AddClick AddLongClick"},
    {Shape::Forms, "VantorFramework.LuaHelper", "FilterWord"},
    {Shape::Forms, "VantorFramework.PanelManager", "GetInst"},
    {Shape::Forms, "VantorFramework.Util", "Child GetOrAddComponent Peer ReadAssetFromABFile"},
    {Shape::Forms, "ZozoRodo.PoolCtrl", "Initialize Release"},
    {Shape::New, "BlurShotManager", ""},
    {Shape::New, "DelayLuaFun", ""},
    {Shape::New, "FTPTool", ""},
    {Shape::New, "FingridForLua", ""},
    {Shape::New, "GameModule", ""},
    {Shape::New, "HeadLookCameraConfig", ""},
    {Shape::New, "LuaActor", ""},
    {Shape::New, "LuaGuild", ""},
    {Shape::New, "LuaPlayer", ""},
    {Shape::New, "MapCameraCtrl", ""},
    {Shape::New, "PlayerPrefsX", ""},
    {Shape::New, "ShowCharacterModel", ""},
    {Shape::New, "ShowUIModel", ""},
    {Shape::New, "VantorFramework.Util", ""},
    {Shape::Variable, "Everything",
     "AreaPect CanUICamera CellScrolledAction FPS Grid ModelScaleSize OnOptionsChanged OnShowBottomItemLua "
     "RTTextureObj "
     "RefreshAction RefreshInterval UiCamera UpdateFun VisibleLines hasGrid luaFunction onHrefClick "
     "onInitBottomItemLua onInitializeItemLua positionCurve rotateGameObject"},
};
constexpr std::size_t QuotedCount = std::size(QuotedClasses);

// An empty text gives no words, so loops over the members of a New row do nothing. Two spaces in a
// row would give an empty word.
std::vector<std::string> Words(const char* text) {
    std::vector<std::string> words;
    for (std::string_view rest = text; !rest.empty();) {
        const std::size_t end = rest.find(' ');
        words.emplace_back(rest.substr(0, end));
        // For "Begin SetPath", the first round finds the space at 5 and drops 6 characters. The
        // second finds none and must drop the whole rest: npos + 1 would wrap to 0, and the loop
        // would never end.
        rest.remove_prefix(end == std::string_view::npos ? rest.size() : end + 1);
    }
    return words;
}

// N isn't used inside. It only makes a separate type for each row, so that each can be registered
// with its own label and members.
template <std::size_t N> struct QuotedClass : Component {
    explicit QuotedClass(std::string) {}
    // AddComponent gets no text to pass on, and the constructor above suppresses the implicit
    // default one.
    QuotedClass() = default;
    void One() {}
    // Together with the object, these are the 3 arguments that the Shapes speak of; One takes the
    // object alone.
    void Three(int, float) {}
    int Value = 0;
};

template <std::size_t N> void Describe(Builder<QuotedClass<N>>& c) {
    using T = QuotedClass<N>;
    const Quoted& quoted = QuotedClasses[N];
    c.template Base<Component>();
    // From here on, errors say this label in place of the name under which the class is
    // registered.
    c.Label(quoted.Label);
    if (quoted.What == Shape::New)
        c.template New<std::string>();
    for (const std::string& member : Words(quoted.Members)) {
        if (quoted.What == Shape::Variable) {
            // All names of the row share one field, so writing through one name changes what the
            // others read.
            c.Variable(member, &T::Value);
            continue;
        }
        // Both kinds of function rows have this form. The second registration under the same name
        // below makes it an overload, while OneErrorText leaves it the only one.
        c.Function(member, &T::Three);
        if (quoted.What == Shape::Forms)
            c.Function(member, &T::One);
        else
            c.OneErrorText(member);
    }
}

// The first test builds the same name from its loop counter, so both places must change together.
template <std::size_t N> const std::string QuotedName = "Quoted" + std::to_string(N);
template <std::size_t N> const Class<QuotedClass<N>> Registered(QuotedName<N>.c_str(), &Describe<N>);
// Taking the address of each Registered<N> makes the compiler create that object, whose
// construction registers the class. The cast to void discards the pointer without a warning.
template <std::size_t... N> void RegisterAll(std::index_sequence<N...>) { ((void)&Registered<N>, ...); }
// Instantiating the function is enough; nothing calls it. The type in the parentheses supplies the
// numbers: for three rows it would be index_sequence<0, 1, 2>.
template void RegisterAll(decltype(std::make_index_sequence<QuotedCount>()));

// Has one member for each kind of mistake: functions with and without defaults, a static one, one
// that throws, a constant, and a property that can't be read.
struct Plain : Component {
    void Move(float, bool) {}
    void Say(std::string, bool) {}
    // The braces show that an error's text reaches the script unchanged, rather than being filled
    // in like a format.
    void Fail() { throw std::runtime_error("can't read {0}: invalid client file"); }
    Vector3 Turn(const Vector3& place, float) { return place; }
    int Speed = 0;
    Vector3 Place;
    const int Limit = 3;
    // Being static, it counts no object among its arguments: Count(1) has 1, whereas it:Move(1)
    // has 2.
    static int Count() { return 1; }
    static const Class<Plain> s_Class;
};
const Class<Plain> Plain::s_Class("Test.Plain", [](Builder<Plain>& c) {
    c.Base<Component>();
    c.Function("Move", &Plain::Move);
    // The default allows calls with or without the last argument. So no single count is right, and
    // it:Say() gets the general text instead of one with a number.
    c.Function("Say", &Plain::Say, Defaults(true));
    c.Function("Fail", &Plain::Fail);
    c.Function("Count", &Plain::Count);
    c.Function("Turn", &Plain::Turn);
    c.Variable("Speed", &Plain::Speed);
    c.Variable("Place", &Plain::Place);
    c.Variable("Limit", &Plain::Limit);
    // There is no getter, only a setter, hence the error about reading.
    c.Property("Secret", nullptr, [](Plain&, int) {});
});

}  // namespace

class ScriptErrors : public ScriptFixture {
protected:
    // Takes the registered name, not the label. Each call makes a new object, and Object_ only
    // remembers the latest, so a test that wants to destroy one must do so before the next call.
    void Give(const char* name, const std::string& type) {
        Object_ = SceneObject::Create("holder");
        State->Globals().Set(name, Object_->AddComponent(type));
    }
    SceneObject* Object_ = nullptr;
};

TEST_F(ScriptErrors, EveryQuotedTextComesFromItsShape) {
    for (std::size_t n = 0; n < QuotedCount; ++n) {
        const Quoted& quoted = QuotedClasses[n];
        const std::string type = "Quoted" + std::to_string(n), label = quoted.Label;
        if (quoted.What == Shape::New) {
            // The constructor takes exactly one text. Even 5 is refused, though Lua itself would
            // turn a number into a string where it needs one.
            for (const char* arguments : {"()", "(1, 2)", "(nil)", "({})", "(5)"})
                EXPECT_EQ(Run("return " + type + ".New" + arguments), "invalid arguments to ctor method: " + label + ".New");
            // Run writes booleans with a capital letter.
            EXPECT_EQ(Run("return " + type + ".New('x') ~= nil"), "True");
            continue;
        }
        Give("it", type);
        for (const std::string& member : Words(quoted.Members)) {
            if (quoted.What == Shape::Variable) {
                EXPECT_EQ(Run("return it." + member), "0");
                // `missing` is never set, so it is nil. The error names the member that was asked
                // for, not the variable as plain Lua would.
                EXPECT_EQ(Run("return missing." + member), "attempt to index " + member + " on a nil value");
                continue;
            }
            const std::string text = "invalid arguments to method: " + label + "." + member;
            // With the object, these are 5 arguments, which fit neither form. The next call has 3
            // and succeeds without a result.
            EXPECT_EQ(Run("return it:" + member + "(1, 2, 3, 4)"), text);
            EXPECT_EQ(Run("return it:" + member + "(1, 2)"), "");
            // Here the count is right and the kinds are wrong, where a single overload would
            // otherwise blame argument 1.
            if (quoted.What == Shape::OneText)
                EXPECT_EQ(Run("return it:" + member + "('x', {})"), text);
            EXPECT_EQ(Run("return missing." + member), "attempt to index " + member + " on a nil value");
        }
        if (quoted.What == Shape::Variable) {
            // The reads above need the object alive, so it is destroyed only now. Then its
            // component must answer reads and writes just as nil does.
            DestroyNow(Object_);
            for (const std::string& member : Words(quoted.Members)) {
                EXPECT_EQ(Run("return it." + member), "attempt to index " + member + " on a nil value");
                EXPECT_EQ(Run("it." + member + " = 1"), "attempt to index " + member + " on a nil value");
            }
        }
    }
}

TEST_F(ScriptErrors, OneFormNamesTheCountAndThePlace) {
    Give("it", "Test.Plain");
    // A colon passes the object as an argument, and a trailing nil counts too: it:Move(1, true,
    // nil) has 4. The table with x and z has the metatable of a Vector3 but no y, so it passes as
    // a Vector3 and fails for its numbers.
    const std::pair<const char*, const char*> cases[] = {
        {"it:Move(1)", "no overload for method takes '2' arguments"},
        {"it:Move(1, true, nil)", "no overload for method takes '4' arguments"},
        {"Test.Plain.Count(1)", "no overload for method takes '1' arguments"},
        {"it:Say()", "invalid arguments to method: Test.Plain.Say"},
        {"it:Move('x', true)", "Test.Plain.Move: argument 1 must be a number, not a string"},
        {"it:Move(1, 1)", "Test.Plain.Move: argument 2 must be a boolean, not 1"},
        {"it:Say(12)", "Test.Plain.Say: argument 1 must be a string, not 12"},
        {"Test.Plain.Move(Vector3.Zero, 1, true)", "Test.Plain.Move: the object must be a Test.Plain, not a Vector3"},
        {"tostring(Color('#ff0000'))", "VectorMath.TextOfColor: argument 1 must be a Color with numbers in it"},
        {"it:Turn(Vector3.One)", "no overload for method takes '2' arguments"},
        {"it:Turn(Vector3.One, 1, nil)", "no overload for method takes '4' arguments"},
        {"it:Turn(nil, 1)", "Test.Plain.Turn: argument 1 must be a Vector3, not nil"},
        {"it:Turn(Vector2.One, 1)", "Test.Plain.Turn: argument 1 must be a Vector3, not a Vector2"},
        {"it:Turn(setmetatable({x = 1, z = 2}, Vector3), 1)", "Test.Plain.Turn: argument 1 must be a Vector3 with numbers in it"},
        {"it:Turn(Vector3.One, 'x')", "Test.Plain.Turn: argument 2 must be a number, not a string"},
        {"it.Turn(nil, Vector3.One, 1)", "attempt to index Turn on a nil value"},
        {"it.Nothing", "Test.Plain has no member 'Nothing'"},
        {"Test.Plain.New()", "Test.Plain has no member 'New'"},
        {"Test.Plain.Nothing", "Test.Plain has no member 'Nothing'"},
        {"KeyCode.Nothing", "KeyCode has no member 'Nothing'"},
        {"it.Secret", "Test.Plain doesn't let scripts read 'Secret'"},
        {"it:Fail()", "can't read {0}: invalid client file"},
    };
    // Cuts off the list of members that may follow, so that the cases don't depend on it. Without
    // such a list, find returns npos and the whole text stays.
    const auto withoutHelp = [](const std::string& error) { return error.substr(0, error.find("; it has ")); };
    for (const auto& [call, text] : cases)
        EXPECT_EQ(withoutHelp(Run(std::string("return ") + call)), text);
    // pcall returns false before the text, so the chunk returns only the second value.
    EXPECT_EQ(Run("local ok, text = pcall(UpdateBeat.Add, UpdateBeat, 'x') return text"), "an event needs a function, not x");
    // Assignments are statements and can't follow the "return " that the loop above puts before
    // each case.
    EXPECT_EQ(Run("it.Limit = 4"), "Test.Plain doesn't let scripts write 'Limit'");
    EXPECT_EQ(withoutHelp(Run("it.Nothing = 4")), "Test.Plain has no member 'Nothing'");
    EXPECT_EQ(Run("it.Speed = 'fast'"), "Test.Plain.Speed must be a whole number in range, not a string");
    EXPECT_EQ(Run("it.Place = 5"), "Test.Plain.Place must be a Vector3, not 5");
    EXPECT_EQ(Run("it.Place = setmetatable({x = 1, z = 2}, Vector3)"), "Test.Plain.Place must be a Vector3 with numbers in it");
}

TEST_F(ScriptErrors, ADestroyedObjectHasNoMembersButIsStillAValue) {
    Give("it", "Test.Plain");
    // `move` is fetched while the object lives, so that the later call reaches the function itself
    // with a destroyed object, without looking up the member again.
    EXPECT_EQ(Run("move, same = it.Move, it; return it ~= nil"), "True");
    DestroyNow(Object_);
    EXPECT_EQ(Run("return it.Move"), "attempt to index Move on a nil value");
    EXPECT_EQ(Run("return move(it, 1, true)"), "attempt to index Move on a nil value");
    // Lua doesn't call __eq to compare a userdata with nil, so `it == nil` would be false even
    // now. Scripts learn of the destruction by calling __eq themselves.
    EXPECT_EQ(Run("return it == same and it:__eq(nil) and getmetatable(it).__eq(it, nil)"), "True");
    EXPECT_EQ(Run("return tostring(it)"), "");
}

// In plain Lua, a misspelt member is nil and only fails where the next line uses it, and a dot in place of a colon looks like a wrong
// argument. So errors say what the script probably meant.
TEST_F(ScriptErrors, SayWhatWasProbablyMeant) {
    SceneObject::Create("Shop");
    EXPECT_EQ(Run("return SceneObject.Find('Shop').Transfrom"), "SceneObject has no member 'Transfrom'; did you mean Transform?");
    EXPECT_EQ(Run("return ClearMode.Ground"), "ClearMode has no member 'Ground'; it has Sky, Color, DepthOnly, Nothing");
    // Main is a member of the class Camera, so the error for `eye` names the class through which
    // to reach it. The field below is the opposite case: Text needs an object.
    State->Globals().Set("eye", SceneObject::Create("Eye")->AddComponent("Camera"));
    for (const char* const chunk : {"return eye.Main", "eye.Main = 1"})
        EXPECT_EQ(Run(chunk), "'Main' belongs to the class, not to an object of it: Camera.Main");
    State->Globals().Set("field", SceneObject::Create("Name")->AddComponent("InputField"));
    for (const char* const chunk : {"return InputField.Text", "InputField.Text = 'Hello'"})
        EXPECT_EQ(Run(chunk), "'Text' belongs to an object of InputField, not to the class");
    // The same member read through an object works: this is the field's empty text, not an error.
    EXPECT_EQ(Run("return field.Text"), "");
    // For a class that has an Instance, the error can spell out the whole expression.
    EXPECT_EQ(Run("return LanguageService.Language"),
              "'Language' belongs to an object of LanguageService, not to the class: LanguageService.Instance.Language");
    // Each hint is what stands before the traceback. A search that found nothing is remembered
    // until the nil it returned causes an error, but an error that the script raises itself gets
    // no hint, as the last case shows. Of two missing variables, the hint names the one in the
    // line that failed: Shop_Panel, not Shop_Text, which was merely printed.
    const std::pair<const char*, const char*> cases[] = {
        {"shop:Find('Goodz').SceneObject:SetActive(true)", "Just before: \"Shop\" has nothing called \"Goodz\"."},
        {"shop:GetComponent(Button).Enabled = true", "Just before: \"Shop\" has no Button."},
        {"shop.Find('Goods')", "A function of an object is called with a colon: thing:Find(...)"},
        {"LanguageService:GetFromFile(TextType.HINT, 1)", "GetFromFile belongs to an object: LanguageService.Instance:GetFromFile(...)"},
        {"shop:LookAt(1, 2, 3)", "It is called like this: thing:LookAt(Vector3, Vector3)"},
        {"shop:GetComponent(Butten)", "There is no variable Butten; did you mean Button?"},
        {"print(Shop_Text, 1)\n Shop_Panel:Open()", "There is no variable Shop_Panel"},
        {"shop:Find('Goodz') error('another one')", ""},
    };
    for (const auto& [chunk, hint] : cases) {
        try {
            // Run would only give the message, so the chunk is run directly to catch the
            // ScriptError with its stack. Each chunk finds the Transform of "Shop" in the local
            // `shop`.
            State->DoString("local shop = SceneObject.Find('Shop').Transform " + std::string(chunk));
            // Reached only if the chunk didn't fail, which would otherwise pass unnoticed.
            ADD_FAILURE() << chunk;
        } catch (const ScriptError& error) {
            // A hint ends with a line break before the traceback. An empty one in the table means
            // that the traceback must come first, without even that line break.
            EXPECT_EQ(error.Stack().substr(0, error.Stack().find("stack traceback")), *hint ? std::string(hint) + "\n" : "") << chunk;
        }
    }
}
