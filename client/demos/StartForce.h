#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"

template <class T> class Class;

// Gives the Rigidbody of its object an impulse, once, when it starts.
class StartForce final : public Behaviour {
public:
    void OnStarted() override;

private:
    static const Class<StartForce> s_Class;

    Vector3 m_Force;
};
