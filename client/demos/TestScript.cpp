/*
 * Builds a Voronoi diagram once, at start, and draws its cells again in each frame. OnStarted
 * collects the sites, marks each with a cube and makes the generator last, so a null m_Generator
 * tells OnFrame that there is nothing to draw.
 */
#include "client/demos/TestScript.h"

#include "client/demos/CellLines.h"
#include "engine/base/Random.h"
#include "engine/model/MeshFilter.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>

using VoronoiQuillon::VectorNode;

void TestScript::OnStarted() {
    constexpr float Furthest = 45.5f;
    constexpr int Most = 10'000;  // more than anybody can tell apart
    m_Sites.push_back(std::make_shared<VectorNode>(12.0f, 58.0f));
    m_Sites.push_back(std::make_shared<VectorNode>(46.0f, 55.0f));
    // Counts from 2 because the fixed sites are included: a max of 5 adds three random ones, and a
    // max of 0 still leaves two.
    for (int i = 2; i < std::min(max, Most); ++i) {
        const float x = Random::Float(-Furthest, Furthest), y = Random::Float(-Furthest, Furthest);
        m_Sites.push_back(std::make_shared<VectorNode>(x, y));
    }
    for (const std::shared_ptr<VectorNode>& site : m_Sites) {
        SceneObject* const marker = MeshFilter::CreateObject(BuiltInShape::Cube);
        marker->GetTransform().SetPosition(site->position());
        m_Markers.push_back(marker);
    }
    // Stored before CreateDiagram runs, so if that throws, OnFrame can still draw the edges
    // finished by then.
    m_Generator = std::make_unique<VoronoiQuillon::VoronoiGenerator>(m_Sites);
    m_Generator->CreateDiagram();
}

void TestScript::OnFrame() {
    if (m_Generator)  // null if an error in OnStarted came before it was made
        DrawCells(*m_Generator);
}

const Class<TestScript> TestScript::s_Class("TestScript", [](Builder<TestScript>& c) {
    c.Base<Behaviour>();
    c.Field("max", &TestScript::max);
});
