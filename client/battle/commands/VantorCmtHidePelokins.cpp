#include "client/battle/commands/VantorCmtHidePelokins.h"

#include "client/actors/VantorActorCtrl.h"
#include "client/battle/VantorBattleFormation.h"
#include "client/battle/commands/VantorCmtTimeLineCtrl.h"
#include "client/scripting/Util.h"
#include "engine/object/Class.h"

namespace {

using Actor = Ref<VantorActorCtrl>;

// Who is gone by the end has nothing to come back to.
bool IsGone(const Actor& actor, bool show) { return show && !actor; }

void ShowOne(const Actor& actor, bool show) {
    if (!IsGone(actor, show))
        actor->Show(show);
}

// Everybody on the side of a character. When they go, one may stay.
void ShowForce(const Actor& member, bool show, const Actor& staying = {}) {
    if (IsGone(member, show))
        return;
    Util::CallMethod("Battle", "ShowPelokin", member->ForceID, show);
    if (staying && !show)
        staying->Show(true);
}

// Only some of them go, but all come back.
void ShowLine(const Actor& member, bool show, VantorBattleFormation::Ids (*placesOfLine)(int place)) {
    if (show)
        ShowForce(member, true);
    else
        Util::CallMethod("Battle", "ShowPelokin", member->ForceID, false, *placesOfLine(member->FormationID));
}

}  // namespace

bool VantorCmtHidePelokins::IsSkipped() const {
    return HideType == HidePelokinType::SELF_OTHER && TimeLineCtrl->CameraMode() == CameraAnimMode::SKIP;
}

void VantorCmtHidePelokins::Play() {
    if (IsSkipped())
        return;
    VantorCmtBase::Play();
    SetHidden(true);
}

void VantorCmtHidePelokins::Stop(bool immediately) {
    if (IsSkipped())
        return;
    VantorCmtBase::Stop(immediately);
    SetHidden(false);
}

void VantorCmtHidePelokins::OnPause(bool pause) {
    if (IsSkipped() || pause == IsPause())
        return;
    VantorCmtBase::OnPause(pause);
    SetHidden(!pause);
}

void VantorCmtHidePelokins::SetHidden(bool hidden) const {
    const bool show = !hidden;
    switch (HideType) {
    case HidePelokinType::SELF_OTHER: return ShowForce(OwnerCtrl, show, OwnerCtrl);
    case HidePelokinType::TARGET_FORCE: return ShowForce(TargetCtrl, show);
    case HidePelokinType::BOTH: ShowForce(OwnerCtrl, show); return ShowForce(TargetCtrl, show, OwnerCtrl);
    case HidePelokinType::TARGET_OTHER: return ShowForce(TargetCtrl, show, TargetCtrl);
    case HidePelokinType::SELF: return ShowOne(OwnerCtrl, show);
    case HidePelokinType::TARGET: return ShowOne(TargetCtrl, show);
    case HidePelokinType::TARGET_OTHER_ROW: return ShowLine(TargetCtrl, show, &VantorBattleFormation::GetSameRowIds);
    case HidePelokinType::TARGET_OTHER_COL: return ShowLine(TargetCtrl, show, &VantorBattleFormation::GetSameColIds);
    }
}

static const Class<VantorCmtHidePelokins::HidePelokinType> s_HidePelokinType("VantorCmtHidePelokins.HidePelokinType");

const Class<VantorCmtHidePelokins> VantorCmtHidePelokins::s_Class("VantorCmtHidePelokins", [](Builder<VantorCmtHidePelokins>& c) {
    c.Base<VantorCmtBase>();
    c.Saved("HideType", &VantorCmtHidePelokins::HideType);
});
