#pragma once

#include "client/battle/commands/VantorCmtEffect.h"

// Plays an effect on the screen, at the object Node_EffectsParent of the panel UI_Battle_Effects_Panel. Scripts have to open this panel
// before. The effect is only visible if all objects of its template are in the layer "UI" or "UI2", with a SortingOrder above that of the
// panels.
class VantorCmtUIEffect final : public VantorCmtEffect {
public:
    void Stop(bool immediately) override;
    void Play() override;

private:
    static const Class<VantorCmtUIEffect> s_Class;
};
