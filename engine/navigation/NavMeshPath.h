#pragma once

#include "engine/math/Vector.h"

#include <vector>

template <class T> class Class;

enum class NavMeshPathStatus : int { Complete = 0, Partial = 1, Invalid = 2 };

// A way over the ground, as the corners of the line that is walked. CalculatePath of a NavMeshAgent fills it, also again and again.
struct NavMeshPath {
    std::vector<Vector3> Corners;  // the first one is where the agent stands
    // Complete: the path leads to the ground nearest to the point; Partial: it ends where the agent can't get any nearer;
    // Invalid: there is no path.
    NavMeshPathStatus Status = NavMeshPathStatus::Invalid;

private:
    static const Class<NavMeshPath> s_Class;
};
