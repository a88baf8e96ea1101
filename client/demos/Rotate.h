#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"

template <class T> class Class;

// Turns its object steadily about the vertical axis. No other turn lasts.
class Rotate final : public Behaviour {
public:
    void OnStarted() override;
    void OnFrame() override;

private:
    static const Class<Rotate> s_Class;

    Vector3 m_Angles;
};
