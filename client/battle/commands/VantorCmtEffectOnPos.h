#pragma once

#include "client/battle/commands/VantorCmtEffect.h"
#include "engine/math/Vector.h"

// An effect at a place of the battle's formation. It looks where the owner looks.
class VantorCmtEffectOnPos final : public VantorCmtEffect {
public:
    enum class EffectPosType : int {
        SELF_COLUMN = 0,  // the place at the front of the owner's row
        SELF_ROW_CENTER = 1,
        SELF_FORMATION_CENTER = 2,  // the middle of the owner's side
        TARGET_COLUMN = 3,
        TARGET_ROW_CENTER = 4,
        TARGET_FORMATION_CENTER = 5,
        SCENE_CENTER = 6,
    };

    void Stop(bool immediately) override;
    void Play() override;

private:
    static const Class<VantorCmtEffectOnPos> s_Class;

    Vector3 GetEffectPosition() const;

    EffectPosType PosType = EffectPosType::TARGET_FORMATION_CENTER;
    float DelayReleaseTime = 0;  // seconds after the command's end until the effect disappears; its particles run out meanwhile
    bool IsScale = true;         // the effect has the owner's scale, else a scale of 1
};
