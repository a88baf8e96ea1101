#pragma once

#include "engine/object/Behaviour.h"

// For a loading panel. Calls functions of the script table with the panel's name: "Update" in each frame, and "Close" when the panel is
// hidden or closed.
class UI_Loading_Update final : public Behaviour {
public:
    void OnFrame() override;
    void OnDisabled() override;

private:
    static const Class<UI_Loading_Update> s_Class;
};
