#pragma once

#include "engine/physics/Physics.h"

#include <compare>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

class Rigidbody;

// All enabled colliders and bodies, with the collision library's data for them. Made when the first one is enabled.
class PhysicsWorld {
public:
    static PhysicsWorld& Get();
    static bool Exists();

    void Add(Collider& collider);
    void Remove(Collider& collider);
    void ShapeChanged(Collider& collider);
    void Add(Rigidbody& body) { m_Bodies.push_back(&body); }
    void Remove(Rigidbody& body) { std::erase(m_Bodies, &body); }

    std::optional<RayHit> Raycast(const Ray& ray, float maxDistance, std::uint32_t layers);
    std::vector<RayHit> RaycastAll(const Ray& ray, float maxDistance, std::uint32_t layers);

    void MoveBodies(float seconds);
    void TellTriggers();

private:
    struct Entry;
    struct Library;
    class RayWalk;

    // Two colliders that overlap, the one with the lower Id first.
    struct Contact {
        Ref<Collider> First, Second;
        std::pair<int, int> Ids() const { return {First.Id(), Second.Id()}; }
        auto operator<=>(const Contact& other) const { return Ids() <=> other.Ids(); }
        bool operator==(const Contact& other) const { return Ids() == other.Ids(); }
    };

    PhysicsWorld();
    ~PhysicsWorld();

    // Updates the library's data for all colliders that were enabled, moved or changed in shape since the last call.
    void Refresh();
    void Refresh(Entry& entry);
    void Leave(Entry& entry);
    std::vector<Contact> FindContacts();

    std::unique_ptr<Library> m_Library;
    std::vector<std::unique_ptr<Entry>> m_Entries;
    std::vector<Rigidbody*> m_Bodies;
    std::vector<Contact> m_Contacts;  // of the last step, sorted, without those of colliders that were disabled since
    std::uint64_t m_RefreshedAt = 0;  // Transform::LatestMove at the last Refresh
    bool m_IsStale = false;
};
