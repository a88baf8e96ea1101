#pragma once

#include "client/demos/splines/CatmullRomSpline.h"
#include "client/diagrams/VoronoiGenerator.h"
#include "engine/object/Behaviour.h"

#include <memory>
#include <vector>

template <class T> class Class;

// Lets objects wander, each on a random path of its own, and shows their Voronoi cells. The lines are those of the frame before.
class TestScript2 final : public Behaviour {
public:
    std::vector<Ref<SceneObject>> movingObjects;  // those that are there when it starts

    void OnStarted() override;
    void OnFrame() override;

private:
    static const Class<TestScript2> s_Class;

    struct Wanderer {
        Ref<SceneObject> Object;
        std::shared_ptr<VoronoiQuillon::VectorNode> Site;
        CatmullRomSpline Path;
    };

    std::vector<Wanderer> m_Wanderers;
    // The sites of the diagram. It removes one of two that meet, so the list is filled again for each diagram.
    VoronoiQuillon::VoronoiGenerator::Sites m_Sites;
    std::unique_ptr<VoronoiQuillon::VoronoiGenerator> m_Generator;

    void FillSites();
    // Returns false when cells are missing, as when some sites are on one circle, or one is exactly below the point between two others.
    // Where the paths of the objects end, at whole numbers, that would last: so OnFrame moves the sites a little and tries again.
    bool Rebuild();
};
