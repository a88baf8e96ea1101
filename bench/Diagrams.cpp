/*
 * Measures how the time to rebuild a Voronoi diagram grows when it has ten times as many sites.
 */
#include "bench/Measure.h"

#include "client/diagrams/VoronoiGenerator.h"

#include <random>

using namespace VoronoiQuillon;

namespace {

// The fixed seed gives the same sites in each run, and the 100 sites of the small diagram are also
// the first 100 of the large one.
template <int Count> void MakeDiagram(benchmark::State& state) {
    std::mt19937 random(7);
    std::uniform_real_distribution<float> anywhere(-50, 50);
    VoronoiGenerator::Sites sites;
    for (int i = 0; i < Count; ++i) {
        // x is drawn in a statement of its own, because C++ leaves open in which order the
        // arguments of a call are evaluated.
        const float x = anywhere(random);
        sites.push_back(std::make_shared<VectorNode>(x, anywhere(random)));
    }
    VoronoiGenerator generator(sites);
    for (auto _ : state)
        generator.Rebuild();
}

// Ten times the sites would take 10 times as long with linear growth, about 15 times with n log n
// and 100 times with quadratic growth.
const Ratio s_Growth("A diagram of 1,000 sites, to one of 100", 25, MakeDiagram<1000>, MakeDiagram<100>);

}  // namespace
