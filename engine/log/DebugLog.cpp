/*
 * Passes messages on to the log, where a switch silences infos and warnings but not errors, and
 * can copy the log's entries to a file. The copying is done by Write, which SetIsEditorState adds
 * and removes as a listener.
 */
#include "engine/log/DebugLog.h"

#include "engine/device/Folders.h"
#include "engine/log/Log.h"

#include <fstream>
#include <mutex>

namespace {

bool s_Enabled = true;

// Lives to the end of the process: other threads may still log then.
struct LogFile {
    std::mutex Lock;
    std::ofstream Stream;
    // 0 means that none is registered; AddListener counts from 1.
    int Listener = 0;
};
LogFile& File() {
    static LogFile& file = *new LogFile;
    return file;
}

void Write(const Log::Entry& entry) {
    const std::lock_guard lock(File().Lock);
    File().Stream << Log::LineOf(entry) << std::flush;
}

}  // namespace

void DebugLog::SetEnableState(bool enabled, bool) {
    s_Enabled = enabled;
}

void DebugLog::Log(std::string_view text) {
    if (s_Enabled)
        ::Log::Info(text);
}

void DebugLog::LogWarning(std::string_view text) {
    if (s_Enabled)
        ::Log::Warning(text);
}

void DebugLog::LogError(std::string_view text) {
    ::Log::Error(text);
}

void FileLogDebug::SetIsEditorState(bool isEditor, bool isBuildLog) {
    LogFile& file = File();
    const bool wanted = !isEditor && isBuildLog;
    if (wanted == (file.Listener != 0))
        return;
    if (wanted) {
        // The stream stays open when the listener is removed, so switching on again continues the
        // file instead of truncating it.
        if (!file.Stream.is_open())
            file.Stream.open(Folders::Persistent() + "/log.txt", std::ios::trunc);
        file.Listener = Log::AddListener(Write);
    } else {
        Log::RemoveListener(file.Listener);
        file.Listener = 0;
    }
}
