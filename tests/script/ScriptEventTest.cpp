#include "engine/app/MainLoop.h"
#include "engine/base/Errors.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/script/Event.h"
#include "tests/script/ScriptFixture.h"

namespace {

std::string s_Heard;

class Slider : public Component {
public:
    Event<float> OnChanged;
    Callbacks<float> OnDrag;
    Event<const std::string&> OnText;
    Callback<bool(int)> OnRelease;
    ScriptFunction Refresh;
    void Hear(float value) { s_Heard += "n" + std::to_string(Math::TruncateToInt(value)); }
    void HearText(std::string text) { s_Heard += text; }
    void Set(float value) { OnChanged(value); }
    void Drag(float value) { OnDrag(value); }
    void TakeOver(Event<float> listeners) { OnChanged = listeners; }
    bool Release(int number) { return OnRelease(number); }

private:
    static const Class<Slider> s_Class;
};
const Class<Slider> Slider::s_Class("Test.Slider", [](Builder<Slider>& c) {
    c.Base<Component>();
    c.Variable("OnChanged", &Slider::OnChanged);
    c.Variable("OnText", &Slider::OnText);
    c.Variable("OnDrag", &Slider::OnDrag);
    c.Function("Drag", &Slider::Drag);
    c.Function("TakeOver", &Slider::TakeOver);
    c.Variable("OnRelease", &Slider::OnRelease);
    c.Variable("Refresh", &Slider::Refresh);
    c.Function("Set", &Slider::Set);
    c.Function("Hear", &Slider::Hear);
    c.Function("HearText", &Slider::HearText);
    c.Function("Release", &Slider::Release);
    c.Function("ReleaseFunc", CallbackOf<bool(int)>, Defaults(nullptr));
    c.Function("ChangeFunc", CallbackOf<void(float)>, Defaults(nullptr));
    c.Function("Heard", [](std::string text) { s_Heard += text; });
    c.Function("Click", [](Slider&, ScriptFunction) { s_Heard += "A"; });
    c.Function("Click", [](Slider&, ScriptFunction, ScriptTable) { s_Heard += "B"; });
    c.Function("Click", [](Slider&, ScriptFunction, bool) { s_Heard += "C"; });
    c.Function("Click", [](Slider&, float, ScriptFunction) { s_Heard += "D"; });
    c.Function("Click", [](Slider&, std::string, ScriptFunction) { s_Heard += "E"; });
    c.Function("Click", [](Slider&, Transform*, ScriptFunction) { s_Heard += "F"; });
    c.Function("Click", [](Slider&, Vector3, ScriptFunction) { s_Heard += "G"; });
});

}  // namespace

class ScriptEvents : public ScriptFixture {
protected:
    ScriptEvents() {
        s_Heard.clear();
        State->Globals().Set("slider", Made = SceneObject::Create("x")->AddComponent<Slider>());
        State->DoString(
            "hear = Test.Slider.Heard a = function(v) hear('a' .. v) end b = function(v) hear('b' .. v) end "
            "owner = {hear = function(self, v) hear(self.name .. v) end, name = 'o'}");
    }
    std::string Heard(const std::string& chunk) {
        s_Heard.clear();
        const std::string error = Run(chunk);
        return s_Heard + error;
    }
    Slider* Made;
};

TEST_F(ScriptEvents, ListenersRunInOrderAndGoOneByOne) {
    Run("slider.OnChanged:Add(a) slider.OnChanged:Add(owner.hear, owner) slider.OnChanged = "
        "slider.OnChanged + a");
    Made->OnChanged.Add(Made, &Slider::Hear);
    EXPECT_EQ(Heard("slider:Set(1)"), "a1o1a1n1");
    EXPECT_EQ(Heard("slider.OnChanged:Remove(a) slider:Set(2)"), "a2o2n2");
    EXPECT_EQ(Heard("slider.OnChanged:Remove(owner.hear) slider:Set(3)"), "a3o3n3");  // Remove needs the owner, too
    EXPECT_EQ(Heard("slider.OnChanged:Remove(owner.hear, owner) slider:Set(4)"), "a4n4");
    Made->OnChanged.Remove(Made, &Slider::Hear);
    EXPECT_EQ(Heard("slider:Set(5)"), "a5");
    // Assigning a function replaces all added listeners, and nil removes them. Raising an event without listeners does nothing.
    EXPECT_EQ(Heard("slider.OnChanged = b slider:Set(6)"), "b6");
    EXPECT_EQ(Heard("slider.OnChanged = nil slider:Set(7) return slider.OnChanged.Count"), "0");
    EXPECT_EQ(Heard("slider.OnChanged = b slider.OnChanged:Raise(8) slider.OnChanged(9)"), "b8b9");
    EXPECT_EQ(Heard("slider.OnChanged = 5"), "an event takes a function or nil, not 5");
    EXPECT_EQ(Heard("slider.OnText = hear slider.OnText:Raise('a text that is longer than fifteen letters')"),
              "a text that is longer than fifteen letters");
    // Callbacks made of the same function and the same owner are equal.
    Run("slider.OnChanged = a slider.OnChanged = slider.OnChanged + Test.Slider.ChangeFunc(owner.hear, owner)");
    EXPECT_EQ(
        Heard("slider:Set(1) slider.OnChanged = slider.OnChanged - Test.Slider.ChangeFunc(owner.hear, owner) slider:Set(2)"), "a1o1a2");
    // A raise calls the listeners that were there when it began, whatever becomes of the list meanwhile.
    Run("slider.OnChanged = function(v) local e = slider.OnChanged e:RemoveAll() e:Add(b) "
        "e:Add(a) e:Remove(b) hear('x' .. v) end slider.OnChanged:Add(b)");
    EXPECT_EQ(Heard("slider:Set(1) slider:Set(2)"), "x1b1a2");
}

TEST_F(ScriptEvents, ASumTakesEffectWhenItIsAssigned) {
    Run("slider.OnChanged = a sum = slider.OnChanged + b + a");
    EXPECT_EQ(Heard("slider:Set(1)"), "a1");
    EXPECT_EQ(Heard("slider.OnChanged = sum slider:Set(2)"), "a2b2a2");
    EXPECT_EQ(Heard("rest = sum - a slider:Set(3) slider.OnChanged = rest slider:Set(4)"), "a3b3a3a4b4");
    EXPECT_EQ(Heard("slider.OnChanged = slider.OnChanged - a - b - b slider:Set(5) return slider.OnChanged.Count"), "0");
    // Endless recursion through listeners that raise their own event ends with an error.
    Made->OnChanged.SetStored({{Made, "Set"}});
    EXPECT_THAT(Heard("slider:Set(1)"), testing::HasSubstr("calls itself without end"));
    Made->OnChanged.SetStored({});
    Made->OnDrag.Add(Made, &Slider::Set);
    EXPECT_THAT(Heard("slider.OnChanged = slider.OnDrag slider:Set(1)"), testing::HasSubstr("call each other without end"));
    // An event to which a script assigns the listeners of another event keeps its own stored ones. Native code that gets an event as
    // an argument (TakeOver) gets its stored listeners, too; a sum or difference has none.
    Run("slider.OnDrag = nil slider.OnChanged = nil");
    Made->OnChanged.SetStored({{Made, "Hear"}});
    Run("other = SceneObject.New('y'):AddComponent(Test.Slider) other.OnChanged = a + b");
    EXPECT_EQ(Heard("slider.OnChanged = other.OnChanged + other.OnChanged slider:Set(6)"), "n6a6b6a6b6");
    EXPECT_EQ(Heard("other:TakeOver(slider.OnChanged - b) other:Set(7)"), "a7b7a7");
    EXPECT_EQ(Heard("other:TakeOver(slider.OnChanged) other:Set(8)"), "n8a8b8a8b8");
    EXPECT_EQ(Heard("other:TakeOver(nil) other:Set(9)"), "");
    EXPECT_THAT(Heard("return slider + a"), testing::EndsWith("attempt to perform arithmetic on a userdata value"));
    EXPECT_THAT(Heard("return a + 1"), testing::EndsWith("attempt to perform arithmetic on a number value"));
}

TEST_F(ScriptEvents, AFieldForSeveralCallbacksIsNilWithoutAny) {
    EXPECT_EQ(Run("return slider.OnDrag"), "");
    EXPECT_EQ(Heard("slider.OnDrag = slider.OnDrag + a slider:Drag(1) return slider.OnDrag == a"), "a1True");
    EXPECT_EQ(Heard("slider.OnDrag = slider.OnDrag + b slider:Drag(2) slider.OnDrag(3)"), "a2b2a3b3");
    Made->OnDrag.Add(Made, &Slider::Hear);
    EXPECT_EQ(Heard("slider.OnDrag = slider.OnDrag - a slider:Drag(4)"), "b4n4");
    Made->OnDrag.Remove(Made, &Slider::Hear);
    EXPECT_EQ(Heard("slider:Drag(5) slider.OnDrag = slider.OnDrag - b return slider.OnDrag"), "b5");
}

// Objects may outlive the ScriptState. Scripts of the next one can listen to the same events: the listeners of the closed state no longer
// run, native ones do.
TEST_F(ScriptEvents, ListenersOfFormerScriptsLeaveTheOthersAlone) {
    Run("slider.OnDrag = a slider.OnChanged = a");
    Made->OnDrag.Add(Made, &Slider::Hear);
    Made->OnChanged.Add(Made, &Slider::Hear);
    for (int scripts = 2; scripts < 5; ++scripts) {
        State = nullptr;
        State = std::make_unique<ScriptState>();
        State->RegisterClasses();
        State->Globals().Set("slider", Made);
        EXPECT_EQ(Heard("slider.OnDrag(1)"), "n1");
        Run("c = function(v) Test.Slider.Heard('c' .. v) end slider.OnDrag = slider.OnDrag + c slider.OnChanged = slider.OnChanged + c");
        EXPECT_EQ(Heard("slider:Drag(2) slider:Set(3)"), "n2c2n3c3") << scripts;
    }
}

TEST_F(ScriptEvents, StoredListenersRunFirstAndStay) {
    Made->OnChanged.SetStored({{Made, "Hear"}, {Made, "HearText", StoredListener::Passes::Text, 0, "stored"}});
    Run("slider.OnChanged = a slider.OnChanged:RemoveAll() slider.OnChanged:Add(b)");
    EXPECT_EQ(Heard("slider:Set(3)"), "n3storedb3");
    EXPECT_EQ(Heard("return slider.OnChanged.Count"), "3");
    // Converting the stored text "5" to the number that Set takes needs the Lua stack. Set raises OnChanged, whose listener closes the
    // ScriptState before Set returns.
    Made->OnText.SetStored({{Made, "Set", StoredListener::Passes::Text, 0, "5"}});
    Run("slider.OnChanged = function() Cross.CloseState() end");
    Made->OnText("");
    EXPECT_EQ(ScriptState::Current(), nullptr);
}

TEST_F(ScriptEvents, ListenersMayChangeTheListAndDestroyItsOwner) {
    Run("once = function(v) hear('once') slider.OnChanged:Remove(once) slider.OnChanged:Add(b) end "
        "slider.OnChanged:Add(once) slider.OnChanged:Add(a)");
    EXPECT_EQ(Heard("slider:Set(1)"), "oncea1");
    EXPECT_EQ(Heard("slider:Set(2)"), "a2b2");
    // A listener's error keeps the later listeners from being called, and reaches whoever raised the event.
    EXPECT_EQ(Heard("slider.OnChanged = function() error('broken', 0) end slider.OnChanged:Add(a) slider:Set(3)"), "broken");
    Made->OnChanged = [object = Ref(&Made->GetSceneObject())](float) { DestroyNow(object.Get()); };
    Made->OnChanged.Add([](float) { s_Heard += "after"; });
    Keep<Slider> kept = Made;
    EXPECT_EQ(Heard("slider:Set(4) return slider == nil or slider:__eq(nil)"), "afterTrue");
    // While native code keeps a destroyed component, its events still call their listeners.
    s_Heard.clear();
    kept->Set(5);
    EXPECT_EQ(s_Heard, "after");
}

TEST_F(ScriptEvents, ListenersThatHoldTheEventGoWithItsOwner) {
    Run(R"(
        local changed, page = slider.OnChanged, {}
        local function close() page.isOpen = false changed:RemoveAll() end
        held = setmetatable({[page] = true}, {__mode = 'k'})
        changed:Add(close)
        addLater = function() changed:Add(close) end)");
    DestroyNow(&Made->GetSceneObject());
    MainLoop::RunFrame();
    EXPECT_EQ(Run("addLater() addLater = nil"), "");
    EXPECT_EQ(Run("collectgarbage() collectgarbage() return next(held)"), "");
}

TEST_F(ScriptEvents, ACallbackFieldGivesBackWhatWasAssigned) {
    EXPECT_EQ(Run("slider.OnRelease = function(n) return n > 3 end return slider:Release(4)"), "True");
    EXPECT_EQ(Run("f = function() end slider.OnRelease = f slider.Refresh = f return slider.OnRelease == f and "
                  "slider.Refresh == f"),
              "True");
    // Scripts see equal callbacks, made of the same function and owner, as one and the same Lua function.
    EXPECT_EQ(Run("slider.OnRelease = Test.Slider.ReleaseFunc(owner.hear, owner) kept = slider.OnRelease collectgarbage() "
                  "return kept == slider.OnRelease and kept == Test.Slider.ReleaseFunc(owner.hear, owner) and "
                  "kept ~= Test.Slider.ReleaseFunc(owner.hear, {})"),
              "True");
    // When native code releases the callback of one field, scripts that hold the callback keep it, and so do other fields to which
    // scripts have assigned it.
    Run("other = SceneObject.New('y'):AddComponent(Test.Slider) other.OnRelease = kept");
    Made->OnRelease.Release();
    EXPECT_EQ(Heard("kept(4) other:Release(5) return slider.OnRelease"), "o4o5");
    EXPECT_EQ(Run("slider.OnRelease = nil return slider.OnRelease"), "");
    EXPECT_EQ(Run("return slider:Release(4)"), "False");
    Made->OnRelease = [](int number) { return number == 2; };
    EXPECT_EQ(Run("local native = slider.OnRelease slider.OnRelease = native return native(2) and slider:Release(2)"), "True");
    EXPECT_EQ(Run("return slider.OnRelease('x')"), "argument 1 of a callback must be a whole number in range, not a string");
}

TEST_F(ScriptEvents, TheKindOfValueSelectsAmongForms) {
    State->Globals().Set("place", &Made->GetTransform());
    const std::pair<const char*, const char*> cases[] = {
        {"a", "A"},
        {"a, {}", "B"},
        {"a, true", "C"},
        {"1, a", "D"},
        {"'12', a", "E"},
        {"place, a", "F"},
        {"Vector3.One, a", "G"},
        {"nil", "A"},
        {"1, nil", "D"},
        {"a, nil", "invalid arguments to method: Test.Slider.Click"},
        {"", "invalid arguments to method: Test.Slider.Click"},
        {"slider, a", "invalid arguments to method: Test.Slider.Click"},
        {"a, 1", "invalid arguments to method: Test.Slider.Click"},
        // Only one overload takes this number of arguments, so the error can say which argument is wrong.
        {"5", "Test.Slider.Click: argument 1 must be a function, not 5"},
    };
    for (const auto& [arguments, expected] : cases)
        EXPECT_EQ(Heard(std::string("slider:Click(") + arguments + ")"), expected) << arguments;
}

TEST_F(ScriptEvents, NativeCodeCallsRegisteredMethodsByName) {
    const auto call = [this](const char* name, const ScriptValue& value) { return Bind::CallByName(*Made, name, value); };
    EXPECT_TRUE(call("Hear", 7));
    EXPECT_TRUE(call("HearText", "text"));
    EXPECT_FALSE(call("Nothing", 1));
    EXPECT_EQ(s_Heard, "n7text");
    EXPECT_THROW(call("HearText", 1), TypeError);
}
