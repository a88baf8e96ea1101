#include "client/battle/commands/VantorCmtHidePelokins.h"

#include "client/actors/VantorActorCtrl.h"
#include "client/battle/commands/VantorCmtTimeLineCtrl.h"
#include "client/scripting/Util.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>
#include <utility>

namespace {

using Actor = Ref<VantorActorCtrl>;

// Whether a character that is to be shown again was destroyed meanwhile.
bool IsGone(const Actor& actor, bool show) { return show && !actor; }

// Whether a side still has characters: there are none when the game ends. Inactive ones count, as scripts may have hidden them.
bool IsAnybodyLeft(int force) {
    return std::ranges::any_of(SceneObject::FindComponents(Class<VantorActorCtrl>::Info(), true), [force](const Component* component) {
        const auto& actor = static_cast<const VantorActorCtrl&>(*component);
        return actor.IsInitialized() && actor.ForceID == force;
    });
}

void ShowOne(const Actor& actor, bool show) {
    if (!IsGone(actor, show))
        actor->Show(show);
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

void VantorCmtHidePelokins::SetHidden(bool hidden) {
    const bool show = !hidden;
    switch (HideType) {
    case HidePelokinType::SELF_OTHER: ShowForce(OwnerCtrl, show, OwnerCtrl); break;
    case HidePelokinType::TARGET_FORCE: ShowForce(TargetCtrl, show); break;
    case HidePelokinType::BOTH:
        ShowForce(OwnerCtrl, show);
        ShowForce(TargetCtrl, show, OwnerCtrl);
        break;
    case HidePelokinType::TARGET_OTHER: ShowForce(TargetCtrl, show, TargetCtrl); break;
    case HidePelokinType::SELF: ShowOne(OwnerCtrl, show); break;
    case HidePelokinType::TARGET: ShowOne(TargetCtrl, show); break;
    case HidePelokinType::TARGET_OTHER_ROW: ShowLine(TargetCtrl, show, &VantorBattleFormation::GetSameRowIds); break;
    case HidePelokinType::TARGET_OTHER_COL: ShowLine(TargetCtrl, show, &VantorBattleFormation::GetSameColIds); break;
    }
    if (hidden) {
        if (!IsPlaying())  // Battle.ShowPelokin has ended the skill while it hid them
            SetHidden(false);
        return;
    }
    // Shows the sides that are still hidden because the owner or the target was destroyed, or is used on the other side by now.
    for (const int force : std::exchange(m_HiddenForces, {}))
        if (IsAnybodyLeft(force))
            Util::CallMethod("Battle", "ShowPelokin", force, true);
}

// Shows or hides everybody on the side of a character. After hiding them, shows `staying` again, if given:
// a character of this or of the other side.
void VantorCmtHidePelokins::ShowForce(const Actor& member, bool show, const Actor& staying) {
    if (IsGone(member, show))
        return;
    const int force = member->ForceID;
    Util::CallMethod("Battle", "ShowPelokin", force, show);
    std::erase(m_HiddenForces, force);
    if (!show)
        m_HiddenForces.push_back(force);
    if (staying && !show)
        staying->Show(true);
}

// Hides the characters in a row or column, but shows their whole side again.
void VantorCmtHidePelokins::ShowLine(const Actor& member, bool show, VantorBattleFormation::Ids (*placesOfLine)(int place)) {
    if (show)
        return ShowForce(member, true);
    const int force = member->ForceID;
    Util::CallMethod("Battle", "ShowPelokin", force, false, *placesOfLine(member->FormationID));
    m_HiddenForces = {force};
}

static const Class<VantorCmtHidePelokins::HidePelokinType> s_HidePelokinType("VantorCmtHidePelokins.HidePelokinType");

const Class<VantorCmtHidePelokins> VantorCmtHidePelokins::s_Class("VantorCmtHidePelokins", [](Builder<VantorCmtHidePelokins>& c) {
    c.Base<VantorCmtBase>();
    c.Saved("HideType", &VantorCmtHidePelokins::HideType);
});
