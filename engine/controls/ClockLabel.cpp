/*
 * Asks for a label with the game time in each GUI pass, and registers the class as "Clock" with
 * properties that lead to functions of Clock, not to members of the label.
 */
#include "engine/controls/ClockLabel.h"

#include "engine/base/Format.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"

void ClockLabel::OnGui(ImmediateGui& gui) { gui.Label({10, 10, 300, 50}, Format("{0:F}", Clock::Time()), 30, Color(0, 1, 1)); }

const Class<ClockLabel> ClockLabel::s_Class("Clock", [](Builder<ClockLabel>& c) {
    c.Base<Behaviour>();
    c.Property("Time", &Clock::Time);
    c.Property("DeltaTime", &Clock::DeltaTime);
    c.Property("UnscaledTime", &Clock::UnscaledTime);
    c.Property("UnscaledDeltaTime", &Clock::UnscaledDeltaTime);
    c.Property("PhysicsTime", &Clock::PhysicsTime);
    c.Property("PhysicsStep", &Clock::PhysicsStep);
    c.Property("RealTime", &Clock::RealTime);
    c.Property("FrameCount", &Clock::FrameCount);
    // The one property here that is registered with a setter.
    c.Property("TimeScale", &Clock::TimeScale, &Clock::SetTimeScale);
});
