#pragma once

#include "engine/math/Color.h"
#include "engine/math/Math.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector.h"

#include <utility>

// The value that a tween moves, on its way from start to target.
class TweenTarget {
public:
    virtual ~TweenTarget() = default;
    virtual bool Exists() const { return true; }
    virtual void TakeStart() {}
    virtual void Write(float part) {}  // `part` of the way from start to target; 1 gives exactly the target
};

// A target whose value is read and written by an `Access`, which has Exists(), Read() and Write(value).
template <class V, class Access>
class TweenValue final : public TweenTarget {
public:
    TweenValue(Access access, const V& target) : m_Access(std::move(access)), m_Start(target), m_Target(target) {}

    bool Exists() const override { return m_Access.Exists(); }
    void TakeStart() override { m_Start = m_Access.Read(); }
    void Write(float part) override { m_Access.Write(part >= 1 ? m_Target : Between(m_Start, m_Target, part)); }

private:
    static Quaternion Between(const Quaternion& a, const Quaternion& b, float part) { return Slerp(a, b, part); }
    static float Between(float a, float b, float part) { return Math::Lerp(a, b, part); }
    template <class U> static U Between(const U& a, const U& b, float part) { return Lerp(a, b, part); }

    Access m_Access;
    V m_Start, m_Target;
};
