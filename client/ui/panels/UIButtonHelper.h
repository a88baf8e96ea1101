#pragma once

#include "engine/draw/Sprite.h"
#include "engine/object/Behaviour.h"

// What a button showed when it was first made gray or not; UITools switches between the two.
class UIButtonHelper final : public Behaviour {
public:
    Use<Sprite> normal;
    Use<Sprite> gray;

private:
    static const Class<UIButtonHelper> s_Class;
};
