/*
 * Checks two ways in which gestures reach other code: as clicks that scripts register by name with
 * FingridForLua, and as calls from InputManager to its receivers. For the scripts, a fixture sets
 * up a camera, two spheres and a button in front of one of them. Taps go in through InputFeed, and
 * Heard returns what the script functions were given. The receivers are driven by Fingers and
 * leave their notes for Happened.
 */
#include "client/ui/gestures/InputManager.h"
#include "client/ui/panels/UIManager.h"
#include "engine/controls/Button.h"
#include "engine/object/Class.h"
#include "engine/physics/SphereCollider.h"
#include "tests/ui/gestures/Fingers.h"
#include "tests/ui/panels/ScriptPanel.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class TapsInTheScene : public ScriptPanel {
protected:
    TapsInTheScene() {
        // The same 100 pixels a centimetre that Fingers sets, as this fixture does without
        // Fingers.
        Screen::SetDpi(254);
        // Stands 10 units in front of Ball, which thus appears in the middle of the screen.
        SceneObject* const eye = SceneObject::Create("Eye");
        eye->GetTransform().SetPosition({0, 0, -10});
        eye->AddComponent<Camera>();
        Set("eye", eye);
        Put("Ball", {0, 0, 0});
        AddControl("Button");
        // Lies under the button on the screen, so a tap at (100, 375) meets the button or, while
        // that is hidden, this sphere.
        Put("BehindTheButton", {-9.24f, 0, 0});
    }

    static void Put(const std::string& name, const Vector3& place) {
        SceneObject* const object = SceneObject::Create(name);
        object->GetTransform().SetPosition(place);
        object->AddComponent<SphereCollider>()->SetRadius(1);
    }
    // Returns what was heard since the last call of Heard, so notes from before this tap are
    // included if nobody has read them.
    std::string HeardAfterTap(Vector2 place) {
        InputFeed::FingerDown(1, place);
        Loop.Run();
        Release();
        return Heard();
    }
};

// Puts its own name into each note, so the notes show the order of the receivers.
class GestureHearer final : public Behaviour, public InputManager::IInputReceiver {
public:
    void OnGestureTap(FGTapRecognizer*) override { See(Name() + " tap"); }
    void OnGesturePan(FGPanRecognizer*) override { See(Name() + " pan"); }
    void OnGesturePanComplete(FGPanRecognizer*) override { See(Name() + " panned"); }

private:
    static const Class<GestureHearer> s_Class;
};
const Class<GestureHearer> GestureHearer::s_Class("Test.GestureHearer", [](Builder<GestureHearer>& c) { c.Base<Behaviour>(); });

}  // namespace

TEST_F(TapsInTheScene, TellScriptsWhatWasTapped) {
    // While it runs, b removes itself and then fails. Neither may keep a from hearing this tap or
    // the next one.
    EXPECT_EQ(Run("FingridForLua.SetMainCamera(eye) "
                  "FingridForLua.AddClick('a', function(go) hear('a', go) end) "
                  "FingridForLua.AddClick('b', function(go) hear('b', go) FingridForLua.RemoveClick('b') error('broken') end)"),
              "");
    EXPECT_THAT(Run("FingridForLua.AddClick('a', print)"), HasSubstr("There is a click named a already."));
    EXPECT_THAT(Run("FingridForLua.AddClick('c', nil)"), HasSubstr("function"));
    EXPECT_EQ(HeardAfterTap({667, 700}), "");  // nothing is there
    // The button covers a sphere, but the interface keeps the tap and the scripts hear nothing.
    Tap("Button");
    EXPECT_EQ(Heard(), "");
    EXPECT_EQ(HeardAfterTap(Middle), "a Ball, b Ball");
    EXPECT_THAT(Logged().back().Text, HasSubstr("broken"));
    EXPECT_EQ(HeardAfterTap(Middle), "a Ball");
    // Once removed, the name is free for another function.
    Run("FingridForLua.RemoveClick('a') FingridForLua.AddClick('a', function() hear('again') end)");
    EXPECT_EQ(HeardAfterTap(Middle), "again");
    Run("FingridForLua.RemoveClick('x')");
    EXPECT_EQ(Logged().back().Text, "Trying to remove gesture recognizer that has not been added: ");
}

// Scripts may have a button that hides the interface for photos, and show the interface again at the next tap on the scene.
TEST_F(TapsInTheScene, BringBackTheScreensThatAButtonHid) {
    DestroyNow(SceneObject::Find("Events"));  // so that UIManager makes an EventSystem of its own
    Root->GetSceneObject().SetTag("GUIRoot");
    UIManager::GetInst();
    SceneObject::Find("Button")->AddComponent<Button>();
    Run("panel:AddClick(Button, function() UITools.HideAllUI(true) end) "
        "FingridForLua.SetMainCamera(eye) "
        "FingridForLua.AddClick('back', function(go) hear(go) UITools.HideAllUI(false) end)");
    Tap("Button");
    // The sound is left from the tap on the button. The second tap passes the hidden interface and
    // meets the sphere, whose click shows the interface again.
    EXPECT_EQ(HeardAfterTap({100, 375}), "sound, BehindTheButton");
    EXPECT_EQ(HeardAfterTap({100, 375}), "") << "the button is back";
    // On a slow phone, a finger may land and lift between two frames.
    const auto heardAfterQuickTap = [this](Vector2 place) {
        Loop.Run(3);
        // Both come before the next frame runs, so landing and lift arrive together.
        InputFeed::FingerDown(1, place);
        InputFeed::FingerUp(1);
        Loop.Run(2);
        return Heard();
    };
    // The button hides the interface during this tap, and still the sphere must not get it.
    EXPECT_EQ(heardAfterQuickTap({100, 375}), "sound") << "it is for the button alone";
    // Now the interface is hidden, so the sphere gets the tap and brings the interface back.
    EXPECT_EQ(heardAfterQuickTap({100, 375}), "BehindTheButton");
    Run("panel:RemoveClick(Button) panel:AddClick(Button, function() UITools.EnableUIEvent = false end)");
    EXPECT_EQ(heardAfterQuickTap({100, 375}), "sound");
    // With its events off, the button makes no sound, but the visible interface still shields the
    // sphere.
    EXPECT_EQ(HeardAfterTap({100, 375}), "") << "it can still be seen";
}

TEST(ClicksOfScripts, EndWithThem) {
    struct Scripts final : ScriptFixture {
        using ScriptFixture::Run;
        // The fixture's pure virtual TestBody needs a body before an object can be made by hand.
        void TestBody() override {}
    };
    // The second scripts can use the name door only if the click of the first ones ended with
    // them. Otherwise AddClick would answer that there is such a click already.
    for (int start = 0; start < 2; ++start) {
        Scripts scripts;
        EXPECT_EQ(scripts.Run("FingridForLua.AddClick('door', print)"), "");
    }
}

TEST(InputManager, TellsAllReceiversInOrder) {
    Fingers fingers;
    auto* const manager = SceneObject::Create("Managers")->AddComponent<InputManager>();
    const auto make = [](const char* name) { return SceneObject::Create(name)->AddComponent<GestureHearer>(); };
    GestureHearer *const a = make("a"), *const b = make("b"), *const c = make("c");
    // Though added twice, a is told once. The hearer c is destroyed while it is still on the list,
    // and has to be skipped.
    for (GestureHearer* const each : {a, b, a, c})
        manager->AddReceiver(each);
    DestroyNow(&c->GetSceneObject());
    fingers.Do("d1:0:0 u1");
    EXPECT_THAT(Happened(), ElementsAre("a tap", "b tap"));
    manager->RemoveReceiver(a);
    // The second removal changes nothing, and adding a again puts it behind b.
    manager->RemoveReceiver(a);
    manager->AddReceiver(a);
    fingers.Do("d1:0:0 m1:0:600 u1");
    EXPECT_THAT(Happened(), ElementsAre("b pan", "a pan", "b panned", "a panned"));

    manager->SetEnableTap(false);
    // Pans are on already. Neither this nor the reset may double the notes or lose the receivers.
    manager->SetEnablePan(true);
    manager->ResetInputManager();
    fingers.Do("d1:0:0 m1:0:60 u1");
    EXPECT_THAT(Happened(), ElementsAre("b pan", "a pan", "b panned", "a panned"));
    manager->SetEnableTap(true);
    fingers.Do("d1:0:0 u1");
    EXPECT_THAT(Happened(), ElementsAre("b tap", "a tap"));
}
