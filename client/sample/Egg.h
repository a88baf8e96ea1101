#pragma once

#include "engine/object/Behaviour.h"
#include "engine/script/Event.h"

// Hatches after some time. What comes out of it is up to the scripts.
class Egg : public Behaviour {
public:
    Event<Egg*> Hatched;

    void OnFrame() override;

private:
    static const Class<Egg> s_Class;

    float m_WarmSeconds = 1;
};
