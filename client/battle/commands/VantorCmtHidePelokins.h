#pragma once

#include "client/battle/VantorBattleFormation.h"
#include "client/battle/commands/VantorCmtBase.h"

#include <vector>

// Hides some of a battle's monsters: a single one, a row or column, or one or both sides. For all but single ones, scripts need a global
// function Battle.ShowPelokin(force, isShown, places), which shows or hides this side; with places, only who stands there. Afterwards, and
// in a pause, the command shows them again.
class VantorCmtHidePelokins final : public VantorCmtBase {
public:
    enum class HidePelokinType : int {
        SELF_OTHER = 0,   // the owner's side without the owner; nobody when the timeline's CameraMode is SKIP
        TARGET_FORCE = 1,
        BOTH = 2,          // the owner's and the target's side without the owner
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
