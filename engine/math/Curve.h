#pragma once

#include <utility>
#include <vector>

// One point of a curve. Tangents are slopes, value over time, of the pieces that end and begin here; an infinite one makes
// its piece keep the value of its first key. Scripts write CurveKey(Time, Value, InTangent, OutTangent). Tangents that they leave out are
// 0, so that the curve is level at the key. In content, keys without tangents are joined by straight lines.
struct CurveKey {
    float Time = 0, Value = 0;
    float InTangent = 0, OutTangent = 0;
};

// What a curve or a clip does outside its own time.
enum class WrapMode : int {
    Default = 0,       // a curve keeps its end values; a clip plays once; an AnimationState does what its clip says
    Once = 1,          // a curve keeps its end values; a clip ends, and the model keeps its last pose
    Loop = 2,          // begins again
    PingPong = 4,      // runs back and forth
    ClampForever = 8,  // keeps its end values; a clip shows its last pose, and counts as playing, until it is stopped
};

// A number over time through given keys, cubic between them. A new one is the straight line from (0, 0) to (1, 1). Content can set
// Before and After, too: {{0, 0}, {1, 5}, After = "Loop"}.
class Curve {
public:
    Curve();
    explicit Curve(std::vector<CurveKey> keys) { SetKeys(std::move(keys)); }

    WrapMode Before = WrapMode::Default;  // left of the first key
    WrapMode After = WrapMode::Default;   // right of the last one

    float Evaluate(float time) const noexcept;  // 0 without any key

    // By rising time; of two keys at the same time, the second one is where the curve goes on. Keys whose time is no
    // finite number are left out.
    const std::vector<CurveKey>& Keys() const { return m_Keys; }
    void SetKeys(std::vector<CurveKey> keys);

private:
    std::vector<CurveKey> m_Keys;
};
