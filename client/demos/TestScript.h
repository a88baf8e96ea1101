#pragma once

#include "client/diagrams/VoronoiGenerator.h"
#include "engine/object/Behaviour.h"

#include <memory>
#include <vector>

template <class T> class Class;

// Shows the Voronoi cells of some points, each marked by a cube. Two points are always at the same places, above all others, which are
// at random ones.
class TestScript final : public Behaviour {
public:
    int max = 0;  // how many points, the two included

    void OnStarted() override;
    void OnFrame() override;

private:
    static const Class<TestScript> s_Class;

    VoronoiQuillon::VoronoiGenerator::Sites m_Sites;
    std::vector<Ref<SceneObject>> m_Markers;
    std::unique_ptr<VoronoiQuillon::VoronoiGenerator> m_Generator;
};
