#pragma once

#include "engine/navigation/NavMeshData.h"
#include "engine/object/Behaviour.h"

#include <cstdint>
#include <memory>
#include <vector>

template <class T> class Class;

// Ground to walk on. Content adds a NavMeshSurface to the object that holds the ground and all that stands in the way:
//
//     Object "Town" {NavMeshSurface, Object "Ground" {BoxCollider {Size = {40, 1, 40}}}, ...}
//
// omni-pack bakes the ground from the colliders on this object and its descendants, at the places that the scene or template
// gives them. It leaves out colliders that are triggers, disabled or on inactive objects.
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
    // Finds the nearest place on any surface. Places where an active obstacle stands are closed, and only found with closedToo.
    static Spot Find(const Vector3& point, float maxDistance, bool closedToo = false);

    struct Way {
        std::vector<Vector3> Corners;  // from the start on
        bool IsComplete = false;       // it leads to the end, and not only near it
    };
    // Finds the way between two places. From a closed one, it leads straight out first.
    static Way FindWay(const Spot& from, const Spot& to);
    // Goes from a place towards a point, as far as possible in a straight line and gliding along borders.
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

    Walkable* GetWalkable();  // null when there is nothing to walk on

    // The agents for which omni-pack bakes the ground: their radius, height, highest step and steepest slope in degrees.
    float m_Radius = 0.3f, m_Height = 1.7f, m_StepHeight = 0.4f, m_MaxSlope = 45;
    float m_CellSize = 0;  // of the grid with which omni-pack measures the ground; 0: chosen by Radius and the ground's size

    NavMeshData m_Baked;                   // made by omni-pack: content leaves it out
    std::unique_ptr<Walkable> m_Walkable;  // made on first use
    bool m_IsBuilt = false;
};
