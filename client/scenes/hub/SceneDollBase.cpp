/*
 * Owns the dolls of a scene from creation to release, and runs the scene's timers. AddDoll enters
 * a doll in m_DollDict under its object's name, and RemoveDoll takes it out again. If its model
 * isn't there yet, the doll moves to m_ReleaseWaitList, where OnFrame ends it once loading is
 * over. ReleaseAll cancels the timers and ends the dolls in both containers.
 */
#include "client/scenes/hub/SceneDollBase.h"

#include "engine/frame/Clock.h"
#include "engine/navigation/NavMesh.h"
#include "engine/object/Class.h"

#include <utility>

namespace {

constexpr const char* Suffix = "_doll";

}  // namespace

DollControl* SceneDollBase::GetSceneDoll(const std::string& dollId) const {
    // The id "7" is looked up as "7_doll". An entry whose doll has been destroyed gives null, just
    // like a missing one.
    const auto found = m_DollDict.find(dollId + Suffix);
    return found == m_DollDict.end() ? nullptr : found->second.Get();
}

DollControl* SceneDollBase::AddDoll(const std::string& modelName, int modelScale, const std::string& dollId, Transform* parent,
                                    DollTypeEnum dollType, bool withNavAgent, bool isUIShow, bool withCollider, const Vector3& position,
                                    const DollControl::LoadOkAction& onLoaded) {
    if (DollControl* const present = GetSceneDoll(dollId))
        return present;
    const std::string name = dollId + Suffix;
    const Vector3 rotation = parent ? parent->LocalEulerAngles() : Vector3();
    DollControl* const doll = DollControl::CreateDollAsync(
        modelName, modelScale, name, parent, position, rotation, dollType, withNavAgent, isUIShow, withCollider, onLoaded, false, 500, 500);
    // Assigns as well as inserts, because a dead entry may still be there under this name.
    m_DollDict.insert_or_assign(name, doll);
    return doll;
}

void SceneDollBase::RemoveDoll(const std::string& dollId, bool appendSuffix, bool release) {
    const auto found = m_DollDict.find(appendSuffix ? dollId + Suffix : dollId);
    if (found == m_DollDict.end())
        return;
    const Ref<DollControl> doll = found->second;
    // The id is free from here on: AddDoll can create a new doll with it while the old one still
    // waits for its release.
    m_DollDict.erase(found);
    if (!doll)
        return;
    if (!doll->ActorCtrl()) {
        doll->GetSceneObject().SetActive(false);  // its name and its colliders are there before its model
        m_ReleaseWaitList.push_back(doll);
    } else if (release)
        doll->Release();
}

void SceneDollBase::ReleaseAll() {
    m_TimerManager.Clear();
    ReleaseAllDolls();
}

void SceneDollBase::ReleaseAllDolls() {
    // Emptying the member first lets the loop run over its own map, whatever End may lead to.
    for (const auto& [name, doll] : std::exchange(m_DollDict, {}))
        if (doll)
            doll->End();
    for (const Ref<DollControl>& doll : std::exchange(m_ReleaseWaitList, {}))  // also those whose models are never found
        if (doll)
            doll->End();
}

void SceneDollBase::OnFrame() {
    m_TimerManager.OnUpdate(Clock::DeltaTime());
    // Goes through a copy, because the loop erases from the list itself.
    for (const Ref<DollControl>& doll : std::vector(m_ReleaseWaitList)) {
        if (doll && doll->IsLoading())
            continue;
        std::erase(m_ReleaseWaitList, doll);
        if (doll)
            doll->End();
    }
}

void SceneDollBase::SetDelayTimeCallback(float delaySeconds, const Callback<void()>& callback) {
    m_TimerManager.Wait(delaySeconds, callback);
}

TimerMgr::Handle SceneDollBase::SetCDTimeCallback(float everySeconds, const Callback<void()>& callback) {
    // The -1 stands for repeating without end; the first call has no delay.
    return m_TimerManager.Wait(0, -1, everySeconds, callback);
}

void SceneDollBase::SetCDTimeCallbackWithDelay(float delaySeconds, float everySeconds, const Callback<void()>& callback) {
    m_TimerManager.Wait(delaySeconds, -1, everySeconds, callback);
}

std::optional<Vector3> SceneDollBase::FindGround(const std::function<Vector3()>& propose) {
    // Asks `propose` anew for every try, so it has to vary its answers for further tries to be of
    // use.
    for (int i = 0; i < Tries; ++i)
        if (const auto ground = NavMesh::Sample(propose(), 1))
            return ground;
    return {};
}

const Class<SceneDollBase> SceneDollBase::s_Class("SceneDollBase", [](Builder<SceneDollBase>& c) {
    c.Base<Behaviour>();
    c.Function("ReleaseAll", &SceneDollBase::ReleaseAll);
    c.Function("SetDelayTimeCallback", &SceneDollBase::SetDelayTimeCallback);
    c.Function("SetCDTimeCallback", &SceneDollBase::SetCDTimeCallback);
    c.Function("SetCDTimeCallbackWithDelay", &SceneDollBase::SetCDTimeCallbackWithDelay);
});
