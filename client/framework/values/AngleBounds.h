#pragma once

#include "engine/base/Format.h"

#include <string>

// A range of angles. SetMin and SetMax each move the whole range, and keep its size.
class AngleBounds {
public:
    AngleBounds() = default;
    AngleBounds(float min, float max) { SetMinMax(min, max); }

    void SetMinMax(float min, float max) {
        m_Min = min;
        m_Max = max;
        m_Extents = (max - min) * 0.5f;
    }

    float min() const { return m_Min; }
    void SetMin(float value) {
        m_Min = value;
        m_Max = value + 2 * m_Extents;
    }
    float max() const { return m_Max; }
    void SetMax(float value) {
        m_Max = value;
        m_Min = value - 2 * m_Extents;
    }

    // SetExtents and SetSize leave both ends where they are: the new size takes effect with the next SetMin or SetMax.
    float extents() const { return m_Extents; }
    void SetExtents(float value) { m_Extents = value; }
    float size() const { return 2 * m_Extents; }
    void SetSize(float value) { m_Extents = value * 0.5f; }

    float center() const { return m_Min + m_Extents; }

    std::string ToString() const {
        return Format("AngleBounds: center[{0}],extents[{1}],min[{2}],max[{3}]", center(), m_Extents, m_Min, m_Max);
    }

private:
    float m_Extents = 0;
    float m_Max = 0;
    float m_Min = 0;
};
