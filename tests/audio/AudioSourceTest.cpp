/*
 * Checks when an AudioSource reports that it plays, by running frames of a fixed length and
 * counting them instead of listening. MakeSource gives a source with a tone as its clip, and
 * FramesOf runs frames until that source ends, so an expected count is the rest of the clip
 * divided by pitch and frame length. Other tests take away the clip, the active object or the
 * listener, and the last one drives a source from a script.
 */
#include "engine/audio/AudioSource.h"

#include "engine/audio/AudioListener.h"
#include "engine/object/Class.h"
#include "tests/audio/Sounds.h"
#include "tests/frame/Witness.h"
#include "tests/script/ScriptFixture.h"

#include <gmock/gmock.h>

#include <limits>

using testing::ElementsAre;

namespace {

AudioSource& MakeSource(float seconds) {
    AudioSource* source = SceneObject::Create("Source")->AddComponent<AudioSource>();
    source->SetClip(new AudioClip(ToneFile(seconds)));
    return *source;
}

// Runs frames until the source no longer plays, at most 1,000. Returns how many.
int FramesOf(AudioSource& source, FrameLoop& loop) {
    int frames = 0;
    // The limit keeps a source that doesn't end from hanging the test, so a result of 1000 means
    // that no end was seen.
    for (; source.IsPlaying() && frames < 1000; ++frames)
        loop.Run();
    return frames;
}

}  // namespace

// To repeat a sound, AudioManager waits for the clip's length and 0.15 s more, on a timer of its own. By then, the source must have
// ended.
TEST(AudioSource, HasEndedWhenItsOwnersTimerAsks) {
    // The longest frame, 0.14 s, is just below the 0.15 s that the owner adds, so an end noticed
    // up to one frame late is still in time.
    for (const double frameSeconds : {1.0 / 60, 1.0 / 30, 0.041, 0.14}) {
        FrameLoop loop(frameSeconds);
        loop.Run();
        // A sound that followed this scale would need 20 s for its 2 s and would still play when
        // the owner asks after about 2.15 s.
        Clock::SetTimeScale(0.1f);  // which sounds don't follow
        AudioSource& source = MakeSource(2);
        float waited = 0;
        int plays = 0;
        Witness* owner = Witness::Create("Owner");
        owner->Do("updates", [&] {
            waited += Clock::UnscaledDeltaTime();
            if (plays && waited < source.Clip()->Length() + 0.15f)
                return;
            EXPECT_FALSE(source.IsPlaying());
            source.Play();
            ++plays;
            waited = 0;
        });
        while (plays < 4)
            loop.Run();
        // The closure refers to variables of this round, so its owner has to go before they do.
        Destroy(&owner->GetSceneObject());
        loop.Run();
    }
}

TEST(AudioSource, PlaysAsLongAsItsClipAtItsPitch) {
    // 1/16 s has an exact binary form, so frames add up without rounding errors and can be counted
    // exactly.
    FrameLoop loop(0.0625);
    loop.Run();
    AudioSource& source = MakeSource(1);
    EXPECT_EQ(source.Clip()->Length(), 1);
    EXPECT_FALSE(source.IsPlaying());
    source.Play();
    EXPECT_EQ(FramesOf(source, loop), 16);
    source.SetPitch(2);
    source.Play();
    EXPECT_EQ(FramesOf(source, loop), 8);
    source.Play();
    loop.Run(4);
    // Four frames at double pitch are 4 * 0.0625 * 2 = 0.5 s of the clip. The other 0.5 s takes 1
    // s at half pitch: 16 frames.
    source.SetPitch(0.5f);  // half of the clip has played
    EXPECT_EQ(FramesOf(source, loop), 16);
    source.SetPitch(std::numeric_limits<float>::quiet_NaN());
    source.Play();
    EXPECT_EQ(FramesOf(source, loop), 1000);
}

TEST(AudioSource, StopsPausesAndLoops) {
    FrameLoop loop(0.0625);
    loop.Run();
    AudioSource& source = MakeSource(1);
    source.Play();
    // 12 frames are 0.75 s. The 100 frames of the pause don't count, so 4 remain.
    loop.Run(12);
    source.Pause();
    EXPECT_FALSE(source.IsPlaying());
    loop.Run(100);
    source.Resume();
    EXPECT_EQ(FramesOf(source, loop), 4);
    source.Resume();
    EXPECT_FALSE(source.IsPlaying());

    source.Play();
    loop.Run(12);
    source.Stop();
    source.Resume();
    EXPECT_FALSE(source.IsPlaying());
    source.Play();  // from the beginning
    EXPECT_EQ(FramesOf(source, loop), 16);

    source.SetLoop(true);
    EXPECT_FALSE(source.IsPlaying());
    source.Play();
    loop.Run(40);
    EXPECT_TRUE(source.IsPlaying());
    // 40 frames are 2.5 s: two whole rounds and half of a third, which leaves 8 frames.
    EXPECT_EQ(source.Position(), 0.5);
    source.SetLoop(false);  // this round is the last
    EXPECT_EQ(FramesOf(source, loop), 8);
}

TEST(AudioSource, WithoutAClipOrAnActiveObjectNothingPlays) {
    FrameLoop loop;
    loop.Run();
    AudioSource& source = MakeSource(1);
    AudioClip* clip = source.Clip();
    source.Play();
    source.SetClip(nullptr);
    EXPECT_FALSE(source.IsPlaying());
    source.Play();
    EXPECT_FALSE(source.IsPlaying());
    source.SetClip(clip);
    source.Play();
    // Switching the object off ends the sound, and switching it on again doesn't bring it back.
    source.GetSceneObject().SetActive(false);
    source.GetSceneObject().SetActive(true);
    EXPECT_FALSE(source.IsPlaying());
    source.Play();
    DestroyNow(clip);
    EXPECT_FALSE(source.IsPlaying());
    EXPECT_EQ(source.Position(), 0);
    loop.Run();
}

TEST(AudioListener, TheOneThatIsSwitchedOnCounts) {
    FrameLoop loop;
    EXPECT_EQ(AudioListener::Current(), nullptr);
    AudioListener* scene = SceneObject::Create("Scene's")->AddComponent<AudioListener>();
    AudioListener* own = SceneObject::Create("Own")->AddComponent<AudioListener>();
    // Both are enabled here, and the later one wins. The earlier one takes over when that is
    // disabled or destroyed.
    EXPECT_EQ(AudioListener::Current(), own);
    own->SetEnabled(false);
    EXPECT_EQ(AudioListener::Current(), scene);
    own->SetEnabled(true);
    DestroyNow(&own->GetSceneObject());
    EXPECT_EQ(AudioListener::Current(), scene);
    scene->GetSceneObject().SetActive(false);
    EXPECT_EQ(AudioListener::Current(), nullptr);
}

TEST_F(ScriptFixture, PlaySounds) {
    FrameLoop loop(0.25);
    loop.Run();
    State->Globals().Set("Beep", ScriptValue(new AudioClip(ToneFile(1))));
    EXPECT_EQ(Run(R"(
        Source = SceneObject.New('Beeper'):AddComponent('AudioSource')
        Source.Clip, Source.Volume, Source.Loop = Beep, 0.5, false
        Source.SpatialBlend, Source.MinDistance, Source.MaxDistance = 1, 0, 20
        Source.Rolloff = AudioRolloffMode.Linear
        Source:Play()
        AudioListener.MasterVolume = 0.25
        return Source.Clip.Length .. ' ' .. tostring(Source.IsPlaying) .. ' ' .. AudioListener.MasterVolume .. ' ' .. Source.Rolloff
    )"),
              "1 true 0.25 1");
    // Four frames of 0.25 s use up the clip of 1 s. A source without a clip gives the script nil.
    loop.Run(4);
    EXPECT_EQ(Run("Source.Clip = nil return tostring(Source.IsPlaying) .. tostring(Source.Clip)"), "falsenil");
}
