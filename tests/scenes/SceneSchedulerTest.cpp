/*
 * Changes scenes from Lua through SceneSchedulerNative and checks what is loaded, hidden, active
 * and reported afterwards. A test starts a change with Run, lets frames pass with Loop.Run,
 * RunUntil or Finish, and then reads what the change's functions left in the Lua table Heard.
 * GameWithScenes builds the scene packs and registers three sets; the fixtures derived from it
 * take away the loading screen or shrink the memory. Later tests call changes off after a given
 * number of frames, or let seeded random scripts interfere. The scheduler refuses a change while
 * another is running, so a test has to finish one before it asks for the next.
 */
#include "client/scenes/SceneSchedulerCore.h"
#include "client/scenes/SceneSchedulerNative.h"
#include "client/ui/boxes/UI_FadeInOut_Manager.h"
#include "client/assets/packs/AssetBundleModule.h"
#include "engine/audio/AudioClip.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Rendering.h"
#include "engine/object/Scenes.h"
#include "engine/picture/Picture.h"
#include "tests/Fuzz.h"
#include "tests/assets/packs/GameWithPacks.h"
#include "tests/audio/Sounds.h"
#include "tests/draw/Shapes.h"

#include <random>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Each scene has a pack of its own. The scheduler's set 1 is the town with the sky, set 2 the cave with the sky, set 3 the lake.
class GameWithScenes : public GameWithPacks {
protected:
    using Files = std::map<std::string, std::string>;

    // The keys are paths inside packs and the values are what the files contain. A test that
    // passes its own files loses the default loading panel unless it lists the panel again.
    explicit GameWithScenes(Files files = {{"loading/UI_Loading_Panel.lua", "return Object 'UI_Loading_Panel' {RectTransform}"}},
                            int memoryMegabytes = 4096)
        : GameWithPacks(WithScenes(std::move(files)), memoryMegabytes) {
        // The Lua table Heard collects the order of calls: heard('x') makes a function that
        // appends 'x'. A change started with go appends 'loaded' and 'finished', and waits for a
        // check if it is given one.
        Run(R"(
            Scenes, Heard = SceneSchedulerNative, {}
            function heard(what) return function() Heard[#Heard + 1] = what end end
            function addScenes()
                Scenes.AddScene(1, 'Town') Scenes.AddScene(1, 'Sky') Scenes.SetMainScene(1, 'Town')
                Scenes.AddScene(2, 'Cave') Scenes.AddScene(2, 'Sky') Scenes.SetMainScene(2, 'Cave')
                Scenes.AddScene(3, 'Lake') Scenes.SetMainScene(3, 'Lake')
            end
            function go(alias, check, weight) Scenes.Goto(alias, heard('loaded'), heard('finished'), check, weight or 0) end
            addScenes())");
    }

    static Files WithScenes(Files files) {
        files["screens/UI_FadeInOut_Panel.lua"] = R"(return Object 'UI_FadeInOut_Panel' {
            RectTransform, UI_FadeInOut_Update {m_Image_Black = 'Black'}, Object 'Black' {Image}})";
        // The Inn is inactive from the start, which lets a test tell an object's own state from
        // the hiding of its whole scene.
        files["scenes/Town.lua"] =
            "return {Object 'Market' {Object 'Well', Object 'Inn' {Active = false}}, Object 'UICanvas', Object 'GameManager'}";
        files["scenes/Cave.lua"] = "return {Object 'Bats'}";
        files["scenes/Sky.lua"] = "return {Object 'Sun'}";
        files["scenes/Lake.lua"] = "return {Object 'Fish'}";
        return files;
    }

    // Reading empties the list, so a second call returns just what was called since the first.
    std::string Heard() { return Run("local heard = table.concat(Heard, ' ') Heard = {} return heard"); }
    // This waits for the change, not for the screen over it: the loading panel or a fade can still
    // be there for some frames afterwards.
    void Finish() {
        RunUntil([] { return !SceneSchedulerNative::IsBusy(); });
    }
    // The result also contains whatever was heard before and not yet read.
    std::string Go(int alias) {
        Run("go(" + std::to_string(alias) + ")");
        Finish();
        return Heard();
    }

    // The names of all loaded scenes but the three that are skipped here, oldest first. Hidden scenes are in brackets.
    static std::string Shown() {
        std::string names;
        for (const auto& scene : Scenes::Loaded()) {
            if (scene->Name() == "" || scene->Name() == "Scenes_Login" || scene->Name() == "_TEMPSCENE_")
                continue;
            // The first root stands for the whole scene, and a scene without roots counts as
            // shown. After a change from set 1 to set 2 the result is "(Town) Sky Cave".
            const bool isHidden = !scene->Roots().empty() && !scene->Roots().front()->IsActive();
            names += (names.empty() ? "" : " ") + (isHidden ? "(" + scene->Name() + ")" : scene->Name());
        }
        return names;
    }
    static std::string ActiveScene() { return Scenes::Active()->Name(); }
};

}  // namespace

TEST_F(GameWithScenes, ChangeBehindTheLoadingScreen) {
    // The check adds itself to the list before it counts. The calls are check, loaded, check,
    // check, check, and the last of them makes five entries, so 5 > 4 lets the change finish. The
    // weight 0.25 is the check's share of the progress.
    Run("go(1, function(unused) Heard[#Heard + 1] = 'check' return #Heard > 4 end, 0.25)");
    EXPECT_EQ(Run("return Scenes.IsBusy()"), "True");
    RunUntil([] { return SceneObject::Find("UI_Loading_Panel") != nullptr; });
    EXPECT_EQ(ActiveScene(), "Loading");
    // Three entries mean check, loaded, check: loading is over, but the check still says no. The
    // new scenes are therefore loaded and hidden, behind the scene Loading.
    RunUntil([this] { return Run("return #Heard") == "3"; });
    EXPECT_EQ(Shown(), "Loading (Town) (Sky)");
    // Loading has filled its share of 0.75, and the check has moved through 1/31 of its 0.25,
    // which is about 0.008. Together that is about 0.758.
    EXPECT_NEAR(SceneSchedulerNative::GetLoadProgress(), 0.75 + 0.25 * (1 - 30 / 31.0), 1e-6);
    // Another change that is asked for meanwhile is refused, and doesn't disturb this one.
    Run("Scenes.Goto(2, heard('wrong'), heard('wrong'), heard('wrong'), 1)");
    Finish();
    EXPECT_EQ(Heard(), "check loaded check check check finished");
    EXPECT_EQ(Shown(), "Town Sky");
    EXPECT_EQ(ActiveScene(), "Town");
    EXPECT_TRUE(SceneObject::Find("UI_Loading_Panel")) << "nothing has found its place yet";
    EXPECT_FALSE(SceneSchedulerNative::IsInLoading());
    EXPECT_THAT(OpenPacks(), ElementsAre("loading", "sky", "town"));
    // The panel outlasts the change by one frame, which covers the moment in which the new objects
    // take their places.
    Loop.Run();
    EXPECT_FALSE(SceneObject::Find("UI_Loading_Panel"));
    // The scene's UICanvas and GameManager are left out: the game has them already.
    EXPECT_EQ(Scenes::Find("Town")->Roots().size(), 1u);

    // Set 1 is shown already, so neither function is called.
    EXPECT_EQ(Go(1), "");
    EXPECT_EQ(Go(2), "loaded finished");
    // The town is hidden, not unloaded, which makes the way back quick. The sky belongs to both
    // sets and stays visible, in its old place in the list.
    EXPECT_EQ(Shown(), "(Town) Sky Cave");
    EXPECT_EQ(ActiveScene(), "Cave");
    // Scenes.Find also reaches into hidden scenes, with or without a leading slash.
    EXPECT_EQ(Run("return tostring(Scenes.Find('/Market/Well') ~= nil) .. tostring(Scenes.Find('Market').IsActive)"), "truefalse");
    EXPECT_THAT(Errors(), IsEmpty());
    // Both lookups give nil, but just the one with a path of several names is reported as an
    // error.
    EXPECT_EQ(Run("return Scenes.Find('Market/Mill') == nil and Scenes.Find('Mill') == nil"), "True");
    EXPECT_THAT(Errors(), ElementsAre("[SceneSchedulerNative.Find]no this gameObject:Market/Mill"));

    // With nothing to load, the change is over at once. Objects that were inactive inside the scene stay inactive.
    Run("go(1)");
    EXPECT_EQ(Heard(), "loaded finished");
    EXPECT_EQ(Shown(), "Town Sky (Cave)");
    EXPECT_EQ(Run("return tostring(Scenes.Find('Market/Inn').IsActive)"), "false");

    // A change that begins right after another one has a loading screen, too.
    Run("Scenes.ClearScene(2)");
    // Go returns while the loading panel of this change still waits for its last frame. The next
    // change begins in that gap, and the removal of the old panel must not leave it without one.
    Go(3);
    Run("go(2)");
    Loop.Run(2);
    EXPECT_TRUE(SceneObject::Find("UI_Loading_Panel"));
    Finish();
    Loop.Run();
    EXPECT_FALSE(SceneObject::Find("UI_Loading_Panel"));
}

TEST_F(GameWithScenes, WhatOutlivesItsSceneStaysSeenWithoutIt) {
    Go(1);
    // The sun leaves the sky's scene with this call, so hiding the sky no longer touches it. The
    // market stays in the hidden town, and SceneObject::Find passes over inactive objects.
    Run("SceneObject.Find('Sun'):KeepAcrossLoads()");
    Go(3);
    EXPECT_TRUE(SceneObject::Find("Sun"));
    EXPECT_FALSE(SceneObject::Find("Market"));
}

TEST_F(GameWithScenes, WhatIsWrongIsSaidAndStopsNothing) {
    // Six scenes or changes are asked for and four are refused. Alias 0 and a missing or empty
    // name are invalid, while a negative alias is fine. The scene 'Nowhere' is accepted here and
    // fails when it is loaded. A nil name is printed as nothing, so two of the messages are alike.
    Run(R"(Scenes.AddScene(0, 'Town') Scenes.AddScene(4, nil) Scenes.AddScene(4, '') Scenes.AddScene(5, 'Nowhere') go(9)
           Scenes.AddScene(-6, 'Lake'))");
    EXPECT_THAT(
        Errors(), ElementsAre("[SceneLoad] Invalid argument to add scene. alias=0, sceneName=Town",
                              "[SceneLoad] Invalid argument to add scene. alias=4, sceneName=",
                              "[SceneLoad] Invalid argument to add scene. alias=4, sceneName=", "[SceneLoad] to-scene(9) is undefined"));
    EXPECT_EQ(Run("return Scenes.IsBusy()"), "False");
    EXPECT_EQ(Run("Scenes.SetMainScene(1, nil) return Scenes.Find(nil) == nil and Scenes.Find('') == nil"), "True");
    // Run returns the message of an error that the script raises, so a call with wrong arguments
    // can be compared like a result.
    EXPECT_EQ(Run("Scenes.ClearScene(1, 2)"), "invalid arguments to method: SceneSchedulerNative.ClearScene");

    EXPECT_EQ(Go(5), "loaded finished");  // scripts wait for both calls, even without the scene
    EXPECT_THAT(Errors(), testing::Contains(HasSubstr("Nowhere")));
    // An error in any of the three functions is reported and the change goes on. A check that
    // fails must not keep the scheduler busy for good, or Finish would not return.
    Run("Scenes.Goto(1, function() error('early') end, function() error('late') end, function() error('check') end, 0)");
    Finish();
    EXPECT_THAT(Errors(), testing::IsSupersetOf({HasSubstr("check"), HasSubstr("early"), HasSubstr("late")}));
    EXPECT_EQ(Shown(), "Town Sky");
    // Without a main scene the lake is still loaded and shown, and both functions are called. The
    // error is all that differs.
    EXPECT_EQ(Go(-6), "loaded finished");  // has no main scene
    EXPECT_THAT(Errors(), ElementsAre(HasSubstr("no main scene")));
    EXPECT_EQ(Shown(), "(Town) (Sky) Lake");
    EXPECT_EQ(Go(2), "loaded finished");
    EXPECT_THAT(Errors(), IsEmpty());
}

class GameWithoutLoadingScreen : public GameWithScenes {
protected:
    // The empty map replaces the default loading panel. WithScenes still adds the panel for fades,
    // so these changes can fade.
    GameWithoutLoadingScreen() : GameWithScenes(Files()) {}
};

TEST_F(GameWithoutLoadingScreen, ChangesWithoutIt) {
    EXPECT_EQ(Go(1), "loaded finished");
    // The missing panel is reported, but the change is complete all the same.
    EXPECT_THAT(Errors(), testing::Contains(HasSubstr("UI_Loading_Panel")));
    EXPECT_EQ(Shown(), "Town Sky");
    EXPECT_EQ(Go(2), "loaded finished");
}

TEST_F(GameWithoutLoadingScreen, SaysSoWhenNoCameraShowsThePlace) {
    const auto isSaid = testing::Contains(testing::Field(&Log::Entry::Text, HasSubstr("No main camera shows Scene")));
    Go(1);
    EXPECT_THAT(Logged, isSaid);
    SceneObject::Create("Eye")->AddComponent<Camera>()->SetMain(true);
    // The message from the first change is still in the log and would be found again.
    Logged.clear();
    Go(2);
    EXPECT_THAT(Logged, testing::Not(isSaid));
}

TEST_F(GameWithoutLoadingScreen, LoadedScenesFade) {
    // Both sets are loaded beforehand, so the changes below have nothing to load and what takes
    // time is the fade.
    Go(1), Go(2);
    Run("Scenes.SetNeedLoading(true, true) Scenes.SetFadeDuration(2)");
    Run("go(1)");
    // The scenes are exchanged in the dark. Until then the old ones stay in view and no function
    // is called.
    Loop.Run(3);
    EXPECT_EQ(Heard(), "") << "it is not dark yet";
    EXPECT_EQ(Shown(), "(Town) Sky Cave");
    Finish();
    EXPECT_EQ(Heard(), "loaded finished");
    EXPECT_EQ(Shown(), "Town Sky (Cave)");
    // The scheduler is free as soon as the scenes are exchanged, while the picture still fades in.
    EXPECT_TRUE(UI_FadeInOut_Manager::IsExist());
    // The next change begins while the picture still fades in.
    Run("go(2) At = 2");
    Finish();
    Loop.Run(8);
    EXPECT_FALSE(UI_FadeInOut_Manager::IsExist());
    // The fade takes no longer while the game is paused or slow, also when that ends in the middle of the fade.
    for (const auto& [scale, pause] : {std::pair(0.0f, 100), {0.0f, 3}, {0.01f, 100}}) {
        Clock::SetTimeScale(scale);
        // The Lua variable At holds the set that is shown, and 3 - At is the other one: 1 becomes
        // 2, and 2 becomes 1.
        Run("Scenes.Goto(3 - At, nil, nil, nil, 0) At = 3 - At");
        // The loop waits for the change and for the fade-in after it. Both together have to be
        // over within 13 frames.
        for (int frame = 0; SceneSchedulerNative::IsBusy() || UI_FadeInOut_Manager::IsExist(); ++frame) {
            ASSERT_LT(frame, 13);
            if (frame == pause)
                Clock::SetTimeScale(1);
            Loop.Run();
        }
        EXPECT_EQ(Shown(), Run("return At") == "1" ? "Town Sky (Cave)" : "(Town) Sky Cave");
    }
    // When the game runs ten times as fast, the fade takes as long as ever.
    Clock::SetTimeScale(10);
    // At scale 10, a fade in game time would be dark within these three frames and the scenes
    // would have changed already.
    const std::string before = Shown();
    Run("go(3 - At) At = 3 - At");
    Loop.Run(3);
    EXPECT_EQ(Shown(), before) << "it is not dark yet";
    Finish();
    EXPECT_NE(Shown(), before);
    Clock::SetTimeScale(1);
    // In Lua, 0/0 is not a number and 1/0 is infinite. A fade that counted with either would not
    // end.
    for (const char* const seconds : {"0/0", "1/0", "-1"}) {  // not a valid time: no fade
        Run(std::string("Scenes.SetFadeDuration(") + seconds + ") Scenes.Goto(3 - At, nil, nil, nil, 0) At = 3 - At");
        Loop.Run(5);
        EXPECT_FALSE(SceneSchedulerNative::IsBusy()) << seconds;
    }
    Run("Scenes.SetFadeDuration(2)");
    // A script may begin a fade of its own while the panel's pack is loading.
    ChangeScenesForLong();
    Run("go(3 - At) At = 3 - At UI_FadeInOut_Manager.GetInst():FadeIn(2, nil, nil)");
    Loop.Run(8);
    EXPECT_FALSE(SceneSchedulerNative::IsBusy());
    // Clearing all scenes leaves no fade over the game.
    Run("go(1)");
    // Two frames are enough for the fade to be under way and too few for it to be dark.
    Loop.Run(2);
    Run("Scenes.ClearScene()");
    Loop.Run(2);
    EXPECT_FALSE(UI_FadeInOut_Manager::IsExist());
}

// Whether a change collects memory depends on what scripts have asked for, on how long ago memory was collected, and on the GCMode, which
// is set by how much memory the phone has.
TEST_F(GameWithScenes, CollectMemoryWhenAskedTo) {
    // The flag is read before each frame and remembered, because it describes the change in
    // progress and may be down again at the end. A change that is over at once runs no frame and
    // gives false.
    const auto collects = [&](int alias) {
        bool did = false;
        SceneSchedulerNative::Goto(alias, {}, {}, {}, 0);
        while (SceneSchedulerNative::IsBusy()) {
            did |= AssetBundleModule::IsGCInThisLoading;
            Loop.Run();
        }
        return did;
    };
    Go(1), Go(2);
    using enum SceneSchedulerGCMode;
    EXPECT_EQ(SceneSchedulerNative::GCMode, TIME_INTERVAL);
    // In mode ALWAYS either wish is enough. ON_CHANGE_SCENE listens to NextGotoGC alone.
    // TIME_INTERVAL needs that wish too, and enough time since the last collection: 599 seconds
    // are too few, 700 are enough.
    struct {
        SceneSchedulerGCMode Mode;
        bool IsForced, IsAsked;
        float SecondsSince;
        bool Collects;
    } const cases[] = {
        {ALWAYS, true, false, 0, true},           {ALWAYS, false, true, 0, true},          {ALWAYS, false, false, 0, false},
        {ON_CHANGE_SCENE, true, false, 0, false}, {ON_CHANGE_SCENE, false, true, 0, true}, {TIME_INTERVAL, true, true, 599, false},
        {TIME_INTERVAL, true, false, 700, false}, {TIME_INTERVAL, false, true, 700, true},
    };
    int alias = 2;
    for (const auto& one : cases) {
        SceneSchedulerNative::GCMode = one.Mode;
        // Setting the time anew keeps a collection in one case from deciding the next.
        SceneSchedulerNative::LastGCTime = Clock::RealTime() - one.SecondsSince;
        Run(std::string("Scenes.SetForceGC(") + (one.IsForced ? "true)" : "false)") + (one.IsAsked ? " Scenes.NextGotoGC()" : ""));
        // The target has to differ from the set that is shown, since going to the same set does
        // nothing.
        alias = 3 - alias;
        EXPECT_EQ(collects(alias), one.Collects) << static_cast<int>(one.Mode) << one.IsForced << one.IsAsked << one.SecondsSince;
        // The wish is used up even by a change that didn't collect, as in the case with 599
        // seconds.
        EXPECT_FALSE(SceneSchedulerNative::NextGotoGCFlag) << "it was for that one only";
        EXPECT_EQ(Shown(), alias == 1 ? "Town Sky (Cave)" : "(Town) Sky Cave");
    }
}

// A shape that is always inactive. So it is only drawn by Rendering::DrawAhead, which prepares the graphics device for what will be shown.
struct Boat final : Shape {
    // The count is kept for all boats and isn't reset, so the second half of the test compares it
    // with an earlier value.
    static inline int Drawings = 0;
    void OnCreated() override { GetSceneObject().SetActive(false); }
    void Draw(Brush&) override { ++Drawings; }
    static const Class<Boat> s_Class;
};
const Class<Boat> Boat::s_Class("Boat", [](Builder<Boat>& c) { c.Base<Shape>(); });

TEST_F(GameWithScenes, ComeIntoViewWhenTheDeviceKnowsTheirLooks) {
    Rendering::SavePictureOf(1'000'000, "");  // without a picture to save, nothing would be prepared
    SceneObject::Create("Eye")->AddComponent<Camera>();
    // The function for 'loaded' runs before the change is finished, so there is still time to
    // prepare the boat's looks.
    Run("Scenes.Goto(3, function() SceneObject('Boat'):AddComponent(Boat) end, nil, nil, 0)");
    Finish();
    EXPECT_GT(Boat::Drawings, 0);

    // After a change was called off, nothing more is prepared.
    Run("go(1)");
    // The change has to be under way, or ClearScene would have nothing to call off.
    RunUntil([] { return SceneSchedulerNative::IsInLoading(); });
    Run("Scenes.ClearScene()");
    const int drawings = Boat::Drawings;
    Run("SceneObject('Boat'):AddComponent(Boat)");
    Loop.Run(3);
    EXPECT_EQ(Boat::Drawings, drawings);
}

TEST_F(GameWithScenes, ClearedAtAnyMomentLeaveNothing) {
    // Each round stops the change one frame later than the one before, from the moment it is asked
    // for to 15 frames on.
    for (int frames = 0; frames < 16; ++frames) {
        SCOPED_TRACE(frames);
        Run("addScenes() go(1)");
        Loop.Run(frames);
        // This has to be asked before clearing, which ends the change either way. A change that
        // was called off calls neither function, then or later.
        const bool isDone = !SceneSchedulerNative::IsBusy();
        Run("Scenes.ClearScene()");
        EXPECT_EQ(Heard(), isDone ? "loaded finished" : Run("return ''"));
        // The next change begins at once, and needs one of the same scenes, the sky.
        Run("addScenes() go(2)");
        Finish();
        EXPECT_EQ(Heard(), "loaded finished");
        // Nothing of the first change is left, so the order is that of set 2 alone. A sky that had
        // survived from set 1 would come before the cave.
        EXPECT_EQ(Shown(), "Cave Sky");
        EXPECT_EQ(ActiveScene(), "Cave");
        Loop.Run();
        EXPECT_FALSE(SceneObject::Find("UI_Loading_Panel"));
        Run("Scenes.ClearScene()");
        ChangeScenesForLong();
        EXPECT_EQ(Shown(), "");
        EXPECT_THAT(OpenPacks(), IsEmpty());
        EXPECT_THAT(Errors(), IsEmpty());
    }
}

// Scripts do anything at any time, also from the functions that a change calls.
TEST_F(GameWithScenes, AreRightWhateverScriptsDo) {
    // The same seed gives the same run, so the round and seed in a failure message are enough to
    // repeat it.
    const int seed = FuzzSetting("OMNI_FUZZ_SEED", 1), rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 30);
    std::mt19937 random(static_cast<unsigned>(seed));
    // The result lies between 0 and count - 1, and count must not be 0. Lua and C++ draw from the
    // same generator, so the order of their calls is part of what the seed repeats.
    const auto below = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    State->Globals().Set("below", Callback<int(int)>(nullptr, below));
    // Half of the calls start a change and the rest take one of the other steps. Functions called
    // by a change do something themselves one time in four, nested at most three deep. Alias 4 is
    // cleared and preloaded too, though addScenes doesn't define it. The pcall catches errors
    // raised directly, while those from functions called in a later frame end up in Errors().
    Run(R"(
        local function anything(depth)
            local steps = {
                function() Scenes.ClearScene() addScenes() end,
                function() Scenes.ClearScene(1 + below(4)) end,
                function() Scenes.AddScene(1 + below(3), ({'Town', 'Cave', 'Sky', 'Lake'})[1 + below(4)]) end,
                function() Scenes.SetPreloadScene(1 + below(4)) end,
                function() Scenes.SetNeedLoading(below(2) == 0, below(2) == 0) end,
                function() Scenes.NextGotoGC() Scenes.SetForceGC(below(2) == 0) end,
                function() error('on purpose') end,
            }
            local function sometimes() if below(4) == 0 and depth < 3 then anything(depth + 1) end end
            local function go()
                Scenes.Goto(1 + below(3), sometimes, sometimes, below(2) == 0 and function() sometimes() return below(3) == 0 end or nil, below(2))
            end
            if below(2) == 0 then go() else steps[1 + below(#steps)]() end
        end
        function Anything() pcall(anything, 0) end)");
    for (int round = 0; round < rounds; ++round) {
        for (int step = 0; step < 50; ++step) {
            Run("Anything()");
            // Three times in four, 0 to 2 frames pass, so the next step meets an unfinished
            // change. Otherwise 20 frames give it time to get further.
            Loop.Run(below(4) ? below(3) : 20);
        }
        Finish();
        // Whatever was before, a fresh start works.
        Run("Heard = {} Scenes.ClearScene() addScenes() Scenes.SetNeedLoading(true, false) go(2)");
        Finish();
        Loop.Run(30);
        ASSERT_EQ(Heard(), "loaded finished") << "in round " << round << ", seed " << seed;
        ASSERT_EQ(Shown(), "Cave Sky") << "in round " << round << ", seed " << seed;
        ASSERT_FALSE(SceneObject::Find("UI_Loading_Panel")) << "in round " << round << ", seed " << seed;
        Run("Scenes.ClearScene()");
        ChangeScenesForLong();
        ASSERT_THAT(OpenPacks(), IsEmpty()) << "in round " << round << ", seed " << seed;
        Run("addScenes()");
    }
    // Random steps provoke errors, but no others than these three kinds may come up.
    for (const std::string& error : Errors())
        EXPECT_THAT(error, testing::AnyOf(HasSubstr("on purpose"), HasSubstr("doesn't come"), HasSubstr("doesn't fade")));
}

std::string Dot() { return Picture::EncodePng(1, 1, std::array{Color32{255, 0, 0, 255}}); }

// A phone with 2 GB of memory: whenever scripts ask for it, a change of scenes collects unused memory.
class SmallPhoneWithScenes : public GameWithScenes {
protected:
    // The panel in the pack toys shows a picture from the pack icons, so it depends on a pack that
    // scripts also use directly. The columns of the JSON belong together by position: picture 1 is
    // Red, 2 is Blue, and 3 is Dot, from toys.
    SmallPhoneWithScenes()
        : GameWithScenes(
              {{"loading/UI_Loading_Panel.lua", "return Object 'UI_Loading_Panel' {RectTransform}"},
               {"toys/Dot.png", Dot()},
               {"toys/Ball.lua", "return Object 'Ball' {RectTransform, Image {Sprite = 'toys/Dot'}}"},
               {"toys/UI_Toys_Panel.lua", "return Object 'UI_Toys_Panel' {RectTransform, Image {Sprite = 'icons/Red'}}"},
               {"icons/Red.png", Dot()},
               {"icons/Blue.png", Dot()},
               {"music/March.wav", ToneFile(0.1)},
               {"lua/Config/client/ABFileConfigIcon.json",
                R"({"id": [1, 2, 3], "ab_name": ["icons", "icons", "toys"], "asset_name": ["Red", "Blue", "Dot"]})"}},
              2048) {}
};

// Scripts load anything at any time, also in the functions that a change calls, while memory is collected by them or by the change.
TEST_F(SmallPhoneWithScenes, LosesNothingThatScriptsLoadWhileMemoryIsCollected) {
    const int seed = FuzzSetting("OMNI_FUZZ_SEED", 1), rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 30);
    std::mt19937 random(static_cast<unsigned>(seed));
    State->Globals().Set(
        "below", Callback<int(int)>(nullptr, [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }));
    State->Globals().Set("loadMusic", Callback<void(Callback<void(AudioClip*)>)>(
                                          nullptr, [this](const Callback<void(AudioClip*)>& heard) { Packs().LoadBGM("March", heard); }));
    // Each load adds one to awaited and its answer takes one away, and an answer that is nil or
    // destroyed is noted as lost. A picture remembers how many changes of place there had been
    // when it was asked for, and has to keep its sprite while that number stays the same. The
    // number grows just when the scheduler is free and the target is new, since other calls change
    // nothing. One panel at most is open or awaited, so panel refers to the one whose picture
    // Lost() looks at.
    Run(R"(
        local Res, Util, Panels = VantorFramework.ResourceManager, VantorFramework.Util, VantorFramework.PanelManager
        local awaited, lost, place, changes, panel, isPanelAwaited, pictures = 0, {}, 0, 0, nil, false, {}

        local function expect(what, take)
            awaited = awaited + 1
            return function(thing)
                awaited = awaited - 1
                if thing and not thing:__eq(nil) then take(thing) else lost[#lost + 1] = what end
            end
        end
        local function ignore() end
        -- A picture stays until the player leaves the place for which it was loaded.
        local function showPicture()
            local image, change = SceneObject('Picture'):AddComponent(Image), changes
            image.SceneObject:KeepAcrossLoads()
            UITools.LoadSpriteAsync(1, 1 + below(3), expect('picture', function(sprite)
                image.Sprite = sprite
                pictures[image] = change
            end))
        end
        local function openPanel()
            if panel or isPanelAwaited then return end
            isPanelAwaited = true
            local ready = expect('panel', function(new) panel, isPanelAwaited = new, false end)
            Panels.CreatePanel('UI_Toys_Panel', function(self, new) ready(new) end, {})
        end
        local function closePanel()
            if panel then Panels.ClosePanelUI(panel) panel = nil end
        end

        local anything
        local function sometimes() for _ = 1, below(4) do anything() end end
        local function go()
            local to = 1 + below(3)
            if to ~= place and not Scenes.IsBusy() then place, changes = to, changes + 1 end
            if below(2) == 0 then Scenes.NextGotoGC() end
            Scenes.Goto(to, sometimes, sometimes, below(2) == 0 and function() sometimes() return below(3) == 0 end or nil, 0.5)
        end
        local steps = {
            function() Res.LoadPrefabAsync('Ball', expect('template', function(ball) SceneObject.Copy(ball) Res.ReleaseResource('Ball') end)) end,
            function() loadMusic(expect('music', ignore)) end,
            showPicture, openPanel, closePanel, Util.ClearMemory, go,
        }
        function anything() steps[1 + below(#steps)]() end
        Anything = anything

        function Lost()
            if awaited ~= 0 then lost[#lost + 1] = awaited .. ' that never came' end
            if panel and not panel:GetComponent(Image).Sprite then lost[#lost + 1] = 'picture of the panel' end
            for image, change in pairs(pictures) do
                if change == changes and not image.Sprite then lost[#lost + 1] = 'picture that was shown' end
            end
            return table.concat(lost, ', ')
        end)");
    for (int round = 0; round < rounds; ++round) {
        for (int step = 0; step < 50; ++step) {
            // There is no pcall here: an error raised by a step comes back as text and fails the
            // test.
            ASSERT_EQ(Run("Anything()"), "");
            Loop.Run(static_cast<int>(random() % 3));
        }
        Finish();
        // Loads can outlast the change. Lost() counts an answer that is still on its way as one
        // that never came, so both have to be finished first.
        FinishLoads();
        ASSERT_EQ(Run("return Lost()"), "") << "in round " << round << ", seed " << seed;
    }
    EXPECT_THAT(Errors(), IsEmpty());
}
