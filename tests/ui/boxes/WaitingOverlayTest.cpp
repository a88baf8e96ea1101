#include "client/ui/boxes/UI_Waiting_Panel_Manager.h"
#include "engine/object/Class.h"
#include "tests/Fuzz.h"
#include "tests/assets/packs/GameWithPacks.h"

#include <array>
#include <random>

using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// A frame lasts 0.5 seconds, as long as the overlay usually waits before it is seen.
class WaitingOverlay : public GameWithPacks {
protected:
    // Shown looks up the object names of this panel, so both have to change together. The event
    // list keeps the last seven letters of a name and the flag, which gives entries like "Visible
    // true".
    WaitingOverlay()
        : GameWithPacks({{"screens/UI_NetConnecting_Panel.lua", R"(return Object "UI_NetConnecting_Panel" {
              RectTransform, FloatDelayCtrl, Object "Button_Recover", Object "Image_BG" {Object "Image" {Object "Text"}}})"}}) {
        Run(R"(
            Net, Normal, Heard = FloatType.NETCONNECTING, FloatType.NORMALWAITTING, {}
            EventManager = {OnGlobalEvent = function(name, visible) Heard[#Heard + 1] = name:sub(-7) .. ' ' .. tostring(visible) end}
            overlay = UI_Waiting_Panel_Manager.GetInstance()
        )");
    }

    // Returns what there is after this many frames: "nothing"; "block", when nothing is seen yet, but what lies below can't be touched;
    // "overlay"; or "words", an overlay with a text.
    std::string Shown(int frames) {
        // The frames run first, so Shown(0) tells the state right after a script, and Shown(2) the
        // state one second later.
        Loop.Run(frames);
        const SceneObject* const panel = SceneObject::Find("UI_NetConnecting_Panel");  // finds active ones only
        if (!panel)
            return "nothing";
        // The button has to be active whenever the panel is found, also while the picture is still
        // hidden.
        EXPECT_TRUE(panel->FindChild("Button_Recover")->IsActive());
        const SceneObject* const words = panel->FindChild("Image_BG/Image/Text");
        // The text can be off while the picture around it is on, so the innermost object is asked
        // first.
        return words->IsActiveInHierarchy() ? "words" : words->Parent()->IsActiveInHierarchy() ? "overlay" : "block";
    }
    std::string Heard() { return Run("local heard = table.concat(Heard, ', ') Heard = {} return heard"); }
};

}  // namespace

TEST_F(WaitingOverlay, StaysUntilTheLastWaitIsOver) {
    Run("overlay:ShowUI(Net) overlay:ShowUI(Normal) overlay:HideUI(Normal)");
    EXPECT_EQ(Shown(0), "nothing") << "as long as its panel is loading";
    FinishLoads();
    EXPECT_EQ(Shown(2), "words");
    Run("overlay:ShowUI(Net) overlay:HideUI(Net)");  // the wait from before is still open
    EXPECT_EQ(Shown(2), "words");
    // The list is emptied here so that the first row of the table begins without events.
    Run("overlay:HideUI(Net) Heard = {}");
    EXPECT_EQ(Shown(1), "nothing");
    // The rows share one overlay and begin with the waits that earlier rows left open, so a row
    // can't be moved or removed alone. AtOnce is read before a frame runs, Then after two, and
    // Heard covers both. With the delay of 1.4 seconds, two frames are 1.0 second, which still
    // gives "block". The empty step after it brings the time to 2.0, and the overlay is seen.
    const struct {
        const char *Step, *AtOnce, *Then, *Heard;
    } cases[] = {
        {"overlay:ShowUI(Net)", "block", "words", "Visible true"},
        {"overlay:ShowUI(Net) overlay:HideUI(Net)", "words", "words", "Visible true"},
        {"overlay:HideUI(Net)", "nothing", "nothing", "Visible false"},
        {"overlay:ShowUI(Net) overlay:HideUI(Net)", "nothing", "nothing", "Visible false"},  // too short to be seen
        // A wait for the game servers, Net, counts more than others, and shows words.
        {"overlay:ShowUI(Normal)", "block", "overlay", "Visible true"},
        {"overlay:ShowUI(Net)", "overlay", "words", "Visible true"},
        {"overlay:ShowUI(Normal) overlay:HideUI(Normal)", "words", "words", ""},
        {"overlay:HideUI(Net)", "words", "overlay", "Visible true"},
        {"overlay:HideUI(Normal)", "nothing", "nothing", "Visible false"},
        {"overlay:HideUI(Net) overlay:HideUI(Normal)", "nothing", "nothing", "Visible false, Visible false"},
        // Silent modes show no overlay.
        {"overlay:ShowUI(Net)", "block", "words", "Visible true"},
        {"overlay:SetSilentMode(true)", "nothing", "nothing", "Visible false"},
        {"overlay:ShowUI(Net)", "block", "block", ""},
        {"overlay:SetSilentMode(false)", "block", "words", "Visible true"},
        {"overlay:CheckAndHideFloatUI() overlay:CheckAndHideFloatUI()", "nothing", "nothing", "Visible false"},
        {"overlay:SetForceSilentMode(true) overlay:ShowUI(Normal) overlay:HideUI(Normal)", "nothing", "nothing",
         "Visible false, Visible false"},
        {"overlay:SetForceSilentMode(false)", "block", "words", "Visible true"},
        {"overlay:HideUI(Net)", "nothing", "nothing", "Visible false"},
        {"overlay:ShowUI(FloatType.IntToEnum(7))", "block", "block", ""},
        {"overlay:HideUI(Normal)", "nothing", "nothing", "Visible false"},
        {"overlay:ShowUI(Normal, 1.4)", "block", "block", ""},
        {"", "block", "overlay", "Visible true"},
        {"overlay:HideUI(Normal)", "nothing", "nothing", "Visible false"},
    };
    for (const auto& [step, atOnce, then, heard] : cases) {
        // Run returns the text of a script error, so an empty result means that the step went
        // through.
        EXPECT_EQ(Run(step), "");
        EXPECT_EQ(Shown(0), atOnce) << step;
        EXPECT_EQ(Shown(2), then) << step;
        EXPECT_EQ(Heard(), heard) << step;
    }
    EXPECT_THAT(Run("overlay:ShowUI()"), HasSubstr("invalid arguments to method: UI_Waiting_Panel_Manager.ShowUI"));
    EXPECT_EQ(Run("return overlay._netConnectingState"), "2");
    // The error of the bad ShowUI call came back as the result of Run, so it isn't expected here.
    EXPECT_THAT(Errors(), IsEmpty());
}

// Steps of many callers in any order, with the simple rule that players see the overlay while somebody waits.
TEST_F(WaitingOverlay, IsThereWheneverSomebodyHasWaitedForAWhile) {
    FinishLoads();
    std::mt19937 random(FuzzSetting("OMNI_FUZZ_SEED", 1));
    std::array<int, 2> open{};  // how many waits for Net and for Normal are open
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 300); round; --round) {
        for (unsigned steps = random() % 6; steps; --steps) {
            // The kind is also the index into open: 0 is Net, 1 is Normal.
            const unsigned kind = random() % 2;
            // With no wait of this kind open, the step has to open one, so no count falls below
            // zero. The second number is drawn only when there is a choice, so a change here
            // shifts the rest of the sequence.
            const bool opens = !open[kind] || random() % 2;
            open[kind] += opens ? 1 : -1;
            Run(std::string("overlay:") + (opens ? "ShowUI(" : "HideUI(") + (kind ? "Normal)" : "Net)"));
            Loop.Run(static_cast<int>(random() % 2));
        }
        // Two frames are one second, longer than the usual 0.5, so an open wait must be seen by
        // now. Net goes first: one Net and three Normal waits give "words". A failure ends the
        // test, as later rounds build on the same counts.
        ASSERT_EQ(Shown(2), open[0] ? "words" : open[1] ? "overlay" : "nothing") << round;
    }
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(WaitingOverlay, ScriptsThatHearOfItMayEndIt) {
    FinishLoads();
    // This handler ends the wait from inside the very event that announces the overlay.
    Run("local hear = EventManager.OnGlobalEvent EventManager.OnGlobalEvent = function(_, visible) if visible then overlay:HideUI(Net) end end "
        "overlay:ShowUI(Net)");
    EXPECT_EQ(Shown(3), "nothing");
    Run("overlay:ShowUI(Net)");
    EXPECT_EQ(Shown(0), "block") << "the next one begins like the first";
    Run("overlay:HideUI(Net)");
    // A script that hears of the end may begin the next wait.
    Run("hear = function() end");
    for (const std::string end : {"overlay:HideUI(Net)", "overlay:HideUI(Normal)", "overlay:CheckAndHideFloatUI()"}) {
        // The quiet handler is put back first, so opening this wait sets nothing off. The wait is
        // of the kind that the step ends: Normal for HideUI(Normal), Net for the other two.
        Run("EventManager.OnGlobalEvent = hear overlay:ShowUI(" + std::string(end.find("Normal") != end.npos ? "Normal)" : "Net)"));
        // The handler replaces itself before it calls ShowUI. Otherwise events of the new wait
        // could call it again and open more waits.
        Run("EventManager.OnGlobalEvent = function() EventManager.OnGlobalEvent = hear overlay:ShowUI(Normal) end " + end);
        EXPECT_EQ(Shown(2), "overlay") << end;
        // One HideUI must be enough, so the new wait has been counted once and nothing is left of
        // the ended one.
        Run("overlay:HideUI(Normal)");
        EXPECT_EQ(Shown(0), "nothing") << end;
    }
    Run("EventManager.OnGlobalEvent = function() UI_Waiting_Panel_Manager.GetInstance():ClosedUI() end overlay:ShowUI(Net)");
    EXPECT_EQ(Shown(3), "nothing");
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(WaitingOverlay, ScriptsOfItsPanelMayCloseItAtOnce) {
    FinishLoads();
    // The fixture's overlay is closed first, so GetInstance below has to make another. The Awake
    // function of its panel closes that one before GetInstance has returned.
    Run("overlay:ClosedUI() UI_NetConnecting_Panel = {Awake = function() UI_Waiting_Panel_Manager.GetInstance():ClosedUI() end}");
    const auto overlay = UI_Waiting_Panel_Manager::GetInstance();
    ASSERT_FALSE(UI_Waiting_Panel_Manager::IsExist());
    ASSERT_TRUE(overlay) << "who has asked for it goes on with it";
    overlay->ShowUI(FloatType::NETCONNECTING);
    EXPECT_EQ(Shown(2), "nothing");
}

TEST_F(WaitingOverlay, BeginsAnewOnceItIsClosed) {
    // The panel of the first overlay is still loading.
    EXPECT_EQ(Run("overlay:ClosedUI() new = UI_Waiting_Panel_Manager.GetInstance() return new == overlay"), "False");
    FinishLoads();
    // Closing the old overlay a second time mustn't close the new one, which is used below.
    Run("overlay:ClosedUI() overlay:ShowUI(Net)");  // a script still uses the old overlay
    EXPECT_EQ(Shown(2), "nothing");
    // New makes an overlay beside the one that GetInstance returns, and its waits aren't seen.
    Run("UI_Waiting_Panel_Manager.New():ShowUI(Net)");
    EXPECT_EQ(Shown(2), "nothing");
    Run("UI_Waiting_Panel_Manager.GetInstance():ShowUI(Net)");
    EXPECT_EQ(Shown(2), "words");
    Run("new:ClosedUI()");
    Loop.Run();
    EXPECT_EQ(SceneObject::Find("UI_NetConnecting_Panel"), nullptr);
    EXPECT_THAT(Errors(), IsEmpty());
}
