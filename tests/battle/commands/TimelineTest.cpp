/*
 * Plays skill timelines from small scripts and checks which commands begin, stop, pause or hide at
 * which frame, and what becomes of their effects and sounds. The tests send script text through
 * Run, move time on with Step or Loop.Run, and then compare the notes from Happened and Errors,
 * which hand out what has gathered since they were last asked. Cue is the probe inside the
 * timelines: it writes the notes and, through one shared hook, can throw or run other script code
 * in the middle of a command. The last three tests share one random sequence of steps, first
 * undisturbed, then with throwing commands, then with commands that act on the battle themselves.
 */
#include "client/actors/VantorActorCtrl.h"
#include "client/assets/pools/PoolRoots.h"
#include "client/battle/VantorBattleEngine.h"
#include "client/battle/commands/VantorCmtTimeLineCtrl.h"
#include "engine/audio/AudioSource.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/draw/TrailRenderer.h"
#include "engine/object/Class.h"
#include "engine/object/Scenes.h"
#include "tests/Fuzz.h"
#include "tests/audio/Sounds.h"
#include "tests/battle/commands/GameWithSkills.h"

#include <random>
#include <stdexcept>

using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// A command that notes when Play, Stop, OnPause and Show are called, with the timeline's frame. These functions and Init throw when Fails
// returns true.
class Cue final : public VantorCmtBase {
public:
    // One hook serves all Cues, since scripts create them and a test has no other way to reach
    // them. While it is empty, nothing fails. It may also do work and return false, which lets a
    // test run code inside a command without an exception.
    static inline std::function<bool(std::string_view what)> Fails;

    // Init gets its word "begins" only for the hook. It leaves no note, so lists of what happened
    // start with the first Play.
    void Init(VantorCmtTimeLineCtrl& ctrl) override {
        Tell("begins", [&] { VantorCmtBase::Init(ctrl); });
    }
    void Play() override {
        Tell("plays", [&] { VantorCmtBase::Play(); });
    }
    void Stop(bool immediately) override {
        Tell(immediately ? "breaks off" : "stops", [&] { VantorCmtBase::Stop(immediately); });
    }
    void OnPause(bool pause) override {
        Tell(pause ? "pauses" : "goes on", [&] { VantorCmtBase::OnPause(pause); });
    }
    void Show(bool visible) override {
        // The base class is not called here, so hiding a Cue has no effect except its note.
        Tell(visible ? "shows" : "hides", [] {});
    }

private:
    static const Class<Cue> s_Class;

    // A test can throw before and after the action, and run other code there.
    template <class F> void Tell(std::string_view what, F action) {
        // A note is made of frame, name and word, such as "3 A stops". It is written before the
        // first chance to throw, so a call that fails is noted as well. Without a controller the
        // frame is -1.
        if (what != "begins")
            See(std::to_string(TimeLineCtrl ? TimeLineCtrl->GetCurrentFrame() : -1) + " " + Name() + " " + std::string(what));
        // A throw here leaves the base class's action undone, while a throw after the action
        // leaves it done and still reports failure. The hook therefore runs twice for a call that
        // succeeds, and code placed in it must bear being repeated.
        Fail(what);
        action();
        Fail(what);
    }
    static void Fail(std::string_view what) {
        if (Fails && Fails(what))
            throw std::runtime_error("no luck");
    }
};
// Registers the class under the name by which the scripts below create it, as in Cue {End = 0.1}.
const Class<Cue> Cue::s_Class("Cue", [](Builder<Cue>& c) { c.Base<VantorCmtBase>(); });

// Holds the scripts that all tests play from, and finds the pooled copies behind them, so that a
// test can look at the objects themselves and not only at what scripts return.
class TimelineTest : public GameWithSkills {
protected:
    // Length, LoopStart and LoopEnd count frames, while Start and End are seconds at 30 frames
    // each. The expected notes show how halves are rounded, namely to the even frame: 0.1 is frame
    // 3, 0.25 is 7.5 and becomes 8, and 0.75 is 22.5 and becomes 22. Changing a number here moves
    // the frames that the tests expect.
    TimelineTest()
        : GameWithSkills({
              {"skills/Chorus.lua", R"(return Object "Chorus" {
                  VantorCmtTimeLineCtrl {Length = 40, IsLoop = true, LoopStart = 10, LoopEnd = 20},
                  Object "Early" {Cue {End = 0.25}},
                  Object "Late" {Cue {Start = 0.75}},
                  Object "Point" {Active = false, Cue {Start = 0.5, End = 0.5}},
              })"},
              {"skills/Solo.lua", R"(return Object "Solo" {
                  VantorCmtTimeLineCtrl {Length = 6, CtrlBgmVolume = true}, Object "A" {Cue {End = 0.1}}, Object "B" {Cue {End = 0.1}},
                  Object "C" {Cue {Start = 0.1, End = 5}},
              })"},
              {"skills/Blink.lua", "return Object 'Blink' {VantorCmtTimeLineCtrl {Length = 0}}"},
              {"skills/Silence.lua", "return Object 'Silence' {}"},
              {"skills/Storm.lua", R"(return Object "Storm" {
                  VantorCmtTimeLineCtrl {Length = 30},
                  Object "First" {VantorCmtEffectOnNode {Prefab = "effects/Spark", EffectNode = "HEAD", IsFollow = true, DelayReleaseTime = 0.5}},
                  Object "Cue 1" {Cue {Start = 0.1, End = 0.4}},
                  Object "Cue 2" {Cue {Start = 0.2, End = 0.9}},
                  Object "Last" {VantorCmtEffectOnNode {Prefab = "effects/Spark", EffectTarget = "TARGET", End = 0.5}},
                  Object "Hum" {VantorCmtAudio {Audio = "se/Hum", IsLoop = true, Start = 0.3, End = 2}},
                  Object "Call" {VantorCmtAudio {Audio = "se/Hum", Start = 0.1, End = 0.5}},
                  Object "Way" {VantorCmtMove {OffsetPos = {0, 0, 1}, End = 0.3}},
                  Object "Way back" {VantorCmtReturn {Start = 0.6, End = 0.8}},
                  Object "Turn" {VantorCmtTurnTo {End = 0.3, FirstTime = 0.1}},
                  Object "Spin" {VantorCmtRotate {Start = 0.3, End = 0.6}},
                  Object "Ice" {VantorCmtPauseAnimation {Start = 0.4, End = 0.7}},
                  Object "Shot" {VantorCmtTrack {Prefab = "effects/Spark", TargetNode = "HEAD", Start = 0.1, End = 0.5, DelayReleaseTime = 0.1}},
                  Object "Place" {VantorCmtEffectOnPos {Prefab = "effects/Spark", Start = 0.2, End = 0.4, DelayReleaseTime = 0.2}},
              })"},
              {"skills/Strike.lua", R"(return Object "Strike" {
                  VantorCmtTimeLineCtrl {Length = 60},
                  Object "Stays" {VantorCmtEffectOnNode {Prefab = "effects/Spark", EffectNode = "HEAD", End = 1}},
                  Object "Hangs" {VantorCmtEffectOnNode {
                      Prefab = "effects/Spark", EffectTarget = "TARGET", EffectNode = "HEAD", IsFollow = true, IsResetRot = true,
                      DelayReleaseTime = 1, End = 1,
                  }},
              })"},
              {"effects/Glow.lua", "return Object 'Glow' {ParticleSystem {PlaysAutomatically = false}}"},
              {"skills/Glimmer.lua", R"(return Object "Glimmer" {
                  VantorCmtTimeLineCtrl {Length = 60}, VantorCmtEffectOnNode {Prefab = "effects/Glow", End = 0.1, DelayReleaseTime = 0.5},
              })"},
              {"skills/Late.lua", R"(return Object "Late" {
                  VantorCmtTimeLineCtrl {Length = 60},
                  VantorCmtEffectOnNode {Prefab = "effects/Spark", EffectTarget = "TARGET", EffectNode = "HEAD", IsFollow = true, Start = 0.1},
              })"},
              {"skills/Song.lua", R"(return Object "Song" {
                  VantorCmtTimeLineCtrl {Length = 60},
                  Object "Hum" {VantorCmtAudio {Audio = "se/Hum", IsLoop = true, TimeScaleState = "TRUE", End = 0.5}},
                  Object "Voice" {VantorCmtAudio {Audio = "se/Hum", Voice = "Idle1", PosType = "TARGET", End = 0.5}},
                  Object "Mute" {VantorCmtAudio {Voice = "Idle1"}},
              })"},
              {"skills/Beep.lua", R"(return Object "Beep" {
                  VantorCmtTimeLineCtrl {Length = 60}, Object "Short" {VantorCmtAudio {Audio = "se/Hum", End = 2}},
              })"},
              {"se/Hum.wav", ToneFile(0.5)},
              {"resources/Field.lua", "return {Object 'Grass'}"},
          }) {}
    // The hook outlives the test, but the lambda in it may refer to the test's local variables. It
    // is emptied here, before the base class's destructor runs, so that no command stopped during
    // that cleanup calls it.
    ~TimelineTest() override { Cue::Fails = nullptr; }

    // Returns the name of the pool for the effects of a command in the timeline Strike; empty when there is none.
    std::string PoolOf(const char* command) {
        // An effect command has a pool of its own, named after the prefab and the command's id, so
        // that two commands with the same prefab don't share copies. The id is read from the
        // copies of Strike, so that pool must exist as soon as there are others.
        for (const auto& [name, pool] : Pools.GetPools())
            for (const auto& timeline : Pools.GetPools().find("Strike")->second->GetAllObjects())
                if (name == "Spark" + std::to_string(timeline->FindChild(command)->GetComponent<VantorCmtBase>()->Id()))
                    return name;
        return {};
    }
    // The front copy is the one in use as long as a single Strike plays at a time. The command
    // must have a pool, so ask PoolOf first where that is in doubt.
    SceneObject& EffectOf(const char* command) { return *Pools.GetPools().find(PoolOf(command))->second->GetAllObjects().front(); }
    // Copies keep their place in the pool: 0 is the hero and 1 the foe, in the order in which they
    // were made. A foe that is released and fetched again is the same copy, so the index stays
    // good.
    VantorActorCtrl& Actor(int index) {
        return *Pools.GetPools().find("Hero")->second->GetAllObjects()[index]->GetComponent<VantorActorCtrl>();
    }

    void DoAnything();
};

}  // namespace

TEST_F(TimelineTest, CommandsHaveTheirTurnAndLoopsRepeatIt) {
    Run("play('Chorus')");
    // Playing handles frame 0 at once and leaves the counter at 1. Steps 1 to 20 handle frames 1
    // to 20, then the loop leads back to 10, and steps 21 to 31 handle 10 to 20 once more. Point
    // thus passes frame 15 twice, and the counter stands at 10 again.
    Step(31);
    EXPECT_THAT(Happened(), ElementsAre("0 Early plays", "8 Early stops", "15 Point stops", "15 Point stops"));
    Run("line:StopLoop()");
    // With the loop off, thirty steps handle frames 10 to 39 and leave the counter at 40. That
    // frame is still to come, so the timeline is playing and Done is 0.
    Step(30);
    EXPECT_THAT(Happened(), ElementsAre("15 Point stops", "22 Late plays", "30 Late stops"));
    EXPECT_EQ(Run("return tostring(line:IsPlaying()) .. Done .. line:GetCurrentFrame()"), "true040");
    Step(1);
    // Three values stand in one string: false, the 1 from Done, and 1.3333333730698, which is 40 /
    // 30 seconds held as a float.
    EXPECT_EQ(Run("return tostring(line:IsPlaying()) .. Done .. line.PersistTime"), "false11.3333333730698") << "40 is the last frame";
    EXPECT_EQ(InUse("Chorus"), 0);

    // Played without its intro, and in DUNGEON_MODE, in which the first frame waits for the first tick.
    Run("line = Battle.PlayTimeLine('Chorus', hero.SceneObject, nil, PlayTimeLineMode.DUNGEON_MODE, true)");
    // The counter already stands at LoopStart, but no command has begun. In the default mode, the
    // first notes would be there as soon as the call returns.
    EXPECT_THAT(Happened(), IsEmpty());
    EXPECT_EQ(Run("return line:GetCurrentFrame()"), "10");
    // Three ways to stop come one after another, yet Done only rises from 1 to 2: a timeline that
    // has ended isn't ended again.
    Run("line:Stop() line:Stop(true) Battle.StopAllTimeLine()");
    EXPECT_EQ(Run("return Done"), "2") << "the copy keeps its callback";
    Run("play('Solo', true)");
    // The hiding follows the first frame, so it is noted with frame 1. C is told nothing, because
    // it begins at frame 3 and only commands under way hear of it.
    EXPECT_THAT(Happened(), ElementsAre("0 A plays", "0 B plays", "1 A hides", "1 B hides"));
    Run("Done = 0 play('Blink')");
    // A timeline of length 0 ends on a later tick and not inside the call that plays it, so the
    // caller can still set its callback. The hidden Solo from above is still running and adds
    // nothing to Done yet.
    Loop.Run(2);
    EXPECT_EQ(Run("return Done"), "1") << "it ended, but not before anybody had it";
    EXPECT_EQ(InUse("Blink"), 0);
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(TimelineTest, GoesWithTheGamesTimeAndStandsStillWithTheBattle) {
    Run("play('Solo') LuaHelper.GetGameManager():SetTimeScale(0)");
    // With a time scale of 0 the loop turns but no time passes. The counter is at 1 only because
    // frame 0 was handled by the call itself.
    Loop.Run(20);
    EXPECT_EQ(Run("return line:GetCurrentFrame()"), "1");
    // Pauses aren't counted. The second one is passed on to the commands again, which gives the
    // doubled notes below, and a single Pause(false) ends both.
    Run("LuaHelper.GetGameManager():SetTimeScale(1) Battle.Pause(true) Battle.Pause(true)");
    Loop.Run(20);
    EXPECT_EQ(Run("return line:GetCurrentFrame()"), "1");
    Run("Battle.Pause(false)");
    Loop.Run(5);
    EXPECT_EQ(Run("return Done"), "1");
    EXPECT_THAT(Happened(), ElementsAre("0 A plays", "0 B plays", "1 A pauses", "1 B pauses", "1 A pauses", "1 B pauses", "1 A goes on",
                                        "1 B goes on", "3 A stops", "3 B stops", "3 C plays", "6 C stops"));

    Run("play('Solo') line.IsCanPause = false play('Solo') Battle.Pause(true)");
    // One end was counted before, and the two timelines played here add theirs. Stopping takes
    // each out of the engine's list of listeners while that list is being gone through, and none
    // may be passed over.
    EXPECT_EQ(Run("line.IsCanPause = true Battle.StopAllTimeLine() return Done"), "3") << "all of them, though each leaves meanwhile";
    Run("Battle.Pause(false)");
    // Timelines listen to these static events while they play. A listener left behind would be
    // called for a copy that is back in its pool, so both lists have to be empty.
    EXPECT_EQ(VantorBattleEngine::OnPause.Count() + VantorBattleEngine::OnStop.Count(), 0);
}

TEST_F(TimelineTest, AnEndMayBeTheNextBeginning) {
    // The callback plays Solo again while the first run is ending. The pool hands out the same
    // copy, hence First == Again, so the end must be finished before the callback runs, or it
    // would undo the new beginning.
    Run("play('Solo') line.CompleteCallFunc = function() play('Solo') Again = line end First = line");
    // Six steps handle frames 1 to 6, and the sixth ends the run. The new run has handled its own
    // frame 0 by then and stands at 1, so its commands stop three steps later as usual.
    Step(6);
    EXPECT_EQ(Run("return First == Again and Again:IsPlaying() and Again:GetCurrentFrame()"), "1") << "its first frame is not skipped";
    Happened();
    Step(3);
    EXPECT_THAT(Happened(), ElementsAre("3 A stops", "3 B stops", "3 C plays"));

    Run("line.CompleteCallFunc = function() error('oh') end");
    // Clearing ends both timelines. The error in one callback is logged with the name of the
    // timeline and goes no further: the call returns without an error and the other callback is
    // counted.
    EXPECT_EQ(Run("play('Solo') Battle.Clear()"), "");
    EXPECT_EQ(Run("return Done"), "1") << "the other one had an end of its own";
    EXPECT_THAT(Pools.GetPools(), IsEmpty());
    EXPECT_THAT(Errors(), ElementsAre("[VantorCmtTimeLineCtrl]Solo(Clone) error", HasSubstr("oh"), HasSubstr("in CompleteCallFunc")));

    // A command clears the battle while its timeline ends. This ends the other timelines, too.
    Prepare();
    // Run returns an empty string when a script succeeds, so this hook returns false and the Cue
    // doesn't throw. It only serves to clear the battle from within Stop.
    Cue::Fails = [this](std::string_view what) { return what == "stops" && !Run("Battle.Clear()").empty(); };
    Run("Done = 0 play('Solo') play('Solo') line:Stop()");
    EXPECT_EQ(Run("return Done"), "2");
    EXPECT_THAT(Errors(), IsEmpty());

    // A command ends all timelines while its own one begins.
    Prepare();
    Cue::Fails = [this](std::string_view what) { return what == "plays" && !Run("Battle.StopAllTimeLine()").empty(); };
    Run("play('Solo')");
    Cue::Fails = nullptr;
    // A boolean that Run returns itself is written "False", whereas tostring inside the script
    // gives "false". Expected values differ in this way throughout.
    EXPECT_EQ(Run("return line:IsPlaying()"), "False");
    EXPECT_EQ(InUse("Solo"), 0);
    EXPECT_THAT(Errors(), IsEmpty());

    Run("play('Solo')");
    // The script state goes first while a timeline with a script callback is still playing.
    // Stopping it from C++ must bring the copy back without calling into the lost state.
    State = nullptr;
    VantorBattleEngine::StopAllTimeLine();
    EXPECT_EQ(InUse("Solo"), 0);
    EXPECT_THAT(Errors(), IsEmpty()) << "scripts that are gone are told nothing";
}

TEST_F(TimelineTest, EffectsStandAndHangOnCharacters) {
    Run("foe.Transform.LocalScale = Vector3(5, 5, 5) play('Strike')");
    // Both references are kept for most of the test. They stay good because each later Strike gets
    // the same copies out of the pools, until Battle.Clear empties those.
    const SceneObject& stays = EffectOf("Stays");
    const SceneObject& hangs = EffectOf("Hangs");
    EXPECT_EQ(stays.GetTransform().Position(), Vector3(3, 4, 0));
    EXPECT_GT(stays.GetTransform().Forward().x, 0.99f);
    EXPECT_EQ(stays.GetTransform().LocalScale(), Vector3(2, 2, 2));
    EXPECT_EQ(hangs.Parent(), Actor(1).GetRoot(RootType::HEAD));
    EXPECT_EQ(hangs.GetTransform().LocalRotation(), Quaternion::Identity);
    EXPECT_TRUE(stays.GetComponent<ParticleSystem>()->IsEmitting());

    // In a pause, effects stand still. If their timeline ends meanwhile, they move again.
    const auto isStill = [&] {
        return stays.GetComponent<ParticleSystem>()->PlaybackSpeed() == 0 &&
               stays.FindChild("Tail")->GetComponent<TrailRenderer>()->Time() > 1000;
    };
    Run("Battle.Pause(true)");
    EXPECT_TRUE(isStill());
    Run("line:Stop()");
    EXPECT_FALSE(isStill());
    EXPECT_EQ(stays.FindChild("Tail")->GetComponent<TrailRenderer>()->Time(), 1);
    EXPECT_EQ(InUse(PoolOf("Stays")), 0);
    // Stays has no delay and is back at once. Hangs has a DelayReleaseTime of 1, and that second
    // doesn't run during the pause, however many frames go by. It is over only after the 21 frames
    // that follow the pause.
    Loop.Run(30);
    EXPECT_EQ(InUse(PoolOf("Hangs")), 1) << "its second waits with the battle";
    EXPECT_FALSE(hangs.GetComponent<ParticleSystem>()->IsEmitting());
    Run("Battle.Pause(false)");
    Loop.Run(21);
    EXPECT_EQ(InUse(PoolOf("Hangs")), 0);

    // Hidden characters stand far below their place. An effect that stays where it began is seen at that place.
    Run("hero:Show(false) foe:Show(false) play('Strike') line:Show(false) line:Show(true)");
    EXPECT_EQ(stays.GetTransform().Position(), Vector3(3, 4, 0));
    EXPECT_EQ(hangs.GetTransform().Position().y, -990);
    // When a character is released, so is an effect that hangs on it, and the command then leaves the effect alone.
    Run("foe:Release() line:Stop(true) foe = actor('Hero', -3)");
    EXPECT_EQ(InUse(PoolOf("Hangs")), 0);
    EXPECT_EQ(Actor(1).GetRoot(RootType::HEAD)->ChildCount(), 0);
    // An effect for a character that was released appears where the character was, but doesn't hang on the next one out of the pool.
    Run("foe:Release() play('Strike') foe:PlayEffect('Spark', RootType.HEAD, true, 1) foe = actor('Hero', -3)");
    EXPECT_EQ(hangs.GetTransform().Position(), Actor(1).GetRoot(RootType::HEAD)->GetTransform().Position());
    EXPECT_EQ(Actor(1).GetRoot(RootType::HEAD)->ChildCount(), 0);
    Run("line:Stop(true)");
    // An effect that begins after the release doesn't hang on the next character either, whether a command or a script asks for the effect.
    Run("play('Late') foe:Release() foe = actor('Hero', -3)");
    Step(4);
    EXPECT_EQ(Actor(1).GetRoot(RootType::HEAD)->ChildCount(), 0);
    Run("line:Stop(true)");
    Pools.Clear(true, "Spark");
    Run("local head = foe:GetRoot(RootType.HEAD) foe:Release() Battle.CreateEffect('Spark', head, true, 1) foe = actor('Hero', -3)");
    EXPECT_EQ(Actor(1).GetRoot(RootType::HEAD)->ChildCount(), 0);
    // An effect on a character ends with that character.
    for (int i = 0; i < 2; ++i) {
        Run("spark = Battle.CreateEffect('Spark', foe.SceneObject, true, 0)");
        EXPECT_EQ(Run("return spark.Transform.Parent == foe.Transform and spark.SceneObject.IsActiveInHierarchy"), "True");
        EXPECT_EQ(Run("foe:Release() foe = actor('Hero', -3) return spark:IsInitialized()"), "False");
    }
    // The foe's release sends the hanging effect back while it is held still. Whether the pause
    // then ends with the timeline running or stopped, the next Strike must get a copy with its
    // normal speed and trail.
    for (const char* const next : {"Battle.Pause(false)", "line:Stop() Battle.Pause(false)"}) {
        Run("play('Strike') Battle.Pause(true) foe:Release() " + std::string(next) +
            " line:Stop(true) foe = actor('Hero', -3) play('Strike')");
        EXPECT_EQ(hangs.GetComponent<ParticleSystem>()->PlaybackSpeed(), 1) << next;
        EXPECT_EQ(hangs.FindChild("Tail")->GetComponent<TrailRenderer>()->Time(), 1) << next;
        Run("line:Stop(true)");
    }
    EXPECT_THAT(Errors(), IsEmpty());

    EXPECT_EQ(Run("return line:GetTimelineSubPrefabList()[1]"), "Spark");
    Run("play('Strike') Battle.Clear()");
    EXPECT_THAT(Pools.GetPools(), IsEmpty());
    EXPECT_EQ(PoolRoots::GetSkillRoot()->ChildCount(), 0);
    // Only the hero is prepared now. Strike can still be played, but its effects have no pools, so
    // each of them is reported and left out while the timeline goes on.
    Run("prepare {Hero = PoolRootType.ACTOR}");
    FinishLoads();
    EXPECT_EQ(Run("hero, foe = actor('Hero', 3), actor('Hero', -3) play('Strike')"), "");
    EXPECT_EQ(PoolOf("Stays"), "") << "nobody has prepared it";
    EXPECT_THAT(Errors(), testing::Each(testing::HasSubstr("not preloaded")));
    Run("prepare {Strike = PoolRootType.SKILL}");
    FinishLoads();
    Run("line:Stop() play('Strike')");
    EXPECT_EQ(InUse(PoolOf("Stays")), 1);
    Loop.Run(50);
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(TimelineTest, SparksAreSeen) {
    // Looks the effect up anew each time, and finds it only while it stands directly under the
    // skill root. Glow doesn't play automatically, so its particles show that the command has
    // started them.
    const auto sparks = [] { return PoolRoots::GetSkillRoot()->FindChild("Glow(Clone)")->GetComponent<ParticleSystem>(); };
    Run("play('Glimmer') line:Show(false) line:Show(true)");
    EXPECT_TRUE(sparks()->IsEmitting()) << "after a while in which a screen lay over them";
    Run("line:Stop(true)");
    // A frame of 0.25 seconds passes the whole command, which ends at 0.1. The particles must get
    // one update before they are told to stop. The DelayReleaseTime of 0.5 keeps the effect there
    // to be looked at.
    Clock::SetFixedFrameTime(0.25);
    Run("play('Glimmer')");
    Loop.Run();
    EXPECT_GT(sparks()->ParticleCount(), 0) << "in a frame that is longer than the command";
    Loop.Run();
    EXPECT_FALSE(sparks()->IsEmitting());
}

TEST_F(TimelineTest, SoundsEndOrAreHeardToTheirEnd) {
    // Lists the clips heard at this moment, in the order in which the sources are found. The order
    // matters, as the tests compare it and also pick sources by index.
    const auto playing = [] {
        std::vector<std::string> clips;
        for (Component* const source : SceneObject::FindComponents(Class<AudioSource>::Info()))
            if (static_cast<AudioSource*>(source)->IsPlaying())
                clips.push_back(static_cast<AudioSource*>(source)->Clip()->Name());
        return clips;
    };
    // The scale is 0.5 only while Song begins. Hum has TimeScaleState and takes it as its pitch,
    // which it keeps when the scale returns to 1. Voice names an Audio and a Voice, and the voice
    // is heard. Mute has no Audio and adds no sound.
    Run("LuaHelper.GetGameManager():SetTimeScale(0.5) play('Song') LuaHelper.GetGameManager():SetTimeScale(1)");
    EXPECT_THAT(playing(), ElementsAre("Hum", "vo_hero_idle_01"));
    const auto sources = SceneObject::FindComponents(Class<AudioSource>::Info());
    EXPECT_EQ(static_cast<AudioSource*>(sources[0])->Pitch(), 0.5f);
    EXPECT_EQ(static_cast<AudioSource*>(sources[1])->GetTransform().Position().x, -3);
    Run("Battle.Pause(true)");
    EXPECT_THAT(playing(), IsEmpty());
    Run("Battle.Pause(false)");
    EXPECT_THAT(playing(), ElementsAre("Hum", "vo_hero_idle_01"));
    // Both commands end at 0.5 seconds, which is frame 15. The looping Hum would never end by
    // itself and is stopped, but the voice is heard to its end.
    Step(15);
    EXPECT_THAT(playing(), ElementsAre("vo_hero_idle_01"));
    Run("line:Stop(true)");
    EXPECT_THAT(playing(), ElementsAre("vo_hero_idle_01")) << "its command had ended";
    // Broken off at once, the second Song loses both its sounds. The voice that remains belongs to
    // the first one.
    Run("play('Song') line:Stop(true)");
    EXPECT_THAT(playing(), ElementsAre("vo_hero_idle_01"));

    // A pause that lasts longer than a sound's clip doesn't cut the sound off.
    Loop.Run(70);
    EXPECT_THAT(playing(), IsEmpty());
    Run("LuaHelper.GetGameManager():SetTimeScale(0.5) play('Song') LuaHelper.GetGameManager():SetTimeScale(1) Battle.Pause(true)");
    Loop.Run(100);
    Run("Battle.Pause(false)");
    EXPECT_THAT(playing(), ElementsAre("Hum", "vo_hero_idle_01"));
    Run("Battle.Pause(true) line:Stop() Battle.Pause(false)");
    EXPECT_THAT(playing(), IsEmpty()) << "it isn't heard again after a battle that ended in a pause";

    // When a sound is over, its source is free for others. The timeline neither pauses nor stops those.
    Run("play('Beep')");
    // The clip lasts 0.5 seconds but its command 2, so the timeline is still playing while its
    // source is free.
    Loop.Run(20);
    EXPECT_THAT(playing(), IsEmpty());
    const std::size_t all = SceneObject::FindComponents(Class<AudioSource>::Info()).size();
    // As many voices as there are sources take up each one, including the source that Beep used.
    // Pausing or stopping Beep must therefore leave the number unchanged.
    Run("for _ = 1, " + std::to_string(all) + " do foe:PlayVoice(VoiceType.Idle1) end");
    EXPECT_EQ(playing().size(), all);
    Run("Battle.Pause(true)");
    EXPECT_EQ(playing().size(), all);
    Run("line:Stop(true) Battle.Pause(false)");
    EXPECT_EQ(playing().size(), all);
    Loop.Run(70);

    // Destroyed in the middle, a timeline leaves no endless sound.
    Run("play('Song') GameObject = line.SceneObject");
    EXPECT_EQ(playing().size(), 2u);
    DestroyNow(Pools.GetPools().find("Song")->second->GetAllObjects().front().Get());
    EXPECT_THAT(playing(), IsEmpty());
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(TimelineTest, FailingCommandsAreToldOfAndHoldUpNobodyForLong) {
    Cue::Fails = [](std::string_view what) { return what == "stops"; };
    Run("play('Solo')");
    // The throw comes before the base class's Stop, yet A and B are each reported once and not
    // stopped again on the next frames, and C begins on time.
    Step(5);
    EXPECT_THAT(Happened(), ElementsAre("0 A plays", "0 B plays", "3 A stops", "3 B stops", "3 C plays"));
    EXPECT_THAT(Errors(), ElementsAre("[VantorCmtTimeLineCtrl]Solo(Clone) error", "no luck", "in A (Cue)",
                                      "[VantorCmtTimeLineCtrl]Solo(Clone) error", "no luck", "in B (Cue)"));
    Run("line:Stop()");
    EXPECT_EQ(Run("return Done"), "1");
    Errors();
    Cue::Fails = [](std::string_view what) { return what == "begins"; };
    Run("play('Solo')");
    EXPECT_EQ(Errors().front(), "[VantorCmtTimeLineCtrl.Initialize]Solo(Clone) error");
}

TEST_F(TimelineTest, ScriptsAreToldWhatIsMissing) {
    // The calls return normally, and what is missing goes to the log. The last case sets hero to
    // nil, so cases that need the hero belong before it.
    const std::pair<const char*, const char*> cases[] = {
        {"Battle.PlayTimeLine('Nothing', nil, nil, PlayTimeLineMode.DEFAULT_MODE)", "[PlayTimeLine]PlayTimeLine:kPool == null"},
        {"play('Silence')", "[PlayTimeLine]no VantorCmtTimeLineCtrl:Silence"},
        {"Battle.CreateEffect('Nothing')", "CreateEffect:kPool == null"},
        {"Battle.PlayEffectOnPosition('Nothing', 1, 2, 3)", "CreateEffect:kPool == null"},
        {"hero = nil play('Strike')", "[VantorCmtAnimation.Play]no OwnerActor on VantorCmtTimeLineCtrl"},
    };
    for (const auto& [call, error] : cases) {
        EXPECT_EQ(Run(call), "") << call;
        EXPECT_THAT(Errors(), testing::Contains(error)) << call;
    }
    Run("line:Stop()");
    // Arguments that don't fit are an error of the call itself, so the message comes back from Run
    // and not from the log.
    EXPECT_EQ(Run("Battle.PlayTimeLine('Solo')"), "invalid arguments to method: VantorBattleEngine.PlayTimeLine");
    EXPECT_EQ(Run("Battle.PlayerForce = 2.9 return Battle.PlayerForce"), "2");
    EXPECT_NE(Run("return Battle.New()"), "");

    Run("prepare {Spark = PoolRootType.SKILL}");
    FinishLoads();
    Run("Battle.PlayEffectOnPosition('Spark', 1, 2, 3, 0.5)");
    EXPECT_EQ(Pools.GetPools().find("Spark")->second->GetAllObjects().front()->GetTransform().Position(), Vector3(1, 2, 3));
    Loop.Run(11);
    EXPECT_EQ(InUse("Spark"), 0);
    Run("Battle.CreateEffect('Spark') Battle.Release()");
    EXPECT_EQ(InUse("Spark"), 0);
    EXPECT_THAT(Errors(), IsEmpty());
}

// Unloading a scene destroys all objects in it: also copies that wait in a pool, and the root of that pool.
TEST_F(TimelineTest, WhatWentWithASceneIsMadeAnew) {
    Run(R"(
        function sparkAt(name)
            local boat = SceneObject.New(name)
            return Battle.CreateEffect('Spark', boat, true, 0.1, false, spark).Transform.Parent.Name
        end
        prepare {Spark = PoolRootType.OTHER}
    )");
    FinishLoads();
    // The script keeps the prefab, because the next line removes the pool that held it.
    // CreateEffect gets it as its last argument and can make the pool again from it.
    State->Globals().Set("spark", Pools.GetPools().find("Spark")->second->Prefab());
    Run("manager:ClearPoolByList {Spark = 0}");
    for (const char* boat : {"First", "Second"}) {
        EXPECT_EQ(Run("return sparkAt('" + std::string(boat) + "')"), boat);
        // These frames outlast the 0.1 seconds of the effect, so it is over before the scene goes.
        // The second boat then needs a new copy.
        Loop.Run(5);
        Scenes::Replace("Field");
        Loop.Run(5);
    }
    Run("hero:Release() foe:Release() Battle.GetActorRoot():DestroyNow() Battle.GetSkillRoot():DestroyNow()");
    EXPECT_EQ(
        Run("hero, foe = actor('Hero', 3), actor('Hero', -3) play('Beep') return hero.Transform.Parent.Name .. line.Transform.Parent.Name"),
        "ActorRootSkillRoot");
    EXPECT_THAT(Errors(), IsEmpty());
}

// Whatever happens, and whoever is destroyed: each timeline ends exactly once, and afterwards all copies are back in their pools.
// OMNI_FUZZ_ROUNDS sets the number of random steps, OMNI_FUZZ_SEED chooses others.
void TimelineTest::DoAnything() {
    const int seed = FuzzSetting("OMNI_FUZZ_SEED", 1);
    std::mt19937 random(seed);
    // The script does the counting. Ends holds how often each run has ended, by its number, and an
    // end inside PlayTimeLine is entered by hand, since the callback isn't set yet. Lines has five
    // places, so run 7 takes place 3 from run 2. The callback removes itself because a copy keeps
    // it: left there, it would count the copy's next end for the old number.
    Run(R"(
        Begun, Ends, Lines, All = 0, {}, {}, {}
        function begin(name, mode)
            local number = Begun + 1
            Begun = number
            local line = Battle.PlayTimeLine(name, hero.SceneObject, foe.SceneObject, mode, number % 3 == 0, CameraAnimMode.RANDOM)
            if line == nil or not line:IsPlaying() then  -- a command has ended it at once
                Ends[number] = 1
                return
            end
            Lines[number % 5 + 1], All[line] = line, true
            line.CompleteCallFunc = function()
                pcall(function() line.CompleteCallFunc = nil end)  -- fails if a command has cleared the battle
                Ends[number] = (Ends[number] or 0) + 1
            end
        end
        function with(number, call) if Lines[number] and Lines[number]:IsPlaying() then call(Lines[number]) end end
        default, dungeon = PlayTimeLineMode.DEFAULT_MODE, PlayTimeLineMode.DUNGEON_MODE
    )");
    const char* const steps[] = {
        "begin('Storm', default)",
        "begin('Storm', dungeon)",
        "begin('Solo', dungeon)",
        "begin('Chorus', default)",
        "Battle.Pause(true)",
        "Battle.Pause(false)",
        "Battle.StopAllTimeLine()",
        "with(1, function(line) line:Stop(true) end)",
        "with(2, function(line) line:Release() end)",
        "with(3, function(line) line:StopLoop() end)",
        "with(4, function(line) line:Show(false) end)",
        "with(4, function(line) line:Show(true) end)",
        "hero:Release() hero = actor('Hero', 3)",
        "foe:Release() foe = actor('Hero', -3)",
        "Battle.Release() hero, foe = actor('Hero', 3), actor('Hero', -3)",
        "foe:Show(false)",
        "foe:Show(true)",
    };
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 1500); round; --round) {
        // A command may have cleared the battle in the round before. The steps need a Hero pool,
        // so everything is prepared again.
        if (!Pools.CheckPoolExist("Hero"))
            Prepare();
        // ASSERT_EQ returns from this function alone and needs it to be void. A test goes on after
        // the call.
        ASSERT_EQ(Run(steps[random() % std::size(steps)]), "") << "seed " << seed;
        Loop.Run(static_cast<int>(random() % 4));
        if (random() % 100 == 0)
            Scenes::Replace("Field");
    }
    // Chorus would loop for ever and never be counted as ended. Lines has forgotten the older
    // runs, so All is used, which names each copy once however often it was played.
    Run("for line in pairs(All) do line:StopLoop() end");
    for (int frame = 0; frame < 100; ++frame) {
        Run("Battle.Pause(false)");  // a command may pause it once more
        Loop.Run();
    }
    // Names the first run that didn't end exactly once, such as "7 ended nil". Begun > 9 makes
    // sure that enough was played for the result to mean something.
    EXPECT_EQ(
        Run("for number = 1, Begun do if Ends[number] ~= 1 then return number .. ' ended ' .. tostring(Ends[number]) end end return Begun > 9"),
        "True")
        << "seed " << seed;
    Run("hero:Release() foe:Release()");
    // Gives effects with a delay time to go back. The longest delay in Storm is 0.5 seconds.
    Loop.Run(20);
    for (const auto& [name, pool] : Pools.GetPools()) {
        EXPECT_EQ(pool->GetActiveCount(), 0) << name << ", seed " << seed;
        for (const Ref<SceneObject>& copy : pool->GetAllObjects())
            if (const auto* const particles = copy->GetComponent<ParticleSystem>())
                EXPECT_EQ(particles->PlaybackSpeed(), 1) << name << ", seed " << seed;
    }
    for (Component* const source : SceneObject::FindComponents(Class<AudioSource>::Info()))
        EXPECT_FALSE(static_cast<AudioSource*>(source)->Clip()) << "seed " << seed;
    EXPECT_EQ(VantorBattleEngine::OnPause.Count() + VantorBattleEngine::OnStop.Count(), 0);
}

TEST_F(TimelineTest, SurvivesAnything) {
    DoAnything();
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(TimelineTest, SurvivesAnythingWithCommandsThatFail) {
    // A generator of its own leaves the one in DoAnything untouched, so the steps for a seed are
    // the same in all three tests.
    std::mt19937 random(FuzzSetting("OMNI_FUZZ_SEED", 1) + 1);
    // About one question in six throws, at any word including "begins". The log is bound to fill
    // up, so it isn't checked, but the counts at the end of DoAnything must still hold.
    Cue::Fails = [&random](std::string_view) { return random() % 6 == 0; };
    DoAnything();
}

TEST_F(TimelineTest, SurvivesCommandsThatInterfere) {
    std::mt19937 random(FuzzSetting("OMNI_FUZZ_SEED", 1) + 2);
    const char* const acts[] = {
        "Battle.StopAllTimeLine()",
        "Battle.Pause(true)",
        "Battle.Pause(false)",
        "foe:Release() foe = actor('Hero', -3)",
        "with(1, function(line) line:Stop(true) end)",
        "with(2, function(line) line:Release() end)",
        "with(3, function(line) line:Show(false) end)",
        "Lines, All = {}, {} Battle.Clear()",
        "Battle.Release() hero, foe = actor('Hero', 3), actor('Hero', -3)",
    };
    bool isActing = false;
    Cue::Fails = [&](std::string_view) {
        // An act can stop or pause other Cues, which ask this hook again. Without isActing, acts
        // would nest without limit. The acts that fetch a new foe need the Hero pool, so nothing
        // is done between a Clear and the next Prepare.
        if (!isActing && random() % 10 == 0 && Pools.CheckPoolExist("Hero")) {
            isActing = true;
            EXPECT_EQ(Run(acts[random() % std::size(acts)]), "");
            isActing = false;
        }
        return false;
    };
    DoAnything();
}
