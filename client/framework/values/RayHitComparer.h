#pragma once

#include "engine/physics/Physics.h"

#include <cmath>

// Sorts hits by distance, nearest first. NaN comes before all other distances.
struct RayHitComparer {
    static const RayHitComparer Comparer;

    int Compare(const RayHit& a, const RayHit& b) const {
        if (std::isnan(a.Distance) || std::isnan(b.Distance))
            return std::isnan(b.Distance) - std::isnan(a.Distance);
        return (a.Distance > b.Distance) - (a.Distance < b.Distance);
    }
    bool operator()(const RayHit& a, const RayHit& b) const { return Compare(a, b) < 0; }
};

inline constexpr RayHitComparer RayHitComparer::Comparer{};
