#pragma once

#include "engine/base/Format.h"
#include "engine/log/Log.h"

#include <string_view>

// The game's own log functions, with patterns to fill, and with one switch for Log and LogWarning.
class DebugLog {
public:
    // Enables or disables Log and LogWarning, with and without patterns. `coloured` has no effect: it is for an editor's console,
    // which this program doesn't have.
    static void SetEnableState(bool enabled, bool coloured);

    static void Log(std::string_view text);
    static void LogWarning(std::string_view text);
    static void LogError(std::string_view text);

    template <class... A> static void LogFormat(std::string_view pattern, const A&... arguments) { Log(Format(pattern, arguments...)); }
    template <class... A> static void LogWarningFormat(std::string_view pattern, const A&... arguments) {
        LogWarning(Format(pattern, arguments...));
    }
    template <class... A> static void LogErrorFormat(std::string_view pattern, const A&... arguments) {
        LogError(Format(pattern, arguments...));
    }

    // Logs the call stack of the scripts, for an error that one of their calls has caused. Does nothing when no ScriptState is open.
    static void LogScriptStack(::Log::Level level);
};

// Copies every line of the program's log to "log.txt" in the persistent folder, for players to send in. The file begins anew in each
// run. At 4 MB it becomes "log_older.txt", in place of an older one, so that an error in every frame can't fill the disk.
class FileLogDebug {
public:
    // Begins or ends the copy: there is one when isBuildLog is true and isEditor isn't.
    static void SetIsEditorState(bool isEditor, bool isBuildLog);
};
