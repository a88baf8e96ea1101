/*
 * Evaluates a curve through keys. SetKeys puts them in order of time, and Evaluate relies on that
 * order to fold the time into their range, find the pair around it by binary search and blend the
 * two with a cubic.
 */
#include "engine/math/Curve.h"

#include "engine/math/Math.h"

#include <algorithm>
#include <cmath>

Curve::Curve() : m_Keys{{0, 0, 0, 1}, {1, 1, 1, 0}} {}

void Curve::SetKeys(std::vector<CurveKey> keys) {
    std::erase_if(keys, [](const CurveKey& key) { return !std::isfinite(key.Time); });
    // Stable, so that keys at the same time stay in the order given, which decides where a jump
    // starts and ends.
    std::stable_sort(keys.begin(), keys.end(), [](const CurveKey& a, const CurveKey& b) { return a.Time < b.Time; });
    m_Keys = std::move(keys);
}

float Curve::Evaluate(float time) const noexcept {
    if (m_Keys.empty())
        return 0;
    const CurveKey& first = m_Keys.front();
    const CurveKey& last = m_Keys.back();

    if (time < first.Time || time > last.Time) {
        const WrapMode wrap = time < first.Time ? Before : After;
        if (wrap == WrapMode::Loop)
            time = first.Time + Math::Repeat(time - first.Time, last.Time - first.Time);
        else if (wrap == WrapMode::PingPong)
            time = first.Time + Math::PingPong(time - first.Time, last.Time - first.Time);
    }
    // Written this way round to catch NaN too, for which the search below would return the end.
    if (!(time > first.Time))
        return first.Value;
    if (time >= last.Time)
        return last.Value;

    // The time is now strictly between the first and last key, so next has a predecessor, can be
    // dereferenced, and lies later than from: length is above 0.
    const auto next = std::upper_bound(m_Keys.begin(), m_Keys.end(), time, [](float time, const CurveKey& key) { return time < key.Time; });
    const CurveKey& from = next[-1];
    const CurveKey& to = *next;
    if (std::isinf(from.OutTangent) || std::isinf(to.InTangent))
        return from.Value;

    const float length = to.Time - from.Time;
    const float t = (time - from.Time) / length;
    const float rise = to.Value - from.Value;
    const float begin = from.OutTangent * length, end = to.InTangent * length;
    // For the default keys rise, begin and end are all 1, so the higher terms vanish and the
    // result is t.
    return from.Value + t * (begin + t * (3 * rise - 2 * begin - end + t * (begin + end - 2 * rise)));
}
