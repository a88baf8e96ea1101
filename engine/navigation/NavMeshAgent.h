#pragma once

#include "engine/navigation/NavMeshPath.h"
#include "engine/navigation/NavMeshSurface.h"
#include "engine/object/Behaviour.h"

#include <vector>

template <class T> class Class;

// How much an agent avoids others on its way. It has no effect: agents pass through each other.
enum class ObstacleAvoidance : int { None = 0, Low = 1, Medium = 2, Good = 3, High = 4 };

// Walks its object over the mesh: the ground of a NavMeshSurface.
//
// When it is enabled, its object is put on the mesh at once, if there is ground within 1. When something else moves the
// object, the agent goes along. While the agent is disabled, it can't be sent anywhere, moved or stopped.
class NavMeshAgent : public Behaviour {
public:
    bool IsOnNavMesh();  // whether the agent is enabled and stands on the ground of a NavMeshSurface

    float Radius() const { return m_Radius; }  // has no effect: the ground is baked for the Radius of its NavMeshSurface
    void SetRadius(float radius) { m_Radius = radius; }
    float Height() const { return m_Height; }  // has no effect: the ground is baked for the Height of its NavMeshSurface
    void SetHeight(float height) { m_Height = height; }
    float Speed() const { return m_Speed; }  // in units a second
    void SetSpeed(float unitsPerSecond) { m_Speed = unitsPerSecond; }
    // How soon an agent that sets out gets its Speed, in units per second squared.
    float Acceleration() const { return m_Acceleration; }
    void SetAcceleration(float acceleration) { m_Acceleration = acceleration; }
    float AngularSpeed() const { return m_AngularSpeed; }  // in degrees a second; only counts if TurnsObject is true
    void SetAngularSpeed(float degreesPerSecond) { m_AngularSpeed = degreesPerSecond; }
    float StoppingDistance() const { return m_StoppingDistance; }  // the agent has arrived when less than this is left of its way
    void SetStoppingDistance(float distance) { m_StoppingDistance = distance; }
    ObstacleAvoidance AvoidanceQuality() const { return m_Avoidance; }  // has no effect: agents walk through each other
    void SetAvoidanceQuality(ObstacleAvoidance quality) { m_Avoidance = quality; }
    // Whether the agent turns its object in the direction in which it walks.
    bool TurnsObject() const { return m_TurnsObject; }
    void SetTurnsObject(bool turns) { m_TurnsObject = turns; }

    // Finds the way at once. Returns false, and keeps the old way, when the agent is not on the mesh or there is no
    // ground within 10 of the point. If the point can't be reached, the agent walks as near as it gets.
    bool SetDestination(const Vector3& point);
    // The last destination that was accepted, also after arrival. The object's position if there was none since the agent was
    // last enabled or warped.
    Vector3 Destination() const;
    bool HasPath() const { return !m_Way.empty(); }  // whether there is a way ahead, also for a stopped agent
    // Length of the way ahead: 0 without one, infinite off the mesh. The agent has arrived, and drops its way, as soon as this
    // is 0 or below the stopping distance.
    float RemainingDistance();
    void ResetPath() { EndWay(); }  // drops the way: the agent stands still until it gets a new destination

    // Moves the object to the ground nearest to the point, within 1. Without any, puts it at the point, off the mesh,
    // and returns false. Drops the way and ends a stop.
    bool Warp(const Vector3& point);
    // Moves the object by this much along the ground, up to its border. An agent on its way walks on from there.
    void Move(const Vector3& offset);
    // A stopped agent keeps its way, and a new destination doesn't move it either, until it resumes.
    bool IsStopped() const { return m_IsStopped; }
    void SetStopped(bool stopped);
    void Stop() { SetStopped(true); }     // halts the agent until Resume
    void Resume() { SetStopped(false); }  // lets a stopped agent walk on

    // Finds the way from the agent to the ground nearest to a point, without walking it. Returns false when no way leads to
    // that ground; the path then ends as near to it as possible, or is empty.
    bool CalculatePath(const Vector3& target, NavMeshPath& path);

    // The main loop's part: all agents walk on by one frame.
    static void WalkAll();

    void OnEnabled() override;
    void OnDisabled() override;

private:
    static const Class<NavMeshAgent> s_Class;

    void Walk(float seconds);
    void EndWay();
    void FollowObject();
    bool FindWay(const Vector3& point);
    void Place(const NavMeshSurface::Spot& spot);
    void TurnTo(const Vector3& direction, float seconds);

    float m_Radius = 0.5f, m_Height = 2;
    float m_Speed = 3.5f, m_Acceleration = 8, m_AngularSpeed = 120;
    float m_StoppingDistance = 0;
    ObstacleAvoidance m_Avoidance = ObstacleAvoidance::High;
    bool m_TurnsObject = true;
    bool m_IsStopped = false;

    NavMeshSurface::Spot m_Spot;       // under its object; none: off the mesh
    Vector3 m_ObjectPosition;          // as last seen: any difference is a move by something else
    int m_MeshVersion = -1;
    std::vector<Vector3> m_Way;        // corners ahead
    Vector3 m_Destination;
    bool m_HasDestination = false;
    // The last search for a way. m_FoundWay is its result.
    struct Search {
        Vector3 From, To;
        int MeshVersion = -1;
    };
    Search m_LastSearch;
    std::vector<Vector3> m_FoundWay;
    float m_CurrentSpeed = 0;
};
