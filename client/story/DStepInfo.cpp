/*
 * Registers the record of one dialogue action and its three numbers, so that scripts can use it.
 */
#include "client/story/DStepInfo.h"

#include "engine/object/Class.h"

const Class<DStepInfo> DStepInfo::s_Class("DStepInfo", [](Builder<DStepInfo>& c) {
    c.New<>();
    c.Variable("stage_id", &DStepInfo::stage_id);
    c.Variable("step_index", &DStepInfo::step_index);
    c.Variable("step_id", &DStepInfo::step_id);
});
