#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"

template <class T> class Class;

// Turns its object steadily about the vertical axis. Overwrites the object's whole rotation in each frame.
class Rotate final : public Behaviour {
public:
    void OnStarted() override;
    void OnFrame() override;

private:
    static const Class<Rotate> s_Class;

    Vector3 m_Angles;
};
