#include "client/ui/elements/UIDisplayOneByOne.h"
#include "client/ui/elements/UIReplaceDisplayItem.h"

#include "engine/model/Animation.h"
#include "tests/Fuzz.h"
#include "tests/ui/elements/ElementPanel.h"

#include <algorithm>
#include <random>

using testing::HasSubstr;

namespace {

// Notes when hints are shown, and when prizes are shown and hidden, in seconds since the display was created.
class Displays : public ElementPanel {
protected:
    Displays() { Wait(5); }  // so that the first item needn't wait: MiniInterval counts from time 0

    void OneByOne(const std::string& fields) {
        Place<UIDisplayOneByOne>("hints", R"({"Prefab": )" + Template("hint") + fields + "}");
        Begin("hints.OnShowItem = function(item) shown = item hear(now()) end");
    }
    void Replacing(const std::string& fields) {
        Place<UIReplaceDisplayItem>("prizes", R"({"Prefab": )" + Template("prize") + fields + "}");
        Begin(R"(items, count = {}, 0
                 prizes.OnShowNext = function(item) count = count + 1 item.Name = tostring(count) items[count] = item hear('+' .. item.Name, now()) end
                 prizes.OnHide = function(item) hear('-' .. item.Name, now()) end)");
    }
    // Returns the names of the display's active children, in their order.
    std::string Standing(const char* display) const {
        std::string names;
        const SceneObject& parent = *Root->GetSceneObject().FindChild(display);
        for (int i = 0; i < parent.ChildCount(); ++i)
            if (parent.Child(i)->IsActive())
                names += parent.Child(i)->Name() + " ";
        return names;
    }
    static std::string Errors(const std::vector<Log::Entry>& log) {
        std::string errors;
        for (const Log::Entry& entry : log)
            if (entry.Kind >= Log::Level::Error)
                errors += entry.Text + "\n";
        return errors;
    }

private:
    void Begin(const std::string& script) {
        Run("local start = Clock.Time function now() return string.format('%.1f', Clock.Time - start) end " + script);
    }
};

}  // namespace

TEST_F(Displays, ShowHintsOneAfterTheOther) {
    OneByOne(R"(, "MiniInterval": 1)");
    Run("for i = 1, 3 do hints:ShowOne() end");
    Wait(4);
    EXPECT_EQ(Heard(), "0.0, 1.0, 2.0");
    EXPECT_EQ(Standing("hints"), "hint(Clone) ") << "the last one stays";

    // Hints wait if another one was shown a short time before, however many they are.
    Run("hints:ShowOne()");
    Wait(0.4);
    Run("for i = 1, 3 do hints:ShowOne() end");
    Wait(4);
    EXPECT_EQ(Heard(), "4.0, 5.0, 6.0, 7.0");

    Run("hints:ShowOne() hints:Recycle(shown) hints:Recycle(nil)");
    EXPECT_EQ(Standing("hints"), "");
    EXPECT_EQ(Run("hints:Recycle(shown)"), "");
    EXPECT_THAT(Errors(Logged()), HasSubstr("Object has UnSpawn!hint(Clone)"));
    Run("hints:ShowOne()");
    EXPECT_EQ(Standing("hints"), "");
    Wait(1);
    EXPECT_EQ(Heard(), "8.4, 9.4");
}

// The objects of hints are reused. A hint that its clip has shrunk to nothing would stay invisible if the clip didn't begin anew.
TEST_F(Displays, ShowEachHintWithItsClipFromTheBeginning) {
    OneByOne(R"(, "MiniInterval": 1)");
    Run("hints:ShowOne()");
    NodeMotion way;
    way.ScaleX = Curve({{0, 0.5f}, {0.6f, 0}});
    for (int i = 0; i < 2; ++i) {
        auto* const clips = Root->GetSceneObject().FindChild("hints")->Child(i)->AddComponent<Animation>();
        FieldJson::Read(Json::Parse(R"({"PlaysAutomatically": true})"), *clips);
        clips->AddClip(new AnimationClip({way}), "Shrink");
    }
    Run("hints.OnShowItem = function(item) hear(item.Transform.LocalScale.x) end for i = 1, 4 do hints:ShowOne() end");
    Wait(5);
    EXPECT_EQ(Heard(), "0.0, 0.5, 0.5, 0.5, 0.5");
}

TEST_F(Displays, TakeHintsBackByThemselves) {
    OneByOne(R"(, "MiniInterval": 3, "AutoRecycleTime": 1)");
    Run("hints:ShowOne() hints:ShowOne()");
    Wait(0.9);
    EXPECT_EQ(Standing("hints"), "hint(Clone) ");
    Wait(0.5);
    EXPECT_EQ(Standing("hints"), "");
    Wait(2);
    EXPECT_EQ(Heard(), "0.0, 3.0");
    Run("hints:Recycle(shown)");
    Wait(3);
    EXPECT_EQ(Errors(Logged()), "") << "it was taken back once only";
}

// The script of a hint may fail, ask for the next one, give the hint back or destroy it.
TEST_F(Displays, GoOnWhateverTheScriptOfAHintDoes) {
    OneByOne(R"(, "MiniInterval": 0.5, "AutoRecycleTime": 0.2)");
    for (const char* const deed : {"error('oh')", "hints:ShowOne()", "hints:Recycle(item)", "Object.DestroyNow(item)"}) {
        Run("times = 0 hints.OnShowItem = function(item) times = times + 1 if times < 4 then " + std::string(deed) + " end end " +
            "for i = 1, 5 do pcall(hints.ShowOne, hints) end");
        Wait(6);
        EXPECT_EQ(Run("return times"), deed == std::string("hints:ShowOne()") ? "8" : "5") << deed;
    }
}

TEST_F(Displays, ReplaceTheOldestPrize) {
    Replacing(R"(, "MaxCount": 3, "RemainSeconds": 5, "MinSeconds": 1)");
    Run("prizes.Transform.AnchoredPosition = Vector2(200, 0) for i = 1, 5 do prizes:AddOne() end");
    EXPECT_EQ(Heard(), "+1 0.0, +2 0.0, +3 0.0");
    EXPECT_EQ(Run("return tostring(items[1].Transform.LocalPosition)"), "(0.0, 0.0, 0.0)") << "in the display";
    Wait(1);
    EXPECT_EQ(Heard(), "-1 1.0, +4 1.0, -2 1.0, +5 1.0");
    EXPECT_EQ(Standing("prizes"), "3 4 5 ");
    Run("prizes:AddOne() prizes:ForceHide(items[5]) prizes:ForceHide(items[5]) prizes:ForceHide(nil)");
    EXPECT_EQ(Heard(), "-3 1.0, +6 1.0, -5 1.0") << "one that is old enough goes at once";
    EXPECT_EQ(Standing("prizes"), "4 6 ");
    Wait(6);
    EXPECT_EQ(Heard(), "-4 6.1, -6 6.1");
    EXPECT_EQ(Run("return prizes.Transform.ChildCount"), "3");

    // When a script lowers MaxCount, prizes are hidden until there is room for the next one.
    Run("for i = 1, 3 do prizes:AddOne() end prizes.MaxCount = 1 prizes:AddOne()");
    Heard();
    Wait(1);
    EXPECT_EQ(Heard(), "-7 8.0, -8 8.0, -9 8.0, +10 8.0");

    // A script that adds a prize whenever one is hidden mustn't cause an endless loop.
    Run("prizes.MinSeconds = 0 prizes.OnHide = function() count = count + 1 assert(count < 1000) prizes:AddOne() end");
    EXPECT_EQ(Run("prizes:AddOne() return count < 1000"), "True");
}

TEST_F(Displays, RefuseItemsThatContainThemselves) {
    OneByOne("");
    EXPECT_EQ(Run("hints.Prefab = hints.SceneObject return SceneObject.Copy(hints.SceneObject).Name"), "hints(Clone)");
    EXPECT_THAT(Errors(Logged()), HasSubstr("contain one another"));
}

// The callback for an item that is shown or hidden may destroy the whole display.
TEST_F(Displays, EndWithTheirPanel) {
    OneByOne(R"(, "AutoRecycleTime": 0.1)");
    Run("hints.OnShowItem = function() Object.DestroyNow(hints.SceneObject) end");
    EXPECT_EQ(Run("hints:ShowOne()"), "");
    for (const char* const callback : {"OnShowNext", "OnHide"}) {
        Replacing(R"(, "MaxCount": 1, "RemainSeconds": 0.1)");
        Run("prizes." + std::string(callback) + " = function() Object.DestroyNow(prizes.SceneObject) end prizes:AddOne() prizes:AddOne()");
        Wait(0.5);
        EXPECT_FALSE(SceneObject::Find("prizes"));
    }
    Wait(0.5);
    EXPECT_EQ(ObjectTable::KeptDestroyed(), std::vector<std::string>());
}

// Prizes are added at random, while scripts throw, or hide and destroy prizes. There are never more of them than
// MaxCount, and in the end, each one that was asked for has been shown.
TEST_F(Displays, ShowEveryPrizeWhateverHappensToTheOthers) {
    std::mt19937 random(static_cast<unsigned>(FuzzSetting("OMNI_FUZZ_SEED", 1)));
    Replacing(R"(, "MaxCount": 3, "RemainSeconds": 2, "MinSeconds": 0.3)");
    Run(R"(local show, hide, asked = prizes.OnShowNext, prizes.OnHide, 0
           local function perhaps()
               local deed = table.remove(deeds or {})
               if deed == 1 then error('oh') end
               if deed == 2 then Object.DestroyNow(items[count]) end
               if deed == 3 then prizes:ForceHide(items[count]) end
               if deed == 4 then ask() end
               if deed == 5 then Object.DestroyNow(items[math.max(count - 1, 1)]) end
           end
           function ask() asked = asked + 1 prizes:AddOne() end
           function left() return asked - count end
           prizes.OnShowNext = function(item) show(item) perhaps() end
           prizes.OnHide = function(item) hide(item) perhaps() end)");
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 2000); round > 0; --round) {
        if (random() % 4 == 0)
            Run("deeds = {" + ToText(static_cast<int>(random() % 8)) + ", " + ToText(static_cast<int>(random() % 8)) + "}");
        if (random() % 3 == 0)
            Run("ask()");
        Loop.Run(static_cast<int>(random() % 5));
        ASSERT_LE(std::ranges::count(Standing("prizes"), ' '), 3);
        if (round % 100 == 0) {
            Run("deeds = nil");
            Wait(10);
            ASSERT_EQ(Run("return left()"), "0") << round;
            ASSERT_EQ(Standing("prizes"), "") << round;
            Heard();
        }
    }
    EXPECT_EQ(ObjectTable::KeptDestroyed(), std::vector<std::string>());
}
