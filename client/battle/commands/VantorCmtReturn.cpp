/*
 * Notes EndPos in Init but StartPos only in Play, as other commands may have moved the owner in
 * between; the inherited Step does the rest.
 */
#include "client/battle/commands/VantorCmtReturn.h"

#include "client/battle/commands/VantorCmtTimeLineCtrl.h"
#include "engine/object/Class.h"

void VantorCmtReturn::Init(VantorCmtTimeLineCtrl& ctrl) {
    VantorCmtMotion::Init(ctrl);
    EndPos = PlaceOf(*ctrl.OwnerActor);
}

void VantorCmtReturn::Play() {
    VantorCmtBase::Play();
    StartPos = PlaceOf(*TimeLineCtrl->OwnerActor);
}

const Class<VantorCmtReturn> VantorCmtReturn::s_Class("VantorCmtReturn", [](Builder<VantorCmtReturn>& c) {
    c.Base<VantorCmtLinearMove>();
});
