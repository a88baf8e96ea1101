/*
 * Moves the object along a spline while a routine keeps making the spline longer. OnStarted has to
 * build it first, from ten random points, because both OnFrame and AddPointsPeriodically use it
 * without a test.
 */
#include "client/demos/SphereBehaviour.h"

#include "client/demos/RandomPath.h"
#include "engine/base/Text.h"
#include "engine/frame/Clock.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/Transform.h"

namespace {

constexpr float Speed = 15;
// At a speed of 15, the object covers about 24 units between two new points.
constexpr float SecondsToNextPoint = 1.6f;

SplinePoint AnyPoint() {
    // Separate variables fix the order x, y, z. As arguments of Vector3, the three calls could run
    // in any order, and a seed would no longer settle the path.
    const float x = RandomPath::Coordinate(), y = RandomPath::Coordinate(), z = RandomPath::Coordinate();
    return std::make_shared<MySplineVector>(Vector3(x, y, z));
}

}  // namespace

void SphereBehaviour::OnStarted() {
    m_Spline.emplace(RandomPath::TenPoints(AnyPoint));
    StartRoutine(AddPointsPeriodically());
}

Routine SphereBehaviour::AddPointsPeriodically() {
    while (true) {
        co_await Seconds(SecondsToNextPoint);
        m_Spline->AddVector(AnyPoint());
    }
}

void SphereBehaviour::OnFrame() {
    const Vector3 position = m_Spline->UpdateCurveAtSpeed(Clock::DeltaTime(), Speed);
    const float speed = (position - m_LastPosition).Length() / Clock::DeltaTime();
    Log::Info("speed is  " + ToText(speed));
    m_LastPosition = position;
    GetTransform().SetPosition(position);
}

const Class<SphereBehaviour> SphereBehaviour::s_Class("SphereBehaviour", [](Builder<SphereBehaviour>& c) { c.Base<Behaviour>(); });
