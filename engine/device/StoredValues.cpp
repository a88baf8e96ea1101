/*
 * Keeps values in memory and writes them to a file in the background. Set updates the values at
 * once and notes what changed; BeginSave hands a copy of both to the writer, and EndSave collects
 * the result. SaveIfDue can be called often, as it doesn't wait for a save that is running on
 * another thread, whereas Save does.
 */
#include "engine/device/StoredValues.h"

namespace {

void Apply(const Json& changes, Json& values) {
    for (const auto& [name, value] : changes.Members())
        if (value.IsNull())
            values.Remove(name);
        else
            values.Set(name, value);
}

}  // namespace

void StoredValues::Set(std::string_view name, const Json& value) {
    if (m_Values[name] == value)
        return;
    const Json change = Json::Object().Set(name, value);
    Apply(change, m_Values);
    m_Changes.Set(name, value);
    if (!m_ChangedAt)
        m_ChangedAt = std::chrono::steady_clock::now();
}

void StoredValues::SaveIfDue() {
    // A deferred save doesn't count as a timeout: it goes on to EndSave, where get runs it.
    if (m_Saving.valid() && m_Saving.wait_for(std::chrono::seconds(0)) == std::future_status::timeout)
        return;
    EndSave();
    if (m_ChangedAt && std::chrono::steady_clock::now() - *m_ChangedAt >= m_Delay)
        BeginSave();
}

void StoredValues::Save() {
    EndSave();
    if (m_Changes.Count() > 0) {
        BeginSave();
        EndSave();
    }
}

void StoredValues::BeginSave() {
    m_Saved = {m_Values, std::exchange(m_Changes, {})};
    m_ChangedAt.reset();
    m_Saving = std::async(m_Write, m_Saved);  // if no thread can be started, EndSave writes on this one
}

void StoredValues::EndSave() {
    if (!m_Saving.valid() || m_Saving.get())
        return;
    // The newer changes go on top of those that failed: with a=1, b=2 unsaved and a=3 set
    // meanwhile, a=3, b=2 remain.
    const Json newer = std::exchange(m_Changes, m_Saved.Made);
    for (const auto& [name, value] : newer.Members())
        m_Changes.Set(name, value);
    m_ChangedAt = std::chrono::steady_clock::now() + std::chrono::minutes(1);  // or an error would be logged in every frame
}

Json StoredValues::Changes::AddTo(const std::function<Json()>& readFile) const {
    Json values;
    try {
        values = readFile();
    } catch (const std::exception&) {
        values = Own;
    }
    if (!values.IsObject())
        values = Json::Object();
    Apply(Made, values);
    return values;
}
