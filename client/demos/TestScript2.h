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
    std::vector<Ref<SceneObject>> movingObjects;  // only read when this component starts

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
    // The sites of the diagram. VoronoiGenerator removes one of two sites at the same place from this list, so it is
    // filled again for each diagram.
    VoronoiQuillon::VoronoiGenerator::Sites m_Sites;
    std::unique_ptr<VoronoiQuillon::VoronoiGenerator> m_Generator;

    void FillSites();
    // Makes the diagram anew. Returns false when cells are missing, as may happen when four sites are on one circle, or a site is
    // exactly below the point between two arcs. Both are more likely, and would last, once the objects stay at the ends of their paths,
    // where coordinates are whole numbers: so OnFrame moves the sites a little and tries again.
    bool Rebuild();
};
