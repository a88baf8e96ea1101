/*
 * Passes the game's log lines on to the program's log, and can copy that log to a file through a
 * listener. The switch is tested in Log and LogWarning; errors and script stacks go through
 * regardless. The file copy hangs on the program's log itself, so it also gets lines that didn't
 * come through DebugLog.
 */
#include "client/framework/DebugLog.h"

#include "engine/base/Files.h"
#include "engine/device/Folders.h"
#include "engine/log/Log.h"
#include "engine/script/ScriptStack.h"

#include <cstdint>
#include <cstdio>
#include <mutex>
#include <utility>

namespace {

bool s_Enabled = true;
constexpr std::int64_t MostBytes = 4 << 20;

}  // namespace

void DebugLog::SetEnableState(bool enabled, bool) { s_Enabled = enabled; }

void DebugLog::Log(std::string_view text) {
    if (s_Enabled)
        ::Log::Info(text);
}

void DebugLog::LogWarning(std::string_view text) {
    if (s_Enabled)
        ::Log::Warning(text);
}

void DebugLog::LogError(std::string_view text) { ::Log::Error(text); }

void DebugLog::LogScriptStack(::Log::Level level) {
    // Levels other than Error are logged as warnings. An empty stack logs nothing.
    if (const std::string stack = ScriptStack(); !stack.empty())
        level == ::Log::Level::Error ? ::Log::Error(stack) : ::Log::Warning(stack);
}

void FileLogDebug::SetIsEditorState(bool isEditor, bool isBuildLog) {
    // 0 stands for "no listener"; other values are the number needed to remove it.
    static int s_Listener = 0;
    static bool s_HasBegun = false;
    const bool wanted = !isEditor && isBuildLog;
    if (wanted == (s_Listener != 0))
        return;
    if (!wanted) {
        ::Log::RemoveListener(std::exchange(s_Listener, 0));
        return;
    }
    const std::string file = Folders::Persistent() + "/log.txt", older = Folders::Persistent() + "/log_older.txt";
    // Old files are deleted at the first start in a run. Ending the copy and starting it again
    // continues the same file.
    if (!std::exchange(s_HasBegun, true)) {
        std::remove(file.c_str());
        std::remove(older.c_str());
    }
    s_Listener = ::Log::AddListener([=](const ::Log::Entry& entry) {
        // Keeps append, size check and move together when several threads log at once.
        static std::mutex s_Mutex;
        const std::lock_guard lock(s_Mutex);
        try {
            Files::Append(file, ::Log::LineOf(entry));
            // Checked after writing, so the file can pass 4,194,304 bytes by part of a line.
            if (Files::Size(file) >= MostBytes)
                Files::Move(file, older);
        } catch (const FileError&) {
            // When the disk is full, this line is lost; there may be room again for the next one.
        }
    });
}
