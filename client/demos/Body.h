#pragma once

#include "engine/object/Behaviour.h"

#include <vector>

class Rigidbody;
template <class T> class Class;

// Draws its object to all others that have one, as planets do.
class Body final : public Behaviour {
public:
    static inline std::vector<Ref<Body>> Bodies;  // all that have started, in that order

    Rigidbody* rb() const;  // that of its object, from the start on

    void OnStarted() override;
    void OnPhysicsStep() override;

private:
    static const Class<Body> s_Class;

    Ref<Rigidbody> m_Rb;
};
