/*
 * Moves objects along ways over the walkable ground, one step a frame. SetDestination fills m_Way
 * with corners, and WalkAll has each enabled agent use them up at its current speed. m_Spot is the
 * agent's place on the mesh and m_ObjectPosition the object's position as last seen; FollowObject
 * compares that with the Transform and searches again after a difference or a new mesh version.
 * Methods that rely on m_Spot therefore go through FollowObject first, mostly by way of
 * IsOnNavMesh.
 */
#include "engine/navigation/NavMeshAgent.h"

#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>
#include <limits>

namespace {

// The first limits how far ground may be from the agent itself, the second how far it may be from
// a destination.
constexpr float StandsWithin = 1, WalksWithin = 10;

std::vector<NavMeshAgent*> s_Agents;  // enabled ones

Vector3 Flat(const Vector3& v) { return {v.x, 0, v.z}; }

}  // namespace

void NavMeshAgent::OnEnabled() {
    s_Agents.push_back(this);
    // Besides finding the ground, this clears the way, destination and stop left from before the
    // agent was disabled.
    Warp(GetTransform().Position());
}

void NavMeshAgent::OnDisabled() {
    std::erase(s_Agents, this);
    m_Spot = {};
    m_Way.clear();
}

void NavMeshAgent::WalkAll() {
    const float seconds = Clock::DeltaTime();
    // Goes over a copy, because a change to s_Agents during the loop would invalidate its
    // iterators.
    for (NavMeshAgent* agent : std::vector(s_Agents))
        agent->Walk(seconds);
}

void NavMeshAgent::Walk(float seconds) {
    if (m_Way.empty() || m_IsStopped) {
        // An agent that resumes or gets a new way later thus speeds up from 0 again.
        m_CurrentSpeed = 0;
        return;
    }
    FollowObject();
    if (!m_Spot || seconds <= 0)
        return;
    // The test for 0 is needed because nothing is below the default stopping distance of 0.
    if (const float remaining = RemainingDistance(); remaining < m_StoppingDistance || remaining == 0)
        return EndWay();

    // With the default values and frames of 0.1 seconds, the speed goes 0.8, 1.6, 2.4, 3.2 and
    // then stays at 3.5. A lowered Speed takes effect at once.
    m_CurrentSpeed = std::min(m_CurrentSpeed + m_Acceleration * seconds, m_Speed);
    float left = m_CurrentSpeed * seconds;
    const Vector3 start = m_Spot.Position;
    NavMeshSurface::Spot spot = m_Spot;
    // The way is straight from corner to corner as seen from above; the height is the ground's.
    while (!m_Way.empty() && left > 0) {
        const Vector3 ahead = Flat(m_Way.front() - spot.Position);
        const float distance = ahead.Length();
        // A corner at distance 0 counts as reached, which keeps the division below from dividing
        // by 0. With 0.5 left and corners 0.3 and then 1 away, the first is passed, the agent goes
        // 0.2 towards the second, and left drops to -0.8, which ends the loop.
        const bool isReached = distance <= left;
        const Vector3 next = isReached ? m_Way.front() : spot.Position + ahead * (left / distance);
        spot = NavMeshSurface::Slide(spot, next);
        // Puts the spot back on the straight line in x and z, so that only the height is taken
        // from where Slide ended.
        spot.Position.x = next.x;
        spot.Position.z = next.z;
        left -= distance;
        if (isReached)
            m_Way.erase(m_Way.begin());
    }
    Place(spot);
    if (m_TurnsObject)
        TurnTo(Flat(spot.Position - start), seconds);
    // Never true with a stopping distance of 0. The way then ends when the loop erases its last
    // corner, and the speed returns to 0 in the next Walk.
    if (RemainingDistance() < m_StoppingDistance)
        EndWay();
}

void NavMeshAgent::EndWay() {
    m_Way.clear();
    m_CurrentSpeed = 0;
}

void NavMeshAgent::Place(const NavMeshSurface::Spot& spot) {
    m_Spot = spot;
    GetTransform().SetPosition(spot.Position);
    // Reads the position back instead of copying the spot's: FollowObject compares exactly, and
    // the slightest difference would count as a move by something else.
    m_ObjectPosition = GetTransform().Position();
}

void NavMeshAgent::TurnTo(const Vector3& direction, float seconds) {
    if (direction == Vector3::Zero)
        return;
    const Quaternion now = GetTransform().Rotation(), wanted = Quaternion::Look(direction);
    const float angle = Angle(now, wanted), step = m_AngularSpeed * seconds;
    // Turns by a share of the angle: at 120 degrees a second, 0.1 seconds allow 12 degrees, so of
    // 90 degrees the turn covers 12/90. A smaller angle is finished in one step.
    if (angle > 0)
        GetTransform().SetRotation(angle <= step ? wanted : Slerp(now, wanted, step / angle));
}

// Finds the agent's place and way on the mesh again if something else has moved its object, opened or closed a door, or
// loaded other ground.
void NavMeshAgent::FollowObject() {
    const Vector3 position = GetTransform().Position();
    const bool hasMoved = !Exactly(position, m_ObjectPosition);
    if (!hasMoved && m_MeshVersion == NavMeshSurface::Version())
        return;
    m_ObjectPosition = position;
    m_MeshVersion = NavMeshSurface::Version();
    // If only the mesh version has changed and the surface is still enabled, the spot is kept and
    // just the way is searched again.
    if (hasMoved || !m_Spot || !m_Spot.Surface->IsActiveAndEnabled())
        m_Spot = NavMeshSurface::Find(position, StandsWithin, true);
    // If there is no longer ground near the destination, the old way stays. Off the mesh the way
    // is kept as well, and is searched again once the object is back on the ground.
    if (m_Spot && !m_Way.empty())
        FindWay(m_Destination);
}

// Returns false without ground near the point. Remembers the last result: an agent that follows somebody gets a
// destination in every frame, also while both stand.
bool NavMeshAgent::FindWay(const Vector3& point) {
    const int version = NavMeshSurface::Version();
    // A search that finds no ground isn't remembered, so the same point is looked up again next
    // time.
    if (m_LastSearch.MeshVersion != version || !Exactly(m_LastSearch.From, m_Spot.Position) || !Exactly(m_LastSearch.To, point)) {
        const NavMeshSurface::Spot target = NavMeshSurface::Find(point, WalksWithin);
        if (!target)
            return false;
        m_FoundWay = NavMeshSurface::FindWay(m_Spot, target).Corners;
        if (m_FoundWay.size() > 1)
            m_FoundWay.erase(m_FoundWay.begin());  // the way begins where the agent stands
        m_LastSearch = {m_Spot.Position, point, version};
    }
    if (!m_FoundWay.empty())
        m_Way = m_FoundWay;
    return true;
}

bool NavMeshAgent::IsOnNavMesh() {
    if (!IsActiveAndEnabled())
        return false;
    // Catches moves made since the last frame. Even this query can therefore change m_Spot and
    // m_Way.
    FollowObject();
    return static_cast<bool>(m_Spot);
}

bool NavMeshAgent::SetDestination(const Vector3& point) {
    // IsOnNavMesh has to come first, because it brings m_Spot up to date and FindWay starts from
    // there. The destination is only stored after both succeed, so a refused point leaves the old
    // one.
    if (!IsOnNavMesh() || !FindWay(point))
        return false;
    m_Destination = point;
    m_HasDestination = true;
    return true;
}

Vector3 NavMeshAgent::Destination() const { return m_HasDestination ? m_Destination : GetTransform().Position(); }

float NavMeshAgent::RemainingDistance() {
    if (!IsOnNavMesh())
        return std::numeric_limits<float>::infinity();
    float length = 0;
    Vector3 from = m_Spot.Position;
    // Adds up the legs from the spot through the corners: from (0, 0, 0) by (3, 0, 0) to (3, 0, 4)
    // gives 3 + 4 = 7.
    for (const Vector3& corner : m_Way) {
        length += Distance(from, corner);
        from = corner;
    }
    return length;
}

bool NavMeshAgent::Warp(const Vector3& point) {
    if (!IsActiveAndEnabled())
        return false;
    EndWay();
    m_HasDestination = false;
    m_IsStopped = false;
    // Noted here so that FollowObject doesn't search again for a mesh version that this search
    // already covers.
    m_MeshVersion = NavMeshSurface::Version();
    NavMeshSurface::Spot spot = NavMeshSurface::Find(point, StandsWithin);
    const bool isOnMesh = static_cast<bool>(spot);
    if (!isOnMesh)
        spot.Position = point;
    if (!Exactly(spot.Position, GetTransform().Position()))
        GetTransform().SetPosition(spot.Position);
    m_Spot = spot;
    m_ObjectPosition = GetTransform().Position();
    return isOnMesh;
}

void NavMeshAgent::Move(const Vector3& offset) {
    if (!IsOnNavMesh())
        return;
    Place(NavMeshSurface::Slide(m_Spot, m_Spot.Position + offset));
    // The old corners were found from the former place, so the way is searched again from the new
    // one.
    if (!m_Way.empty())
        FindWay(m_Destination);
}

void NavMeshAgent::SetStopped(bool stopped) {
    if (IsActiveAndEnabled())
        m_IsStopped = stopped;
}

bool NavMeshAgent::CalculatePath(const Vector3& target, NavMeshPath& path) {
    NavMeshSurface::Way way;
    if (IsOnNavMesh())
        way = NavMeshSurface::FindWay(m_Spot, NavMeshSurface::Find(target, WalksWithin));
    path.Corners = std::move(way.Corners);
    // Looks at path.Corners, as way.Corners has been moved from by now. The agent's own way and
    // its remembered search stay untouched.
    path.Status = way.IsComplete         ? NavMeshPathStatus::Complete
                  : path.Corners.empty() ? NavMeshPathStatus::Invalid
                                         : NavMeshPathStatus::Partial;
    return way.IsComplete;
}

static const Class<ObstacleAvoidance> s_Avoidance("ObstacleAvoidance");

const Class<NavMeshAgent> NavMeshAgent::s_Class("NavMeshAgent", [](Builder<NavMeshAgent>& c) {
    c.Base<Behaviour>();
    c.Field("Radius", &NavMeshAgent::m_Radius, &NavMeshAgent::SetRadius);
    c.Field("Height", &NavMeshAgent::m_Height, &NavMeshAgent::SetHeight);
    c.Field("Speed", &NavMeshAgent::m_Speed, &NavMeshAgent::SetSpeed);
    c.Field("Acceleration", &NavMeshAgent::m_Acceleration, &NavMeshAgent::SetAcceleration);
    c.Field("AngularSpeed", &NavMeshAgent::m_AngularSpeed, &NavMeshAgent::SetAngularSpeed);
    c.Field("StoppingDistance", &NavMeshAgent::m_StoppingDistance, &NavMeshAgent::SetStoppingDistance);
    c.Field("AvoidanceQuality", &NavMeshAgent::m_Avoidance, &NavMeshAgent::SetAvoidanceQuality);
    c.Field("TurnsObject", &NavMeshAgent::m_TurnsObject, &NavMeshAgent::SetTurnsObject);

    c.Property("IsOnNavMesh", &NavMeshAgent::IsOnNavMesh);
    // Assigning drops the result of SetDestination: a refused point leaves the former destination
    // in place without notice.
    c.Property("Destination", &NavMeshAgent::Destination, [](NavMeshAgent& self, const Vector3& point) { self.SetDestination(point); });
    c.Property("HasPath", &NavMeshAgent::HasPath);
    c.Property("RemainingDistance", &NavMeshAgent::RemainingDistance);
    c.Property("IsStopped", &NavMeshAgent::IsStopped, &NavMeshAgent::SetStopped);
    c.Function("SetDestination", &NavMeshAgent::SetDestination);
    c.Function("ResetPath", &NavMeshAgent::ResetPath);
    c.Function("Warp", &NavMeshAgent::Warp);
    c.Function("Move", &NavMeshAgent::Move);
    c.Function("Stop", &NavMeshAgent::Stop);
    c.Function("Resume", &NavMeshAgent::Resume);
    c.Function("CalculatePath", &NavMeshAgent::CalculatePath);
});
