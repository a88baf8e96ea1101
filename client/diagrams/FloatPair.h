#pragma once

#include "client/diagrams/IEvent.h"

namespace VoronoiQuillon {

// An event's key in the queue. It is a copy, so it stays the same when the event changes.
struct FloatPair {
    float x, y;

    explicit FloatPair(const IEvent& event) : x(event.X()), y(event.GetDistanceToLine()) {}
};

// The highest event comes first; of several at one height, the one furthest to the left.
class FloatComparer {
public:
    int Compare(const FloatPair& a, const FloatPair& b) const {
        const int byHeight = CompareNumbers(b.y, a.y);
        return byHeight ? byHeight : CompareNumbers(a.x, b.x);
    }
    bool operator()(const FloatPair& a, const FloatPair& b) const { return Compare(a, b) < 0; }

    // -1, 0 or 1. NaN comes before every number, and equals NaN: without that, a map would lose its order.
    static int CompareNumbers(float a, float b) {
        if (a == b)
            return 0;
        return a < b ? -1 : a > b ? 1 : (b != b) - (a != a);
    }
};

}  // namespace VoronoiQuillon
