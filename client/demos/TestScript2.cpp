#include "client/demos/TestScript2.h"

#include "client/demos/CellLines.h"
#include "client/demos/RandomPath.h"
#include "engine/frame/Clock.h"
#include "engine/object/SceneObject.h"

using VoronoiQuillon::VectorNode;

namespace {

constexpr float Speed = 5;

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
    std::erase_if(m_Wanderers, [](const Wanderer& one) { return !one.Object; });
    for (Wanderer& one : m_Wanderers) {
        Transform& transform = one.Object->GetTransform();
        transform.SetPosition(one.Path.UpdateCurveAtSpeed(Clock::DeltaTime(), Speed));
        one.Site->SetPosition(transform.Position());
    }
    DrawCells(*m_Generator);
    FillSites();
    m_Generator->Rebuild();
}

const Class<TestScript2> TestScript2::s_Class("TestScript2", [](Builder<TestScript2>& c) {
    c.Base<Behaviour>();
    c.Field("movingObjects", &TestScript2::movingObjects);
});
