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
// A doll's id gets the ending "_doll", as the name of its object and in the registry.
class SceneDollBase : public Behaviour {
public:
    // Cancels all timers and releases all dolls, also those whose models still load.
    void ReleaseAll();

    // Calls back once. As below, that is game time, and only while this is active.
    void SetDelayTimeCallback(float delaySeconds, const Callback<void()>& callback);
    // Calls back now and then again and again, until somebody stops the timer.
    TimerMgr::Handle SetCDTimeCallback(float everySeconds, const Callback<void()>& callback);
    // The same, but not before the delay has passed.
    void SetCDTimeCallbackWithDelay(float delaySeconds, float everySeconds, const Callback<void()>& callback);

    void OnFrame() override;
    void OnDestroyed() override { ReleaseAll(); }

protected:
    // If there is a doll with this id already, returns it as it is and doesn't call back. A new one stands at this place below the
    // parent; its local rotation is the same as the parent's.
    DollControl* AddDoll(const std::string& modelName, int modelScale, const std::string& dollId, Transform* parent, DollTypeEnum dollType,
                         bool withNavAgent, bool isUIShow, bool withCollider, const Vector3& position,
                         const DollControl::LoadOkAction& onLoaded);
    // Removes a doll by its id or, without appendSuffix, by its object's name. Without `release`, the caller has to release it; but a
    // doll whose model still loads is always released, as soon as the model is there.
    void RemoveDoll(const std::string& dollId, bool appendSuffix, bool release);
    DollControl* GetSceneDoll(const std::string& dollId) const;
    void ReleaseAllDolls();  // and no timers

    // Returns ground within 1 unit of a place that `propose` returns. Asks for up to `Tries` places; null if none of them has any.
    static std::optional<Vector3> FindGround(const std::function<Vector3()>& propose);
    static constexpr int Tries = 30;  // for a random place

    std::map<std::string, Ref<DollControl>> m_DollDict;
    std::vector<Ref<DollControl>> m_ReleaseWaitList;  // removed while their models loaded
    TimerMgr m_TimerManager;

private:
    static const Class<SceneDollBase> s_Class;
};
