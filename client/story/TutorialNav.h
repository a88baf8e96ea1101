#pragma once

#include "engine/navigation/NavMeshPath.h"
#include "engine/object/Behaviour.h"

#include <memory>
#include <optional>
#include <string>

class GameObjectPool;
class NavMeshAgent;

// Leads the player through the town: a trail of arrows on the ground, from where the player stands to where they should go. It is laid
// anew in each frame in which the player has moved.
class TutorialNav final : public Behaviour {
public:
    static TutorialNav* Instance();  // made when there is none

    float Distance = 1.5f;   // the least distance from arrow to arrow, unless corners of the way are closer together
    float ArrowHeight = -1;  // height of all arrows; below 0, they lie on the ground
    Ref<Transform> _target;  // without a target, the trail stays as it is

    // Lays a trail of copies of the template `arrow`, whose z axis points ahead. Later trails keep the arrows of the first one. Does
    // nothing while GetOwnPlayerObj of the town (GameTownSceneControl) returns nothing.
    void SetTarget(const std::string& arrow, Transform* target);
    void SetTarget(const std::string& arrow, const std::string& targetName);
    void Hide();  // hides the trail until the next SetTarget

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
    std::string m_PoolName;  // the template that was requested last; m_PoolUse is ResourceManager::Generation at that time
    std::optional<int> m_PoolUse;
    int m_PoolRequest = 0;
    Ref<NavMeshAgent> _agent;  // the player's; null before SetTarget and after Hide
    NavMeshPath _path;
};
