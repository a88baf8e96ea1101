#pragma once

#include "engine/object/Behaviour.h"

template <class T> class Class;

// Keeps the whole reference area of the canvas scaler here or below in view, whatever the shape of the screen becomes.
class UpdateMatchWidthOrHeight final : public Behaviour {
public:
    void OnFrame() override { RefreshMatch(); }

private:
    static const Class<UpdateMatchWidthOrHeight> s_Class;

    void RefreshMatch();
};
