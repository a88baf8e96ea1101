/*
 * Measures a decoded picture by counting the pixels in an area that pass a test. Count() goes
 * through the area, and the other methods give it their tests.
 */
#include "tests/sample/Sight.h"

#include "engine/base/Files.h"

#include <cstdlib>

Sight::Sight(const std::string& file) : m_Picture(Picture::Decode(Files::ReadBytes(file))) {}

// The test gets an index, not a color, so that Difference() can look at the same place in two
// pictures. Rows count from the bottom.
template <class Test> int Sight::Count(const Area& area, Test test) const {
    int count = 0;
    for (int y = area.Bottom; y < area.Bottom + area.Height; ++y)
        for (int x = area.Left; x < area.Left + area.Width; ++x)
            count += test(static_cast<std::size_t>(y * m_Picture.Width + x));
    return count;
}

int Sight::CountLike(const Area& area, Color32 color) const {
    return Count(area, [&](std::size_t i) {
        const Color32 c = m_Picture.Pixels.at(i);
        // Differences of 10, 8 and 5 add up to 23 and still count. Alpha is ignored.
        return std::abs(c.r - color.r) + std::abs(c.g - color.g) + std::abs(c.b - color.b) < 24;
    });
}

int Sight::Eyes(const Area& area) const {
    return Count(area, [&](std::size_t i) {
        const Color32 c = m_Picture.Pixels.at(i);
        return c.r < 50 && c.g < 50 && c.b < 65;
    });
}

int Sight::Stars(const Area& area) const {
    return Count(area, [&](std::size_t i) {
        const Color32 c = m_Picture.Pixels.at(i);
        return c.r > 240 && c.g > 170 && c.b < 140;
    });
}

// Both pictures need the same width, and the area must not be empty.
double Sight::Difference(const Sight& other, const Area& area) const {
    const int different = Count(area, [&](std::size_t i) { return !(m_Picture.Pixels.at(i) == other.m_Picture.Pixels.at(i)); });
    return static_cast<double>(different) / (area.Width * area.Height);
}
