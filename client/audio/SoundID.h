#pragma once

#include "engine/object/Behaviour.h"

// The sound of a control whose clicks or changes scripts get by LuaBehaviour.AddClick or AddValueChange. It is heard in place of the usual
// one, which the scripts' function Audio.PressButtonSound plays. Other controls need a PlaySoundID.
class SoundID final : public Behaviour {
public:
    static constexpr int Default = 201;

    int soundID = Default;  // its number in the sound table

private:
    static const Class<SoundID> s_Class;
};
