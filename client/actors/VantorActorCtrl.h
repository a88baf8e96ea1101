#pragma once

#include "client/actors/AnimationCtrl.h"
#include "client/actors/AudioCtrl.h"
#include "client/anim/TimerMgr.h"
#include "client/assets/pools/PoolCtrl.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>

// Places on a character's model where things may hang. Each is an object of the model, such as "Socket_Head" for HEAD.
enum class RootType : int {
    ROOT = 0,
    BODY = 1,
    SHADOW = 2,
    SALARM = 3,
    CHEST = 4,
    CAST = 5,
    HEAD = 6,
    SOCKET_001 = 7,
    SOCKET_002 = 8,
    SOCKET_003 = 9,
    SOCKET_004 = 10,
    SOCKET_005 = 11,
    SOCKET_006 = 12,
    SOCKET_007 = 13,
    SOCKET_008 = 14,
    SOCKET_009 = 15,
    SOCKET_010 = 16,
    SOCKET_011 = 17,
    SOCKET_012 = 18,
    SOCKET_013 = 19,
    SOCKET_014 = 20,
    SOCKET_015 = 21,
    SOCKET_016 = 22,
    SOCKET_017 = 23,
    SOCKET_018 = 24,
    SOCKET_019 = 25,
    SOCKET_020 = 26,
    NAME_01 = 27,
    ROOT_BUFF = 28,
    COLLIDER = 29,
};

// A character out of a pool: what it does, says and suffers. Release() and dying return it to the pool. Release with a delay doesn't: that
// delay never ends.
class VantorActorCtrl final : public PoolCtrl {
public:
    using VolumeCtrl = AudioConfig::VolumeCtrl;

    std::shared_ptr<AnimationCtrl> m_kAnimCtrl;  // made when it is first needed, also after scripts have set it to nil
    int ForceID = 0;      // number of its side in the battle
    int FormationID = 0;  // number of its place on that side

    // Call after each spawn from a pool, once the character has its position. Functions that make characters call it themselves.
    void Initialize(int formationId, int forceId);
    using PoolCtrl::Initialize;
    // First releases effects and other pooled objects that hang on the character.
    void Release() override;
    using PoolCtrl::Release;
    bool IsInPool() const;  // if so, don't attach objects to it: they would appear on the character that next uses this model
    bool IsSomebodyElse(int sinceTurn) const { return Turn() != sinceTurn && !IsInPool(); }

    // Returns nothing when the model has no such object, and logs that the first time.
    SceneObject* GetRoot(RootType type);

    void PlayAnim(AnimType kind) { Player().CallAnim(kind); }
    void PlayAnim(AnimType kind, float fadeSeconds) { Player().CallAnim(kind, fadeSeconds, WrapMode::Default, true); }
    void PlaySpeIdle() { Player().PlaySpeIdle(); }  // plays SPE_IDLE; without a clip for it, IDLE
    void StopAnim() { Player().Stop(); }            // stops all clips
    void StopAnim(AnimType kind) { Player().Stop(kind); }
    bool IsPlayingAnim(AnimType kind) { return Player().IsPlayingAnim(kind); }
    void SetAnimSpeed(AnimType kind, float speed) { Player().SetAnimSpeed(kind, speed); }
    float AnimLength(AnimType kind) { return Player().GetAnimLength(kind); }
    bool IsPlayingAnyAnim() { return Player().IsPlaying(); }
    // Poses the model as in the clip of this kind at that time, in seconds.
    void Sample(AnimType kind, float time) { Player().Sample(GetSceneObject(), kind, time); }
    void PauseAnime(bool pause);  // pauses only its clips: Pause(false) doesn't resume them
    void Pause(bool pause);       // pauses its clips, and also the timers with which Hurt and Die end

    void Hurt();  // plays HURT from its beginning, then IDLE
    // Plays the death clip, after which the character goes back to its pool. The effect, if one is named, starts a second before the
    // clip's end, or at its end if the clip is shorter than that. An inactive character goes back at once, without clip and effect.
    // Does nothing when the character is dying already.
    void Die(const std::string& effect);
    bool IsDie() const { return m_bDead; }
    // Sets a function that is called once, after the next Release().
    void WhenReleased(const Callback<void()>& callback) { m_OnReleased = callback; }

    // Plays an effect at that place of the model, or at the character's feet when the model lacks the place. With a lifetime of 0, the
    // effect stays until it is released. Returns nothing, and logs an error, when the effect's template isn't loaded.
    PoolCtrl* PlayEffect(const std::string& effect, RootType place, bool attach, float lifetimeSeconds);
    bool IsOnScreen() const;  // whether a UI screen shows the character, among its controls or as a picture
    // If a UI screen shows the character, gives the effect the same layer and sorting: so the screen's camera draws the
    // effect, too, and as far in front.
    void ShowWithIt(SceneObject& effect) const;

    // Hides the character by moving it far below the ground, where it goes on with what it does; or brings it back.
    void Show(bool show);
    bool IsShow() const { return m_bShow; }
    float Depth() const { return m_bShow ? 0 : HiddenDepth; }  // how far below its place it is hidden; 0 when shown
    // For a character among the controls of a screen, as CreateUIModel of ShowUIModel makes it. Sets the model's sorting layer and
    // order, which decide what the model covers. With a "WenkGame/Character" shader, the model is also lit from the front, and drawn in
    // perspective although the screen's camera is orthographic. PerspectiveMode undoes all this: call it before the character is
    // released, else the next character with this model is drawn like this, too.
    void OrthoGraphicMode(std::string_view sortingLayer, int sortingOrder);
    void PerspectiveMode();  // draws the character as in a scene again, after OrthoGraphicMode
    // Puts the model back in the layer of characters and shows its own shadow, which a screen or a ShadowProjector may have changed.
    void ReturnToScene();

    // Returns nothing when the character has no such voice.
    AudioSource* PlayVoice(VoiceType voice);
    AudioSource* PlayVoice(VoiceType voice, const Vector3& position, bool loop, const VolumeCtrl* ctrl);
    // Plays one of the two voices by chance. If the character has only one of them, plays that one.
    AudioSource* RandomPlayVoice(VoiceType a, VoiceType b) { return RandomPlayVoice(a, b, {}, false, nullptr); }
    AudioSource* RandomPlayVoice(VoiceType a, VoiceType b, const Vector3& position, bool loop, const VolumeCtrl* ctrl);

    bool UpdateReleaseTimer(float stepSeconds) override;

private:
    static const Class<VantorActorCtrl> s_Class;
    static constexpr float HiddenDepth = 1000;

    AnimationCtrl& Player();
    void FindVoice();
    void ClearTimers();
    void OnHurtEnd();
    void OnDieEnd();
    void AddEventTimer(Timer::EventHandler onEnd, float seconds);
    void SetRenderMode(bool orthographic, int queue, std::string_view sortingLayer, int sortingOrder);

    std::map<RootType, Ref<SceneObject>> m_kRootCache;
    bool m_IsFalling = false;
    bool m_bDead = false;  // has died, and gone back to its pool
    Callback<void()> m_OnReleased;
    TimerMgr m_kEventTimers, m_kAnimTimers;
    Vector3 m_kOriginPos;
    bool m_bShow = true;
    bool m_bPause = false, m_bAnimPaused = false;
    std::string m_SortingLayer = "Default";
    int m_SortingOrder = 0;
    TimerMgr::Handle m_kHurtTimer;
    Ref<AudioCtrl> m_kAudioCtrl;
};
