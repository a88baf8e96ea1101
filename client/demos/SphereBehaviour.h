#pragma once

#include "client/demos/splines/CatmullRomSpline.h"
#include "engine/object/Behaviour.h"

#include <optional>

template <class T> class Class;

// Moves its object along a random path, to which it adds points all the time, and logs the object's real speed.
class SphereBehaviour final : public Behaviour {
public:
    void OnStarted() override;
    void OnFrame() override;

private:
    static const Class<SphereBehaviour> s_Class;

    Routine AddPointsPeriodically();

    std::optional<CatmullRomSpline> m_Spline;
    Vector3 m_LastPosition;
};
