#pragma once

#include "engine/object/Behaviour.h"

template <class T> class Class;

// Keeps the whole reference area of a canvas in view, whatever shape the screen gets. The canvas scaler is on its object or below it.
class UpdateMatchWidthOrHeight final : public Behaviour {
public:
    void OnFrame() override { RefreshMatch(); }

private:
    static const Class<UpdateMatchWidthOrHeight> s_Class;

    void RefreshMatch();
};
