#pragma once

#include <cstdint>

template <class T> class Class;

// One of the actions that a step of a dialogue is made of.
struct DStepInfo {
    std::int32_t stage_id = 0;    // the stage to which the action belongs
    std::int32_t step_index = 0;  // 201: the second action of step 1
    std::int32_t step_id = 0;     // the last two digits of step_index

private:
    static const Class<DStepInfo> s_Class;
};

// An answer that a player may give.
struct DStepBtnInfo {
    std::int32_t btn_type = 0;
    std::int32_t btn_string_id = 0;
    std::int32_t btn_to = 0;  // the step that it leads to
};
