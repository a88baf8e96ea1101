#pragma once

#include "engine/base/Format.h"
#include "engine/log/Log.h"

#include <string_view>

// The game's own way to the log: lines with places to fill, one switch for all of them, and a copy in a file that
// players can send in.
class DebugLog {
public:
    // Switched off, only errors are written. Coloured lines are for the editor's console; ours has none.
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

    // Where the scripts are now, for an error that one of their calls made. Nothing without scripts.
    static void LogScriptStack(::Log::Level level);
};

// The copy: every line of the whole program's log, in "log.txt" of the persistent folder, begun anew in each run. An error in
// each frame must not fill the disk: after 4 MB, they become "log_older.txt" and take the place of older ones.
class FileLogDebug {
public:
    // It is kept outside the editor, when the build wants it.
    static void SetIsEditorState(bool isEditor, bool isBuildLog);
};
