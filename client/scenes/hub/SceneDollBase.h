#pragma once

#include "client/actors/dolls/DollControl.h"
#include "client/anim/TimerMgr.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

// A scene with characters: finds them by name, and releases all of them when it is destroyed. Until then, it also runs timers for scripts.
//
// A doll is a character's object. Its name, which is also its key in m_DollDict, is the character's id with the ending "_doll".
class SceneDollBase : public Behaviour {
public:
    // Cancels all timers and releases all dolls, also those whose models still load.
    void ReleaseAll();

    // Calls back once, after so much game time. Timers only run while this component is active.
    void SetDelayTimeCallback(float delaySeconds, const Callback<void()>& callback);
    // Calls back in this frame or the next, and then at this interval until the returned timer is stopped or ReleaseAll is called.
    TimerMgr::Handle SetCDTimeCallback(float everySeconds, const Callback<void()>& callback);
    // Calls back after the delay, and then at this interval until ReleaseAll.
    void SetCDTimeCallbackWithDelay(float delaySeconds, float everySeconds, const Callback<void()>& callback);

    void OnFrame() override;
    void OnDestroyed() override { ReleaseAll(); }

protected:
    // If there is a doll with this id already, returns it as it is and doesn't call back. A new doll gets this local
    // position below the parent, and the same local rotation as the parent.
    DollControl* AddDoll(const std::string& modelName, int modelScale, const std::string& dollId, Transform* parent, DollTypeEnum dollType,
                         bool withNavAgent, bool isUIShow, bool withCollider, const Vector3& position,
                         const DollControl::LoadOkAction& onLoaded);
    // Removes a doll by its id or, without appendSuffix, by its object's name. Without `release`, the caller has to release it; but a
    // doll whose model still loads is always released, as soon as the model is there.
    void RemoveDoll(const std::string& dollId, bool appendSuffix, bool release);
    DollControl* GetSceneDoll(const std::string& dollId) const;
    void ReleaseAllDolls();  // like ReleaseAll, but timers go on

    // Returns ground within 1 unit of a place that `propose` returns. Asks for up to `Tries` places; null if none of them has any.
    static std::optional<Vector3> FindGround(const std::function<Vector3()>& propose);
    static constexpr int Tries = 30;  // how many random places are tried

    std::map<std::string, Ref<DollControl>> m_DollDict;
    std::vector<Ref<DollControl>> m_ReleaseWaitList;  // removed while their models loaded
    TimerMgr m_TimerManager;

private:
    static const Class<SceneDollBase> s_Class;
};
