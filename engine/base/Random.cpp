/*
 * Draws pseudo-random numbers from one shared generator, g_Source, which starts from seed 0 until
 * Seed replaces it. Integer and Float take one draw each, though an empty integer range takes
 * none. The circle and sphere functions draw points from a square or cube until one fits, so how
 * far they advance the generator varies.
 */
#include "engine/base/Random.h"

#include <algorithm>

namespace {

// xoshiro256**, which needs nothing but 64-bit integers.
class Source {
public:
    explicit Source(std::uint64_t seed) {
        // splitmix64: spreads any seed, 0 too, over the whole state.
        for (std::uint64_t& word : m_State) {
            // The seed moves on for each word and the mixing is reversible, so the four words
            // differ. They can't all be zero, a state that would yield zeros forever.
            std::uint64_t mixed = seed += 0x9e3779b97f4a7c15;
            mixed = (mixed ^ (mixed >> 30)) * 0xbf58476d1ce4e5b9;
            mixed = (mixed ^ (mixed >> 27)) * 0x94d049bb133111eb;
            word = mixed ^ (mixed >> 31);
        }
    }

    std::uint32_t Next() {
        const std::uint64_t scrambled = Rotate(m_State[1] * 5, 7) * 9;
        const std::uint64_t shifted = m_State[1] << 17;
        m_State[2] ^= m_State[0];
        m_State[3] ^= m_State[1];
        m_State[1] ^= m_State[2];
        m_State[0] ^= m_State[3];
        m_State[2] ^= shifted;
        m_State[3] = Rotate(m_State[3], 45);
        return static_cast<std::uint32_t>(scrambled >> 32);
    }

    // 0 to 1, both included.
    float NextPart() { return static_cast<float>(Next() >> 8) / 0xffffff; }

private:
    // `bits` must be 1 to 63: a shift by 64 is undefined.
    static std::uint64_t Rotate(std::uint64_t x, int bits) { return (x << bits) | (x >> (64 - bits)); }

    std::uint64_t m_State[4];
};

Source g_Source(0);

}  // namespace

void Random::Seed(std::uint64_t seed) { g_Source = Source(seed); }

int Random::Integer(int low, int high) {
    if (high <= low)
        return low;
    // Subtracted in 64 bits, as the range may exceed an int. The product below still fits: both
    // factors are under 2^32. For Integer(1, 7), a draw of 2^31 gives 6 * 2^31 >> 32 = 3, so 4.
    const std::uint64_t count = static_cast<std::uint64_t>(std::int64_t(high) - low);
    return static_cast<int>(low + static_cast<std::int64_t>((g_Source.Next() * count) >> 32));
}

float Random::Float(float low, float high) {
    const float part = g_Source.NextPart();
    // Not low + (high - low) * part: the difference could overflow. Clamped, since rounding could leave the range.
    const float value = low * (1 - part) + high * part;
    return std::clamp(value, std::min(low, high), std::max(low, high));
}

Vector2 Random::InsideUnitCircle() {
    for (;;) {
        // Declarators are evaluated in order; as arguments of one call, the draws could come in
        // any order.
        const float x = Float(-1, 1), y = Float(-1, 1);
        if (const Vector2 point{x, y}; point.SquaredLength() <= 1)
            return point;
    }
}

Vector3 Random::InsideUnitSphere() {
    for (;;) {
        const float x = Float(-1, 1), y = Float(-1, 1), z = Float(-1, 1);
        if (const Vector3 point{x, y, z}; point.SquaredLength() <= 1)
            return point;
    }
}

Vector3 Random::OnUnitSphere() {
    // Points within 0.01 of the centre are drawn again, since their direction is imprecise or, at
    // zero, doesn't exist.
    for (;;)
        if (const Vector3 point = InsideUnitSphere(); point.SquaredLength() > 1e-4f)
            return point.Normalized();
}
