#pragma once

#include "client/battle/commands/VantorCmtEffect.h"

// An effect on the screen: in the middle of the panel UI_Battle_Effects_Panel, which scripts open before. It is seen there when all of
// its template is in the layer "UI", with a SortingOrder above that of the panels.
class VantorCmtUIEffect final : public VantorCmtEffect {
public:
    void Stop(bool immediately) override;
    void Play() override;

private:
    static const Class<VantorCmtUIEffect> s_Class;
};
