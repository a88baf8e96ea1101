#pragma once

#include "engine/script/ScriptValue.h"

#include <string>
#include <utility>

// Names of the framework's own messages.
namespace NotiConst {

inline constexpr const char* START_UP = "StartUp";
inline constexpr const char* DISPATCH_MESSAGE = "DispatchMessage";
inline constexpr const char* UPDATE_MESSAGE = "UpdateMessage";
inline constexpr const char* UPDATE_EXTRACT = "UpdateExtract";
inline constexpr const char* UPDATE_DOWNLOAD = "UpdateDownload";
inline constexpr const char* UPDATE_PROGRESS = "UpdateProgress";

}  // namespace NotiConst

// A message on its way from a worker thread to the main one.
struct NotiData {
    NotiData(std::string name, ScriptValue parameter) : evName(std::move(name)), evParam(std::move(parameter)) {}

    std::string evName;
    ScriptValue evParam;
};
