/*
 * Moves objects along random flat paths and rebuilds the Voronoi diagram of their places in each
 * frame. A Wanderer ties an object to its site and its path, and m_Sites shares those same sites.
 * FillSites renews that list before each build, so destroyed objects drop out of it.
 */
#include "client/demos/TestScript2.h"

#include "client/demos/CellLines.h"
#include "client/demos/RandomPath.h"
#include "engine/base/Errors.h"
#include "engine/base/Random.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>

using VoronoiQuillon::VectorNode;

namespace {

constexpr float Speed = 5;
constexpr float HairsBreadth = 0.01f;

SplinePoint FlatPoint() {
    const float x = RandomPath::Coordinate(), y = RandomPath::Coordinate();
    return std::make_shared<MySplineVector>(Vector3(x, y));
}

}  // namespace

void TestScript2::OnStarted() {
    for (const Ref<SceneObject>& object : movingObjects)
        if (object) {
            auto site = std::make_shared<VectorNode>(Vector2(object->GetTransform().Position()));
            m_Wanderers.push_back({object, std::move(site), CatmullRomSpline(RandomPath::TenPoints(FlatPoint))});
        }
    FillSites();
    m_Generator = std::make_unique<VoronoiQuillon::VoronoiGenerator>(m_Sites);
    m_Generator->CreateDiagram();
}

void TestScript2::FillSites() {
    m_Sites.clear();
    for (const Wanderer& one : m_Wanderers)
        m_Sites.push_back(one.Site);
}

void TestScript2::OnFrame() {
    if (!m_Generator)  // an error in OnStarted came before it was made
        return;
    // Has to come before the loop, which uses one.Object without a test.
    std::erase_if(m_Wanderers, [](const Wanderer& one) { return !one.Object; });
    for (Wanderer& one : m_Wanderers) {
        Transform& transform = one.Object->GetTransform();
        transform.SetPosition(one.Path.UpdateCurveAtSpeed(Clock::DeltaTime(), Speed));
        one.Site->SetPosition(transform.Position());
    }
    // Shows the edges left by the last build, from OnStarted or the previous frame, so the cells
    // trail the objects by a frame.
    DrawCells(*m_Generator);
    if (Rebuild())
        return;
    // Some arrangements, such as two sites at one place, can defeat the generator. Shifting each
    // site by at most 0.01 breaks them up for a second try. The objects stay put, and the next
    // frame sets the sites back to their exact places.
    for (const Wanderer& one : m_Wanderers)
        one.Site->SetPosition(one.Site->position() + Random::OnUnitSphere() * HairsBreadth);
    Rebuild();
}

// Reports a KeyError and an incomplete diagram alike as false; other exceptions pass through to
// the caller.
bool TestScript2::Rebuild() try {
    FillSites();
    m_Generator->Rebuild();
    // With two or more sites, each must have an edge towards a neighbour. A single site has no
    // neighbour and so no edge, which is why fewer than two count as success.
    return m_Sites.size() < 2 || std::ranges::all_of(m_Sites, [](const auto& site) { return site->halfEdge != nullptr; });
} catch (const KeyError&) {
    return false;
}

const Class<TestScript2> TestScript2::s_Class("TestScript2", [](Builder<TestScript2>& c) {
    c.Base<Behaviour>();
    c.Field("movingObjects", &TestScript2::movingObjects);
});
