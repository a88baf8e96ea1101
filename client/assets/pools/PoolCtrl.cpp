/*
 * Tracks whether a pooled object is in use and gives it back through m_kReleaseFunc, at once or
 * when a delay has run out. A use begins with ComeFrom and Initialize and ends with Release, or
 * with OnTakenBack when the pool acts by itself. OnFrame drives the delay.
 */
#include "client/assets/pools/PoolCtrl.h"

#include "client/assets/pools/GameObjectPool.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/frame/Clock.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <utility>

void PoolCtrl::ComeFrom(GameObjectPool& pool) {
    SetReleaseFunc({&pool, &GameObjectPool::UnSpawn});
    ++m_Turn;
}

// Clears a delay left from an earlier use, which would otherwise release the object in the middle
// of this one.
void PoolCtrl::Initialize(bool pauseWithBattle) {
    m_fReleaseDelay = 0;
    m_bInitialized = true;
    m_bPauseWithBattle = pauseWithBattle;
}

void PoolCtrl::Release() {
    ++m_Turn;
    m_fReleaseDelay = 0;
    // The flag is cleared before the function is called, so a second Release, even one made from
    // within that call, logs an error instead of returning the object twice.
    if (!std::exchange(m_bInitialized, false))
        Log::Error("Release error!" + Name());
    else if (m_kReleaseFunc)
        m_kReleaseFunc(&GetSceneObject());
    else
        Log::Error("m_kReleaseFunc == null");
}

// A new call replaces a delay that is still running. Zero releases immediately, and a negative
// value schedules nothing, since UpdateReleaseTimer ignores it.
void PoolCtrl::Release(float delaySeconds) {
    m_fReleaseDelay = delaySeconds;
    m_DelayedIn = Clock::FrameCount();
    if (delaySeconds == 0)
        Release();
}

// Does the bookkeeping of Release without calling m_kReleaseFunc, because the pool is already
// taking the object back.
void PoolCtrl::OnTakenBack() {
    ++m_Turn;
    m_fReleaseDelay = 0;
    m_bInitialized = false;
}

bool PoolCtrl::UpdateReleaseTimer(float stepSeconds) {
    if (IsBattlePaused && m_bPauseWithBattle)
        return false;
    // Nothing is pending, or the delay was set in this very frame, whose step began before the
    // call and mustn't count.
    if (m_fReleaseDelay <= 0 || m_DelayedIn == Clock::FrameCount())
        return true;
    m_fReleaseDelay -= stepSeconds;
    // A delay of 0.05 with steps of 0.02 goes to 0.03, 0.01 and -0.01, so the third step releases.
    if (m_fReleaseDelay <= 0) {
        m_fReleaseDelay = 0;
        GetTransform().SetPosition({});
        GetTransform().SetLocalPosition({});
        // Spawn sets only position and rotation, so a scale changed during this use would carry
        // over into the next.
        GetTransform().SetLocalScale({1, 1, 1});
        Release();
    }
    return true;
}

void PoolCtrl::OnFrame() { UpdateReleaseTimer(Clock::DeltaTime()); }

// Relies on the order in PoolModule::CreateObject, where Spawn activates the object before
// Initialize marks it as in use. Only an object that is switched on again during its use gets past
// the test.
void PoolCtrl::OnEnabled() {
    if (!m_bInitialized)
        return;  // the object is just leaving its pool: its particles begin anew
    for (Component* const particles : GetSceneObject().GetComponentsInChildren(Class<ParticleSystem>::Info()))
        static_cast<ParticleSystem*>(particles)->Resume();
}

const Class<PoolCtrl> PoolCtrl::s_Class("ZozoRodo.PoolCtrl", [](Builder<PoolCtrl>& c) {
    c.Base<Behaviour>();
    c.Function("SetReleaseFunc", &PoolCtrl::SetReleaseFunc);  // Release gives the object to this function instead of to its pool
    c.Function("IsInitialized", &PoolCtrl::IsInitialized);
    // Scripts that leave out the argument get false: their delay keeps running while the battle is
    // paused.
    c.Function("Initialize", &PoolCtrl::Initialize, Defaults(false));
    c.Function("Release", Overload<>(&PoolCtrl::Release));
    c.Function("Release", Overload<float>(&PoolCtrl::Release));
    // Only kept for scripts: SetReleaseFunc takes functions, too.
    c.Function("ReleaseFunc", CallbackOf<bool(SceneObject*)>, Defaults(nullptr));
});
