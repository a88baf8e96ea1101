#pragma once

#include "client/actors/dolls/DollControl.h"
#include "client/anim/TimerMgr.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

// A scene with characters: has them by name, and takes them all along when it goes. Also keeps the scripts' timers for as long.
//
// A doll's id gets the ending "_doll", as the name of its object and in the registry.
class SceneDollBase : public Behaviour {
public:
    // Nothing that was to come later does any more, and all dolls go, also those whose models still load.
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
    // One that is there already is returned as it is, and its callback never comes. A new one stands at that place below the parent,
    // and is turned against it as that is against its own.
    DollControl* AddDoll(const std::string& modelName, int modelScale, const std::string& dollId, Transform* parent, DollTypeEnum dollType,
                         bool withNavAgent, bool isUIShow, bool withCollider, const Vector3& position,
                         const DollControl::LoadOkAction& onLoaded);
    // By its id, or without the suffix by its object's name. Not released, it is the caller's; but one whose model still loads goes in
    // any case, as soon as that is there.
    void RemoveDoll(const std::string& dollId, bool appendSuffix, bool release);
    DollControl* GetSceneDoll(const std::string& dollId) const;
    void ReleaseAllDolls();  // and no timers

    // Ground within 1 of a place that is proposed anew when there is none.
    static std::optional<Vector3> FindGround(const std::function<Vector3()>& propose);
    static constexpr int Tries = 30;  // for a random place

    std::map<std::string, Ref<DollControl>> m_DollDict;
    std::vector<Ref<DollControl>> m_ReleaseWaitList;  // removed while their models loaded
    TimerMgr m_TimerManager;

private:
    static const Class<SceneDollBase> s_Class;
};
