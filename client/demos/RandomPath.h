#pragma once

#include "client/demos/splines/SplineVector.h"
#include "engine/base/Random.h"

#include <vector>

// Coordinates for random paths: whole numbers from -50 to 49. Callers ask for x, y and z in this order, so that the
// same random seed always leads to the same path.
namespace RandomPath {

inline float Coordinate() { return static_cast<float>(Random::Integer(-50, 50)); }

template <class F> std::vector<SplinePoint> TenPoints(F makePoint) {
    std::vector<SplinePoint> points;
    for (int i = 0; i < 10; ++i)
        points.push_back(makePoint());
    return points;
}

}  // namespace RandomPath
