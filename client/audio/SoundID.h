#pragma once

#include "engine/object/Behaviour.h"

// The sound of a control: it is heard at a click in place of the usual one.
class SoundID final : public Behaviour {
public:
    static constexpr int Default = 201;

    int soundID = Default;

private:
    static const Class<SoundID> s_Class;
};
