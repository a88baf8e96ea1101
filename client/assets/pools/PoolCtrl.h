#pragma once

#include "engine/object/Behaviour.h"
#include "engine/script/Callback.h"

class GameObjectPool;
template <class T> class Class;

// On everything that comes out of a pool: brings it back there, at once or after a while.
class PoolCtrl : public Behaviour {
public:
    using ReleaseFunc = Callback<bool(SceneObject*)>;  // whether the pool took it

    static inline bool IsBattlePaused = false;  // what VantorBattleEngine::Pause was told last

    // It has come out of this pool, to which it will go back.
    void ComeFrom(GameObjectPool& pool);
    void SetReleaseFunc(ReleaseFunc release) { m_kReleaseFunc = std::move(release); }
    // Another one as soon as it has been released, or serves somebody else.
    int Turn() const { return m_Turn; }
    bool IsInitialized() const { return m_bInitialized; }  // in use
    virtual void PreloadSync() {}  // makes ready what it will need, so that its use makes nothing new
    virtual void Initialize(bool pauseWithBattle);
    virtual void Release();
    virtual void Release(float delaySeconds);
    // Its pool takes it back in the middle of what it does.
    virtual void OnTakenBack();
    // Counts the delay down. False while the battle stands still and this with it.
    virtual bool UpdateReleaseTimer(float stepSeconds);

    void OnFrame() override;
    // Sparks go out with what they hang on. When that is shown again, they are, too.
    void OnEnabled() override;

protected:
    ReleaseFunc m_kReleaseFunc;
    bool m_bInitialized = false;
    float m_fReleaseDelay = 0;
    bool m_bPauseWithBattle = true;

private:
    static const Class<PoolCtrl> s_Class;

    int m_Turn = 0;
    int m_DelayedIn = 0;  // this frame: the delay begins after it
};
