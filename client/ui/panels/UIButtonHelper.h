#pragma once

#include "engine/draw/Sprite.h"
#include "engine/object/Behaviour.h"

// Keeps the normal and the gray sprite of a button. UITools::SetButtonGray adds it and switches between the two.
class UIButtonHelper final : public Behaviour {
public:
    Use<Sprite> normal;
    Use<Sprite> gray;

private:
    static const Class<UIButtonHelper> s_Class;
};
