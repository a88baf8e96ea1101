#pragma once

#include "engine/object/Behaviour.h"
#include "engine/script/Callback.h"

class GameObjectPool;
template <class T> class Class;

// Puts its object back into the pool that it came from, at once or after a delay.
class PoolCtrl : public Behaviour {
public:
    using ReleaseFunc = Callback<bool(SceneObject*)>;  // returns whether the pool took the object

    static inline bool IsBattlePaused = false;  // set by VantorBattleEngine::Pause

    // Call when the object has come out of this pool: Release then puts it back there.
    void ComeFrom(GameObjectPool& pool);
    void SetReleaseFunc(ReleaseFunc release) { m_kReleaseFunc = std::move(release); }
    // A number that changes whenever the object leaves its pool or goes back. Code that keeps the object for later also keeps this
    // number: if it has changed, the object was released meanwhile, and may be in use by others.
    int Turn() const { return m_Turn; }
    bool IsInitialized() const { return m_bInitialized; }  // whether the object is in use
    virtual void PreloadSync() {}  // creates in advance what the object needs while it is in use
    // Marks the object as in use. With pauseWithBattle, the delay of Release stands still while the battle is paused.
    virtual void Initialize(bool pauseWithBattle);
    virtual void Release();  // gives the object back to its pool
    virtual void Release(float delaySeconds);
    // Called when the pool takes the object back without a Release.
    virtual void OnTakenBack();
    // Counts the delay of Release down. Returns false while the object is paused together with the battle.
    virtual bool UpdateReleaseTimer(float stepSeconds);

    void OnFrame() override;
    // Resumes the object's particle systems, which stop while it is inactive.
    void OnEnabled() override;

protected:
    ReleaseFunc m_kReleaseFunc;
    bool m_bInitialized = false;
    float m_fReleaseDelay = 0;
    bool m_bPauseWithBattle = true;

private:
    static const Class<PoolCtrl> s_Class;

    int m_Turn = 0;
    int m_DelayedIn = 0;  // the frame in which Release was called: the delay begins after it
};
