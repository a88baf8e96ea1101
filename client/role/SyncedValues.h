#pragma once

#include <cstdint>
#include <functional>
#include <unordered_map>
#include <utility>

// Numbers that the game server sends, by key. It sends new totals, not differences.
class SyncedValues {
public:
    using ChangeFunc = std::function<void(std::uint32_t key, std::int64_t change, std::int32_t source)>;

    explicit SyncedValues(ChangeFunc notify) : NotifyValueChange(std::move(notify)) {}
    SyncedValues(const SyncedValues&) = delete;

    void Init() { _values.clear(); }
    std::int64_t GetValue(std::uint32_t key) const;  // 0 when there is none

    // Takes over the values of a PlayerValuesSync or GuildValuesSync. Announces each change at once, while later values of the message
    // are still old. Announces nothing when the source is negative.
    template <class Sync> void OnValuesSync(const Sync& message) {
        const std::int32_t source = message.source();
        for (int i = 0; i < message.values_size(); ++i)
            Set(message.values(i).key(), message.values(i).value(), source);
    }

private:
    void Set(std::uint32_t key, std::int64_t value, std::int32_t source);

    const ChangeFunc NotifyValueChange;
    std::unordered_map<std::uint32_t, std::int64_t> _values;
};
