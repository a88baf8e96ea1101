#pragma once

#include <cstdint>
#include <unordered_map>

// Numbers that the game server sends, by a key of two halves. Unlike those of SyncedValues, their changes aren't announced.
class SyncedVars {
public:
    void Init() { _vars.clear(); }
    void Clear() { _vars.clear(); }

    // 0 when there is none.
    std::int64_t GetVar(std::uint32_t high, std::uint32_t low) const {
        const auto found = _vars.find(std::uint64_t(high) << 32 | low);
        return found == _vars.end() ? 0 : found->second;
    }
    void OnSync(std::uint64_t key, std::int64_t value) { _vars[key] = value; }

private:
    std::unordered_map<std::uint64_t, std::int64_t> _vars;
};
