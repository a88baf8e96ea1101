#include "engine/device/StoredValues.h"

#include <utility>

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
}

StoredValues::Changes StoredValues::Take() { return {m_Values, std::exchange(m_Changes, {})}; }

void StoredValues::PutBack(const Changes& changes) {
    const Json newer = std::exchange(m_Changes, changes.Made);
    for (const auto& [name, value] : newer.Members())
        m_Changes.Set(name, value);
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
