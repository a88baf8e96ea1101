#include "client/story/TutorialNav.h"

#include "client/actors/dolls/DollControl.h"
#include "client/assets/ResourceManager.h"
#include "client/assets/pools/GameObjectPool.h"
#include "client/scenes/hub/GameTownSceneControl.h"
#include "engine/log/Log.h"
#include "engine/math/Math.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/object/Class.h"

#include <algorithm>

namespace {

constexpr std::size_t MostCorners = 32;
constexpr float MostArrows = 1000;  // between two corners of the way, however small Distance is

}  // namespace

TutorialNav* TutorialNav::Instance() {
    if (!_instance)
        _instance = SceneObject::Create("__TutorialNav")->AddComponent<TutorialNav>();
    return _instance.Get();
}

// --- Where it leads ---

void TutorialNav::SetTarget(const std::string& arrow, Transform* target) {
    if (!target)
        return;
    _arrowTemplateName = arrow;
    GetSceneObject().SetActive(true);
    const GameTownSceneControl* const town = GameTownSceneControl::GetInst();
    const DollControl* const player = town && town->GetOwnPlayerObj() ? town->OwnPlayerDC() : nullptr;
    if (!player || !player->NavAgent())
        return;
    _agent = player->NavAgent();
    _target = target;
    if (_arrowPool)
        DrawPath();
    else if (!m_PoolUse || m_PoolName != arrow)
        LoadArrowPool(arrow);  // else the arrows are being loaded, or don't exist
}

void TutorialNav::SetTarget(const std::string& arrow, const std::string& targetName) {
    SceneObject* const target = SceneObject::Find(targetName);
    if (!target)
        return Log::Error("target is null.");
    SetTarget(arrow, &target->GetTransform());
}

void TutorialNav::Hide() { GetSceneObject().SetActive(false); }

void TutorialNav::OnFrame() {
    const bool isReplaced = _agent.Id() != 0 && !_agent;  // the player has got a new doll, with another look
    if (!_arrowPool || _arrowTemplateName.empty() || !(isReplaced || (_agent && _agent->GetTransform().HasChanged())))
        return;
    if (_agent)
        _agent->GetTransform().SetHasChanged(false);
    SetTarget(_arrowTemplateName, _target.Get());
}

void TutorialNav::OnDisabled() {
    _agent = nullptr;
    if (_arrowPool)
        _arrowPool->UnSpawnAll();
}

void TutorialNav::OnDestroyed() {
    if (_arrowPool)
        _arrowPool->ClearAll(true);
    EndPoolUse();
}

// --- Its arrows ---

void TutorialNav::LoadArrowPool(const std::string& arrow) {
    EndPoolUse();
    m_PoolName = arrow;
    m_PoolUse = ResourceManager::Generation();
    m_PoolRequest = ResourceManager::LoadPrefabAsyncAndCreatePool(arrow, {this, &TutorialNav::OnArrowPoolLoaded});
}

void TutorialNav::OnArrowPoolLoaded(std::shared_ptr<GameObjectPool> pool) {
    if (!pool)
        return EndPoolUse();
    _arrowPool = std::move(pool);
    if (_agent && _target)
        DrawPath();
}

void TutorialNav::EndPoolUse() {
    if (const std::optional<int> use = std::exchange(m_PoolUse, {}))
        ResourceManager::EndUse(m_PoolName, *use, m_PoolRequest);
}

void TutorialNav::DrawPath() {
    _arrowPool->UnSpawnAll();
    if (!_agent->CalculatePath(_target->Position(), _path))
        Log::Warning("找不到寻路路径。");
    const std::vector<Vector3> corners = _path.Corners;  // copied: scripts of an arrow may calculate another path
    for (std::size_t i = 1; i < std::min(corners.size(), MostCorners); ++i)
        DrawSegment(corners[i - 1], corners[i]);
}

// Lays no arrow at the end of the segment: the next segment begins there with one.
void TutorialNav::DrawSegment(Vector3 from, Vector3 to) {
    if (ArrowHeight >= 0)
        from.y = to.y = ArrowHeight;
    const Vector3 way = to - from;
    const int count = Distance > 0 ? Math::TruncateToInt(std::clamp(way.Length() / Distance, 1.0f, MostArrows)) : 1;
    const Quaternion ahead = Quaternion::Look(way);
    for (int i = 0; i < count; ++i)
        _arrowPool->SpawnAny(from + way * (static_cast<float>(i) / static_cast<float>(count)), ahead);
}

const Class<TutorialNav> TutorialNav::s_Class("TutorialNav", [](Builder<TutorialNav>& c) {
    c.Base<Behaviour>();
    c.Property("Instance", &TutorialNav::Instance);
    c.Function("SetTarget", Overload<const std::string&, Transform*>(&TutorialNav::SetTarget));
    c.Function("SetTarget", Overload<const std::string&, const std::string&>(&TutorialNav::SetTarget));
    c.Function("Hide", &TutorialNav::Hide);
    c.Variable("_target", &TutorialNav::_target);
    c.Variable("Distance", &TutorialNav::Distance);
    c.Variable("ArrowHeight", &TutorialNav::ArrowHeight);
});
