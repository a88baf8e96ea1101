#pragma once

#include "engine/navigation/NavMeshPath.h"
#include "engine/object/Behaviour.h"

#include <memory>
#include <optional>
#include <string>

class GameObjectPool;
class NavMeshAgent;

// Leads the player through the town: a trail of arrows on the ground, from where he stands to where he should go. It is laid anew in each
// frame in which he has moved.
class TutorialNav final : public Behaviour {
public:
    static TutorialNav* Instance();  // made when there is none

    float Distance = 1.5f;   // from arrow to arrow, or a little more
    float ArrowHeight = -1;  // from 0 on, that of all arrows; else they lie on the ground
    Ref<Transform> _target;  // none: the trail stays as it is

    // Copies of a template, whose z axis is the way ahead. All trails of one guide have the arrows of the first one.
    void SetTarget(const std::string& arrow, Transform* target);
    void SetTarget(const std::string& arrow, const std::string& targetName);
    void Hide();  // until the next SetTarget

    void OnFrame() override;
    void OnDisabled() override;
    void OnDestroyed() override;

private:
    static const Class<TutorialNav> s_Class;

    void LoadArrowPool(const std::string& arrow);
    void OnArrowPoolLoaded(std::shared_ptr<GameObjectPool> pool);
    void EndPoolUse();
    void DrawPath();
    void DrawSegment(Vector3 from, Vector3 to);

    static inline Ref<TutorialNav> _instance;

    std::shared_ptr<GameObjectPool> _arrowPool;
    std::string _arrowTemplateName;
    std::string m_PoolName;  // its template's, which is used since that generation of resources
    std::optional<int> m_PoolUse;
    int m_PoolRequest = 0;
    Ref<NavMeshAgent> _agent;  // the player's; none: there is no trail
    NavMeshPath _path;
};
