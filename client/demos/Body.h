#pragma once

#include "engine/object/Behaviour.h"

#include <vector>

class Rigidbody;
template <class T> class Class;

// Pulls its object towards all others that have a Body, as planets pull each other. Each of these objects needs a Rigidbody.
class Body final : public Behaviour {
public:
    static inline std::vector<Ref<Body>> Bodies;  // all that have started, in that order

    Rigidbody* rb() const;  // the Rigidbody of the Body's object; nothing if there is none, or before the Body has started

    void OnStarted() override;
    void OnPhysicsStep() override;

private:
    static const Class<Body> s_Class;

    Ref<Rigidbody> m_Rb;
};
