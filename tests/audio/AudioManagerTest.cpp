/*
 * Plays music and effects through the AudioManager of a small packed game and checks what is heard
 * after a given time. Most steps are Lua calls, as the game's scripts make them; Playing then
 * lists the sources that play, with their volumes, and the frames run in between move fades,
 * repeats and loading on. Init has to come before the first Play, and volumes have to be set,
 * since they start at 0. Many tests end by checking that no pack stays open and that no error was
 * logged.
 */
#include "client/audio/AudioManager.h"

#include "client/audio/PlaySoundID.h"
#include "client/framework/AppFacade.h"
#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioSource.h"
#include "engine/controls/Button.h"
#include "engine/controls/Toggle.h"
#include "engine/draw/Camera.h"
#include "engine/object/Scenes.h"
#include "tests/Fuzz.h"
#include "tests/assets/packs/GameWithPacks.h"
#include "tests/audio/Sounds.h"

#include <random>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// The game's sound table. 1 to 3 are music, but 3 has no clip. 101 to 104 are effects: heard once, three times, until stopped, and over
// softer music. The clip of 105 is missing, 106 has nothing to play, and 201 is the sound of buttons.
constexpr const char* Table = R"({
    "id":           [1, 2, 3, 101, 102, 103, 104, 105, 106, 201],
    "ctrl_bgm":     [100, 100, 100, 100, 100, 100, 50, 100, 100, 100],
    "ctrl_time":    [0, 0, 0, 0, 0, 0, 2000, 0, 0, 0],
    "ctrl_fadein":  [1000, 0, 0, 0, 0, 0, 0, 0, 0, 0],
    "ctrl_fadeout": [500, 0, 0, 0, 0, 0, 0, 0, 0, 0],
    "content": [
        [{"path": "March", "times": 0, "volume": 50}], [{"path": "Waltz", "times": 1, "volume": 100}],
        [{"path": "Stones", "times": 0, "volume": 100}],
        [{"path": "Ping", "times": 1, "volume": 50}], [{"path": "Ping", "times": 3, "volume": 100}],
        [{"path": "Ping", "times": 0, "volume": 100}], [{"path": "Ping", "times": 1, "volume": 100}],
        [{"path": "Pong", "times": 1, "volume": 100}], [], [{"path": "Tick", "times": 1, "volume": 100}]]})";

// Frames last 1/16 s.
class GameWithSounds : public GameWithPacks {
protected:
    // The base class sets the game up with frames of half a second, and only then does the
    // constructor shorten them, so that fades can be followed. The Lua names that it defines are
    // global: audio, BGM, SE and Last keep their values from one Run to the next within a test.
    GameWithSounds()
        : GameWithPacks({{"music/March.wav", ToneFile(4)},
                         {"music/Waltz.wav", ToneFile(2)},
                         {"se/Ping.wav", ToneFile(0.5)},
                         {"se/Tick.wav", ToneFile(0.25)},
                         {"skills/Song.lua", "return Object 'Song' {VantorCmtTimeLineCtrl {Length = 60, CtrlBgmVolume = true}}"},
                         {"lua/Config/client/AudioConfig.json", Table}}) {
        Clock::SetFixedFrameTime(0.0625);
        AppFacade::Instance().AddManager<AudioManager>("AudioMgr");
        Run(R"(
            audio, BGM, SE = LuaHelper.GetAudioManager(), SoundType.BGM, SoundType.SE
            function set(bgm, se) audio:SetBgmVolume(bgm) audio:SetSEVolume(se) end
            function play(type, id) Last = audio:Play(type, id) end
        )");
    }

    // Returns the clips that play now, each with its volume in percent.
    std::string Playing() {
        // Sorting makes the result independent of the order in which the sources are found.
        // Volumes are rounded to whole percents, so 37.5 appears as 38.
        return Run(R"(
            local all, heard = SceneObject.FindComponents(AudioSource), {}
            for i = 0, all.Count - 1 do
                if all[i].IsPlaying then heard[#heard + 1] = all[i].Clip.Name .. ' ' .. math.floor(all[i].Volume * 100 + 0.5) end
            end
            table.sort(heard)
            return table.concat(heard, ', '))");
    }
    // Seconds become whole frames of 1/16 s, rounded to the nearest: 1.9 s are 30.4 and so 30
    // frames. This holds only while the frame time is 0.0625.
    std::string PlayingAfter(double seconds) {
        Loop.Run(static_cast<int>(seconds * 16 + 0.5));
        return Playing();
    }
    // Released packs wait for 15 s, which 32 short frames wouldn't reach. The frame time stays at
    // half a second afterwards, so a test that goes on with sounds has to set it back.
    std::vector<std::string> PacksOpenForLong() {
        Clock::SetFixedFrameTime(0.5);
        ChangeScenesForLong();
        return OpenPacks();
    }
    // The clip comes from a pack that may still have to load, so the music starts only some frames
    // after Play.
    void StartMusic(int id) {
        Run("play(BGM, " + std::to_string(id) + ")");
        FinishLoads();
    }
};

}  // namespace

TEST_F(GameWithSounds, EffectsPlayAsTheirRowsSay) {
    EXPECT_EQ(Run("return audio:Play(SE, 101)"), "") << "before the start";
    Run("audio:Init() play(SE, 101)");
    EXPECT_EQ(Playing(), "Ping 0") << "volumes are up to the scripts";
    Run("set(1, 0.5)");
    // The row's volume of 50 is multiplied by the 0.5 for effects.
    EXPECT_EQ(Playing(), "Ping 25");
    EXPECT_EQ(PlayingAfter(0.75), "");

    // Sound 102 is heard three times for half a second, 0.15 s apart, counted in whole frames.
    Run("set(1, 1) play(SE, 102)");
    std::string heard;
    // 48 frames are 3 s. Three sounds of 0.5 s and two gaps need less than 2 s, so the silence at
    // the end shows that no fourth one follows.
    for (int frame = 0; frame < 48; ++frame)
        heard += PlayingAfter(0.0625).empty() ? '.' : '#';
    EXPECT_THAT(heard, testing::MatchesRegex("#+\\.+#+\\.+#+\\.+"));
    EXPECT_EQ(Run("return Last.Clip"), "") << "given back";

    Run("play(SE, 103)");
    EXPECT_EQ(PlayingAfter(5), "Ping 100");
    Run("audio:Stop(Last) audio:Stop(nil)");
    EXPECT_EQ(Playing(), "");
    // Each effect here began after the one before it had ended, so its source was free to be taken
    // again.
    EXPECT_EQ(Run("return SceneObject.FindComponents(AudioSource).Count"), "1") << "all had the same source";

    Logged.clear();
    Run("play(SE, 105)");
    EXPECT_EQ(Playing(), "");
    // 7 has no row at all, while the row of 106 has an empty list of clips. Both give nil and a
    // message, followed by the script's stack.
    for (const char* id : {"7", "106"}) {
        Logged.clear();
        EXPECT_EQ(Run(std::string("return audio:Play(SE, ") + id + ")"), "");
        ASSERT_EQ(Logged.size(), 2u);
        EXPECT_EQ(Logged[0].Text, std::string("Can't play audio for id=") + id);
        EXPECT_THAT(Logged[1].Text, HasSubstr("stack traceback"));
    }
    Run("play(SE, 103) audio:Clear()");
    EXPECT_EQ(Playing(), "");
    EXPECT_EQ(Run("return audio:Play(SE, 101)"), "") << "until the next start";
    EXPECT_EQ(Run("audio:Init() return audio:Play(SE, 101) ~= nil"), "True");
    // The messages about 106 are still in the log here, so they have to be below the level of
    // errors.
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(GameWithSounds, AScriptOnASourceMayClearTheTable) {
    Run("audio:Init() set(1, 1) play(SE, 101)");
    EXPECT_EQ(PlayingAfter(1), "");
    // The script is added while the object is inactive, so its Awake runs only when Play takes
    // this free source again and activates it. Clear therefore comes in the middle of Play, which
    // still has to finish with the sound it was asked for.
    Run("Sound = {Awake = function() audio:Clear() end} local old = Last.SceneObject old:SetActive(false)"
        " old:AddComponent(VantorFramework.LuaBehaviour) play(SE, 104)");
    EXPECT_EQ(Playing(), "Ping 100") << "the one that was asked for";
    EXPECT_EQ(PlayingAfter(1), "");
    EXPECT_EQ(Run("return audio:Play(SE, 104)"), "");
}

TEST_F(GameWithSounds, OneMusicPlaysAndFades) {
    Run("audio:Init() set(0.8, 1)");
    StartMusic(1);
    // The row's volume of 50 times the player's 0.8 is 40, and the fade-in of 1000 ms is half over
    // after 0.5 s, which gives 20.
    EXPECT_EQ(PlayingAfter(0.5), "March 20") << "half of the way";
    Run("audio:SetBgmVolume(1)");
    EXPECT_EQ(PlayingAfter(1), "March 50") << "what the player wants now";
    // Asking for the music that already plays returns its source and doesn't start it again.
    Run("Current = Last play(BGM, 1)");
    EXPECT_EQ(Run("return Last == Current"), "True");
    EXPECT_EQ(PlayingAfter(1), "March 50") << "goes on";

    Run("Done = 0 function done() Done = Done + 1 end audio:FadeBGMTo(0.5, false, done)");
    // The way from 50 to 25 takes the 500 ms of ctrl_fadeout. After half of it the volume is 37.5,
    // shown as 38.
    EXPECT_EQ(PlayingAfter(0.25), "March 38");
    Run("audio:FadeBGMTo(0, true, done)");  // replaces the first fade, whose callback then never comes
    EXPECT_EQ(PlayingAfter(1), "March 0");
    EXPECT_EQ(Run("return Done"), "1");

    // The music ends during a fade, and another sound begins. The fade doesn't change that sound's volume, and still calls back.
    Run("audio:FadeBGMTo(1, true, done) audio:StopBGM() play(SE, 103)");
    EXPECT_EQ(PlayingAfter(1), "Ping 100");
    EXPECT_EQ(Run("audio:Stop(Last) return Done"), "2");
    // Without any music, the callback comes at once, so a script that waits for it isn't left
    // hanging.
    EXPECT_EQ(Run("audio:FadeBGMTo(1, true, done) return Done"), "3") << "nothing to fade";

    StartMusic(1);
    Loop.Run(16);
    StartMusic(2);
    EXPECT_EQ(PlayingAfter(1), "Waltz 100");
    Run("audio:FadeBGMTo(0.5, true, done)");
    EXPECT_EQ(Playing(), "Waltz 50") << "without a time, at once";
    // Waltz lasts 2 s and has played for 1 s already, so it has ended by now.
    EXPECT_EQ(PlayingAfter(2), "") << "once, as its row says";
    EXPECT_THAT(PacksOpenForLong(), IsEmpty());
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(GameWithSounds, EffectsSoftenTheMusic) {
    Run("audio:Init() set(1, 1)");
    StartMusic(1);
    Loop.Run(16);
    Run("play(SE, 104)");
    // Row 104 has a ctrl_bgm of 50, which halves the music's 50, and a ctrl_time of 2000 ms.
    EXPECT_EQ(PlayingAfter(0.5), "March 25");
    Loop.Run(8);
    // 1 s has passed since the first effect. The second one moves the end of the soft time from 2
    // s to 3 s, so after another 1.9 s the music is still soft, and 1.2 s later it has come all
    // the way back.
    Run("play(SE, 104)");  // from now on, the music stays soft for another 2 s
    EXPECT_EQ(PlayingAfter(1.9), "March 25");
    EXPECT_EQ(PlayingAfter(1.2), "March 50");

    // After an effect that softens the music, the music gets louder again: but not if a script has faded the music to 0, whether the
    // effect began before, during or after that fade.
    Run("audio:FadeBGMTo(0, false, function() Silent = true end) play(SE, 104)");
    EXPECT_EQ(PlayingAfter(4), "March 0");
    EXPECT_EQ(Run("return Silent"), "True");
    // In this case the effect begins after the fade has ended.
    Run("play(SE, 104)");
    EXPECT_EQ(PlayingAfter(4), "March 0") << "it was over, and still holds";
    Run("audio:FadeBGMTo(1, true, nil)");
    // 20 frames are 1.25 s, enough for the music to be back at full volume before the last case,
    // in which the effect begins before the fade.
    Loop.Run(20);
    Run("play(SE, 104) audio:FadeBGMTo(0, false, nil)");
    EXPECT_EQ(PlayingAfter(4), "March 0");

    // Skills with CtrlBgmVolume soften the music, too, until they end in any way.
    Run("LuaHelper.GetResManager():PreloadPrefabListAsync({Song = PoolRootType.SKILL}, nil)");
    FinishLoads();
    // The Length of 60 outlasts the 2 s that are waited for, so it is one of these calls that ends
    // the skill: stopping it, or destroying its object without a stop.
    for (const char* const end : {"line:Stop()", "line.SceneObject:DestroyNow()"}) {
        Run("line = VantorBattleEngine.PlayTimeLine('Song', nil, nil, PlayTimeLineMode.DEFAULT_MODE)");
        EXPECT_EQ(PlayingAfter(2), "March 25");
        Run(end);
        EXPECT_EQ(PlayingAfter(2), "March 50") << end;
    }
}

TEST_F(GameWithSounds, ASoundEndsWithItsObject) {
    // The load goes on after its source is gone, and the clip that arrives then must not be
    // played.
    Run("audio:Init() set(1, 1) play(BGM, 1) Last.SceneObject:Destroy()");  // before its clip has come
    FinishLoads();
    EXPECT_EQ(Playing(), "");
    StartMusic(1);
    // The music is destroyed during a fade and the effect before its repeats. The new volumes and
    // the next frames must then cope with sources that no longer exist.
    Run("audio:FadeBGMTo(0.5, false, nil) Last.SceneObject:Destroy() play(SE, 102) Last.SceneObject:DestroyNow() set(0.5, 0.5)");
    EXPECT_EQ(PlayingAfter(1), "");
    EXPECT_THAT(PacksOpenForLong(), IsEmpty());

    // A source that a script has hidden and put below another object is used again, and doesn't end with that object.
    Clock::SetFixedFrameTime(0.0625);
    Run("play(SE, 101) Monster = SceneObject.New('Monster') Last.Transform:SetParent(Monster.Transform) Last.SceneObject:SetActive(false)");
    Loop.Run(16);
    Run("play(SE, 103) Monster:Destroy()");
    // 103 has a row volume of 100, and the volume of 0.5 for effects still holds from above.
    EXPECT_EQ(PlayingAfter(1), "Ping 50");
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(GameWithSounds, MusicThatNobodyWantsAnyMoreStaysSilent) {
    // The effect begins right after the music was stopped, while the music's clip still loads.
    // When that clip arrives, it must not replace the effect.
    Run("audio:Init() set(1, 1) play(BGM, 1) audio:Stop(Last) play(SE, 103)");
    FinishLoads();
    EXPECT_EQ(PlayingAfter(1), "Ping 100");
    Run("audio:Clear() audio:Init() play(BGM, 3)");  // there is no such clip
    FinishLoads();
    // The music without a clip has given its source back, so the effect takes that one instead of
    // making a second.
    EXPECT_EQ(Run("play(SE, 101) return SceneObject.FindComponents(AudioSource).Count"), "1");
    EXPECT_THAT(PacksOpenForLong(), IsEmpty());
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(GameWithSounds, TheMusicThatWasWantedLastIsHeard) {
    Run("audio:Init() set(1, 1)");
    StartMusic(2);
    // The clip of 1 arrives after 2 has begun to play, and must not take its place.
    Run("play(BGM, 1) play(BGM, 2)");  // 2 is there at once, while 1 still loads
    FinishLoads();
    EXPECT_EQ(PlayingAfter(1), "Waltz 100");
    Run("audio:StopBGM()");
    EXPECT_THAT(PacksOpenForLong(), IsEmpty());
    // StopBGM also has to cancel music that is still loading.
    Run("play(BGM, 1) audio:StopBGM()");
    FinishLoads();
    EXPECT_EQ(PlayingAfter(1), "");
    EXPECT_THAT(PacksOpenForLong(), IsEmpty());
}

TEST_F(GameWithSounds, ControlsHaveTheirOwn) {
    Run("audio:Init() set(1, 1)");
    // This button's component gets no soundID and still plays the clip of 201.
    SceneObject* const both = SceneObject::Create("Both");
    both->AddComponent<Button>();
    both->AddComponent<PlaySoundID>();
    SceneObject* const toggle = SceneObject::Create("Toggle");
    toggle->AddComponent<Toggle>();
    toggle->AddComponent<PlaySoundID>()->soundID = 103;
    // With neither a button nor a toggle beside it, the component has nothing to react to, and the
    // test goes on as if it weren't there.
    SceneObject::Create("Neither")->AddComponent<PlaySoundID>();
    Loop.Run(2);
    both->GetComponent<Button>()->Click();
    EXPECT_EQ(Playing(), "Tick 100");
    Loop.Run(16);
    // Switching on and switching off each play the sound. 103 goes on until it is stopped, so both
    // are heard together.
    toggle->GetComponent<Toggle>()->SetOn(true);
    toggle->GetComponent<Toggle>()->SetOn(false);
    EXPECT_EQ(Playing(), "Ping 100, Ping 100");
    // The number is read when the toggle changes, so a new one counts from the next change on.
    toggle->GetComponent<PlaySoundID>()->soundID = 201;
    toggle->GetComponent<Toggle>()->SetOn(true);
    EXPECT_EQ(Playing(), "Ping 100, Ping 100, Tick 100");

    Loop.Run(16);
    SceneObject* const closing = SceneObject::Create("Close");
    // The handler destroys the button during its own click. The sound must still play, and a frame
    // later nothing may hold on to the destroyed object.
    closing->AddComponent<Button>()->OnClick.Add({nullptr, [closing] { DestroyNow(closing); }});
    closing->AddComponent<PlaySoundID>();
    Loop.Run();
    closing->GetComponent<Button>()->Click();
    EXPECT_EQ(Playing(), "Ping 100, Ping 100, Tick 100") << "though it is gone";
    Loop.Run();
    EXPECT_THAT(ObjectTable::KeptDestroyed(), IsEmpty());
}

TEST_F(GameWithSounds, AreHeardFromOnePlace) {
    Run("audio:Init() set(1, 1)");
    AudioListener* const ears = AudioListener::Current();
    ASSERT_TRUE(ears);
    SceneObject* const scene = SceneObject::Create("Eye");
    scene->AddComponent<Camera>();
    scene->AddComponent<AudioListener>();
    EXPECT_NE(AudioListener::Current(), ears);
    // After another scene has been added, the manager's own listener is the current one again,
    // although the one on the camera still exists.
    Scenes::LoadAdditive("Scenes_Login");
    Loop.Run(5);
    EXPECT_EQ(AudioListener::Current(), ears);

    // While CameraModuleMode is on, this position is ignored and only the one from the camera
    // module counts. Once it is off, it is the other way round.
    AudioManager::SetAudioListenerPos({1, 0, 0});
    EXPECT_EQ(ears->GetTransform().Position(), Vector3(0, 0, 0));
    AudioManager::SetAudioListenerPosCameraModule({2, 0, 0});
    EXPECT_EQ(ears->GetTransform().Position(), Vector3(2, 0, 0));
    Run("AudioManager.CameraModuleMode = false");
    AudioManager::SetAudioListenerPosCameraModule({3, 0, 0});
    AudioManager::SetAudioListenerPos({1, 0, 0});
    EXPECT_EQ(ears->GetTransform().Position(), Vector3(1, 0, 0));

    auto* const audio = AudioManager::Instance();
    // An effect with a place and a distance is fully spatial, as the blend of 1 shows. The voice
    // below gets a position too, but a blend of 0.
    const AudioSource* const far = audio->Play(SoundType::SE, 101, {0, 5, 0}, 20);
    EXPECT_EQ(far->GetTransform().Position(), Vector3(0, 5, 0));
    EXPECT_EQ(far->MaxDistance(), 20);
    EXPECT_EQ(far->SpatialBlend(), 1);

    // A voice that a character brings along is heard without a sound table, too: Clear has removed that.
    audio->Clear();
    audio->SkillVolume = 0.5f;
    const AudioConfig::VolumeCtrl softer;
    AudioClip* const voice = new AudioClip(ToneFile(1));
    voice->SetName("Voice");
    const AudioSource* const source = audio->Play(SoundType::Skill, voice, {1, 2, 3}, true, &softer);
    EXPECT_EQ(source->SpatialBlend(), 0);
    // The clip lasts only 1 s, so it has to repeat to be heard now. Its volume is the SkillVolume
    // of 0.5.
    EXPECT_EQ(PlayingAfter(3), "Voice 50");
}

// Whatever scripts do with sounds, at most one piece of music plays, and after Clear, all is silent and all packs close.
// OMNI_FUZZ_ROUNDS sets the number of random calls, OMNI_FUZZ_SEED chooses others.
TEST_F(GameWithSounds, TakeAnyOrderOfCalls) {
    std::mt19937 random(FuzzSetting("OMNI_FUZZ_SEED", 1));
    // keep fills the places 1 to 9 and then overwrites the first, since 9 % 9 + 1 is 1. Later
    // steps therefore also act on sources that have ended, were used again or are destroyed.
    Run("audio:Init() set(1, 1) Sources = {} function keep(source) Sources[#Sources % 9 + 1] = source end"
        " function isThere(number) return Sources[number] ~= nil and not Sources[number]:__eq(nil) end");  // false if it was destroyed
    // Two of the fades call the manager again from their callbacks, so that music stops or starts
    // while a fade is just ending.
    const char* const steps[] = {
        "keep(audio:Play(BGM, 1))",
        "keep(audio:Play(BGM, 2))",
        "keep(audio:Play(BGM, 3))",
        "keep(audio:Play(SE, 102))",
        "keep(audio:Play(SE, 103))",
        "keep(audio:Play(SE, 104))",
        "audio:Stop(Sources[1])",
        "audio:Stop(Sources[#Sources])",
        "audio:StopBGM()",
        "audio:FadeBGMTo(0.5, true, function() audio:StopBGM() end)",
        "audio:FadeBGMTo(1, false, nil)",
        "audio:FadeBGMTo(0, false, function() audio:Play(BGM, 2) end)",
        "set(0.5, 0.5)",
        "audio:Clear() audio:Init()",
        "if isThere(1) then Sources[1].Pitch = 0.3 end",
        "if isThere(2) then Sources[2].SceneObject:Destroy() end",
    };
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 500); round; --round) {
        EXPECT_EQ(Run(steps[random() % std::size(steps)]), "");
        // About half of the calls are followed by 0 to 11 frames. The others meet the next call
        // within the same frame, with loads and fades still under way.
        if (random() % 2)
            Loop.Run(static_cast<int>(random() % 12));
        const std::string playing = Playing();
        EXPECT_FALSE(playing.find("March") != playing.npos && playing.find("Waltz") != playing.npos) << playing;
    }
    Run("audio:Clear()");
    // Loads that began before Clear have to end first, as only then could a late clip break the
    // silence.
    FinishLoads();
    Loop.Run(32);
    EXPECT_EQ(Playing(), "");
    EXPECT_THAT(PacksOpenForLong(), IsEmpty());
    EXPECT_THAT(Errors(), IsEmpty());
}
