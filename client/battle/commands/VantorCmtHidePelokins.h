#pragma once

#include "client/battle/VantorBattleFormation.h"
#include "client/battle/commands/VantorCmtBase.h"

#include <vector>

// Takes some of a battle's monsters out of sight: a whole side, or one of them. Sides are hidden by the scripts' function
// Battle.ShowPelokin(force, isShown, places); with places, only who stands there. Afterwards, and in a pause, everybody is back.
class VantorCmtHidePelokins final : public VantorCmtBase {
public:
    enum class HidePelokinType : int {
        SELF_OTHER = 0,   // the owner's side without him; nobody when the timeline's CameraMode is SKIP
        TARGET_FORCE = 1,
        BOTH = 2,          // everybody but the owner
        TARGET_OTHER = 3,  // the target's side without it
        SELF = 4,
        TARGET = 5,
        TARGET_OTHER_ROW = 6,  // who stands in the target's row, itself included
        TARGET_OTHER_COL = 7,
    };

    void Stop(bool immediately) override;
    void Play() override;
    void OnPause(bool pause) override;

private:
    static const Class<VantorCmtHidePelokins> s_Class;

    bool IsSkipped() const;
    void SetHidden(bool hidden);
    void ShowForce(const Ref<VantorActorCtrl>& member, bool show, const Ref<VantorActorCtrl>& staying = {});
    void ShowLine(const Ref<VantorActorCtrl>& member, bool show, VantorBattleFormation::Ids (*placesOfLine)(int place));

    HidePelokinType HideType = HidePelokinType::SELF_OTHER;
    std::vector<int> m_HiddenForces;
};
