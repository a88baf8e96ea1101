/*
 * Takes the object's angles at start and adds 100 to y per second, so a frame of 0.02 seconds adds
 * 2.
 */
#include "client/demos/Rotate.h"

#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/object/Transform.h"

void Rotate::OnStarted() { m_Angles = GetTransform().EulerAngles(); }

void Rotate::OnFrame() {
    m_Angles.y += Clock::DeltaTime() * 100;
    GetTransform().SetEulerAngles(m_Angles);
}

const Class<Rotate> Rotate::s_Class("Rotate", [](Builder<Rotate>& c) { c.Base<Behaviour>(); });
