#pragma once

#include "engine/base/Json.h"

#include <cstdint>
#include <optional>
#include <vector>

// A row of the table of dialogues.
struct DStageInfo {
    std::int32_t StageID = 0;
    std::int32_t DoNotOperating = 0;  // for scripts; no column of the table sets it
    std::optional<std::vector<Json>> DStepInfoObjList;  // the actions of its steps, numbered as in DStepInfo::step_index
};
