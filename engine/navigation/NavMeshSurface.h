#pragma once

#include "engine/navigation/NavMeshData.h"
#include "engine/object/Behaviour.h"

#include <cstdint>
#include <memory>
#include <vector>

template <class T> class Class;

// Ground to walk on. In content, one on the object that holds the ground and all that stands in the way is enough:
//
//     Object "Town" {NavMeshSurface, Object "Ground" {BoxCollider {Size = {40, 1, 40}}}, ...}
//
// omni-pack bakes it from all colliders there that are no triggers, at the places that the scene or template gives them.
class NavMeshSurface : public Behaviour {
public:
    NavMeshSurface();
    ~NavMeshSurface() override;

    // A place on a surface.
    struct Spot {
        Ref<NavMeshSurface> Surface;
        std::uint32_t Polygon = 0;
        Vector3 Position;

        explicit operator bool() const { return static_cast<bool>(Surface); }
    };
    // The nearest one on any surface. Closed are those where an obstacle stands.
    static Spot Find(const Vector3& point, float maxDistance, bool closedToo = false);

    struct Way {
        std::vector<Vector3> Corners;  // from the start on
        bool IsComplete = false;       // it leads to the end, and not only near it
    };
    // From a closed place, it leads straight out first.
    static Way FindWay(const Spot& from, const Spot& to);
    // As far as one gets in a straight line, gliding along borders.
    static Spot Slide(const Spot& from, const Vector3& to);

    // Rises whenever places open or close, or surfaces come and go.
    static int Version() { return s_Version; }
    static void NoteChange() { ++s_Version; }

    void OnCreated() override;
    void OnDestroyed() override;
    void OnEnabled() override { NoteChange(); }
    void OnDisabled() override { NoteChange(); }

private:
    struct Walkable;

    static const Class<NavMeshSurface> s_Class;
    static int s_Version;

    Walkable* GetWalkable();  // none when there is nothing to walk on

    // For omni-pack: who walks here.
    float m_Radius = 0.3f, m_Height = 1.7f, m_StepHeight = 0.4f, m_MaxSlope = 45;
    float m_CellSize = 0;  // of the grid that it is measured with; 0: as fits the size

    NavMeshData m_Baked;
    std::unique_ptr<Walkable> m_Walkable;  // made when somebody first asks
    bool m_IsBuilt = false;
};
