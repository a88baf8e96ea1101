#pragma once

#include "engine/base/Json.h"

#include <chrono>
#include <functional>
#include <future>
#include <optional>
#include <string_view>
#include <utility>

// Values by name that outlive a run, in a file that several clients may use at once: a save only changes what was changed
// here, and leaves what others have written meanwhile. It runs in the background: the disk may take longer than a frame.
class StoredValues {
public:
    // What a save writes.
    struct Changes {
        Json Own;   // all values
        Json Made;  // the values that were set or deleted since the last save

        // Applies the changes to what the file has now, and returns the result. If the file can't be read, returns Own.
        Json AddTo(const std::function<Json()>& readFile) const;
    };
    // Writes the file, on another thread. Returns false, with a log line, when the disk is full or the like: then a
    // later save tries again.
    using Write = std::function<bool(const Changes&)>;

    StoredValues(Json values, Write write, std::chrono::seconds delay)
        : m_Values(std::move(values)), m_Write(std::move(write)), m_Delay(delay) {}

    const Json& operator[](std::string_view name) const { return m_Values[name]; }  // null when there is none
    void Set(std::string_view name, const Json& value);                            // null deletes it

    void SaveIfDue();  // begins a save when the oldest unsaved change is older than the delay
    void Save();       // waits for the disk

private:
    void BeginSave();
    void EndSave();

    Json m_Values, m_Changes;
    Write m_Write;
    std::chrono::seconds m_Delay;
    std::optional<std::chrono::steady_clock::time_point> m_ChangedAt;  // of the oldest unsaved change; after an error, a minute ahead
    Changes m_Saved;
    std::future<bool> m_Saving;
};
