#pragma once

#include "engine/object/Behaviour.h"

// Stands on a loading panel: calls "Update" of the script module that is named as its object in each frame, and "Close" when it
// is switched off.
class UI_Loading_Update final : public Behaviour {
public:
    void OnFrame() override;
    void OnDisabled() override;

private:
    static const Class<UI_Loading_Update> s_Class;
};
