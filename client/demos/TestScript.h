#pragma once

#include "client/diagrams/VoronoiGenerator.h"
#include "engine/object/Behaviour.h"

#include <memory>
#include <vector>

template <class T> class Class;

// Shows the Voronoi cells of some points, each marked by a cube. Two of the points have fixed places above all others,
// whose places are random.
class TestScript final : public Behaviour {
public:
    int max = 0;  // how many points, the two fixed ones included: at least 2, at most 10,000

    void OnStarted() override;
    void OnFrame() override;

private:
    static const Class<TestScript> s_Class;

    VoronoiQuillon::VoronoiGenerator::Sites m_Sites;
    std::vector<Ref<SceneObject>> m_Markers;
    std::unique_ptr<VoronoiQuillon::VoronoiGenerator> m_Generator;
};
