#include "client/role/SyncedValues.h"

std::int64_t SyncedValues::GetValue(std::uint32_t key) const {
    const auto found = _values.find(key);
    return found == _values.end() ? 0 : found->second;
}

void SyncedValues::Set(std::uint32_t key, std::int64_t value, std::int32_t source) {
    const std::int64_t old = std::exchange(_values[key], value);
    // Wraps around where the difference of two totals is too large.
    if (source >= 0 && value != old)
        NotifyValueChange(key, static_cast<std::int64_t>(std::uint64_t(value) - std::uint64_t(old)), source);
}
