#pragma once

#include "client/actors/AnimationCtrl.h"
#include "client/actors/AudioCtrl.h"
#include "client/anim/TimerMgr.h"
#include "client/assets/pools/PoolCtrl.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>

// Places on a character's model where things may hang: objects with these names.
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

// A character out of a pool: what it does, says and suffers. It only goes back by Release() or by dying, never after a delay.
class VantorActorCtrl final : public PoolCtrl {
public:
    using VolumeCtrl = AudioConfig::VolumeCtrl;

    std::shared_ptr<AnimationCtrl> m_kAnimCtrl;  // made when it is first needed, also after scripts took it away
    int ForceID = 0;      // its side
    int FormationID = 0;  // its place there

    // After each spawn, once it stands where it belongs.
    void Initialize(int formationId, int forceId);
    using PoolCtrl::Initialize;
    // Effects and others out of pools that hang on it go back first.
    void Release() override;
    using PoolCtrl::Release;
    bool IsInPool() const;  // what hung on it now would come out with the next one
    bool IsSomebodyElse(int sinceTurn) const { return Turn() != sinceTurn && !IsInPool(); }

    // None when the model has no such object, which is logged the first time.
    SceneObject* GetRoot(RootType type);

    void PlayAnim(AnimType kind) { Player().CallAnim(kind); }
    void PlayAnim(AnimType kind, float fadeSeconds) { Player().CallAnim(kind, fadeSeconds, WrapMode::Default, true); }
    void PlaySpeIdle() { Player().PlaySpeIdle(); }
    void StopAnim() { Player().Stop(); }
    void StopAnim(AnimType kind) { Player().Stop(kind); }
    bool IsPlayingAnim(AnimType kind) { return Player().IsPlayingAnim(kind); }
    void SetAnimSpeed(AnimType kind, float speed) { Player().SetAnimSpeed(kind, speed); }
    float AnimLength(AnimType kind) { return Player().GetAnimLength(kind); }
    bool IsPlayingAnyAnim() { return Player().IsPlaying(); }
    void Sample(AnimType kind, float time) { Player().Sample(GetSceneObject(), kind, time); }
    void PauseAnime(bool pause);  // only its clips, until this says otherwise
    void Pause(bool pause);       // being hurt and dying too

    void Hurt();
    // Goes back to its pool when the death clip ends; the effect, if one is named, comes a second earlier. Who falls already just
    // goes on with it.
    void Die(const std::string& effect);
    bool IsDie() const { return m_bDead; }
    // Once, after its next Release().
    void WhenReleased(const Callback<void()>& callback) { m_OnReleased = callback; }

    // At that place, or at its feet when the model lacks it. With a lifetime of 0, the effect stays until somebody releases it.
    PoolCtrl* PlayEffect(const std::string& effect, RootType place, bool attach, float lifetimeSeconds);
    bool IsOnScreen() const;  // among the pictures of one, or as a picture itself
    // Of a character that a screen shows, effects are for that screen's camera, too, and as far in front.
    void ShowWithIt(SceneObject& effect) const;

    // Hidden, it stands so far below the ground and goes on with what it does.
    void Show(bool show);
    bool IsShow() const { return m_bShow; }
    float Depth() const { return m_bShow ? 0 : HiddenDepth; }  // below where it would be seen
    // Drawn by a screen's camera, among pictures; or in a scene.
    void OrthoGraphicMode(std::string_view sortingLayer, int sortingOrder);
    void PerspectiveMode();
    // In the layer of characters and with its own shadow, after a screen or a ShadowProjector had it.
    void ReturnToScene();

    // None when it has no such voice.
    AudioSource* PlayVoice(VoiceType voice);
    AudioSource* PlayVoice(VoiceType voice, const Vector3& position, bool loop, const VolumeCtrl* ctrl);
    // Either of them, or the one that it has.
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
    bool m_bDead = false;  // gone back to its pool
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
