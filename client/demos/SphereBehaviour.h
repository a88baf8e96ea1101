#pragma once

#include "client/demos/splines/CatmullRomSpline.h"
#include "engine/object/Behaviour.h"

#include <optional>

template <class T> class Class;

// Leads its object along a random path that grows before it gets to the end, and logs how fast it really is.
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
