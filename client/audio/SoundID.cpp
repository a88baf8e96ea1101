/*
 * Registers the control's sound number by Saved, under the name soundID.
 */
#include "client/audio/SoundID.h"

#include "engine/object/Class.h"

const Class<SoundID> SoundID::s_Class("SoundID", [](Builder<SoundID>& c) {
    c.Base<Behaviour>();
    c.Saved("soundID", &SoundID::soundID);
});
