#pragma once

#include "engine/script/Callback.h"

#include <string>

// What one message box shows and does. If OkBtnText or CancelBtnText is empty, the button has its built-in text.
struct UI_MessageBox_Info {
    std::string TitleText;
    std::string ContentText;
    Callback<void()> OkFunc;
    Callback<void()> CancelFunc;
    Callback<void()> CloseFunc;
    Callback<void()> BGFunc;
    bool CancelBtnShow = true;
    std::string OkBtnText;
    std::string CancelBtnText;
    bool IsShowOkBtnIcon = true;
    bool NeedUnique = false;
    bool IsTips = false;  // no buttons: a touch anywhere is the answer
};
