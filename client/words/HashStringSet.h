#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// A set of texts that can look up a part of a longer text without copying it, as HashFilter does with every part of a text. Texts are
// equal when all their UTF-16 code units are.
class HashStringSet {
public:
    bool Add(std::u16string text);  // whether it is new
    bool Contains(std::u16string_view text) const;
    bool Contains(std::u16string_view text, std::size_t start, std::size_t length) const { return Contains(text.substr(start, length)); }
    bool Remove(std::u16string_view text);  // whether it was there
    void Clear();

private:
    struct StringSetEntry {
        std::int32_t hashCode = 0;  // -1: the text was removed
        std::u16string value;
        std::int32_t next = 0;      // in the same bucket, or among the free ones; -1: none
    };

    static std::int32_t GetHash(std::u16string_view text);
    std::size_t BucketOf(std::int32_t hash) const { return static_cast<std::size_t>(hash) % m_buckets.size(); }
    // The entry with this text, or -1; and the one before it in its bucket, or -1.
    std::int32_t Find(std::u16string_view text, std::int32_t hash, std::int32_t& previous) const;
    std::int32_t TakeEntry();
    void AllocateTables(std::int32_t capacity);
    void GrowTables();

    std::vector<std::int32_t> m_buckets;  // 1 + the index of the bucket's first entry; 0: empty
    std::int32_t m_count = 0;
    std::int32_t m_freeList = -1;         // the first of the entries that Remove has freed, which are linked by `next`; -1: none
    std::int32_t m_lastIndex = 0;         // entries from here on are free, too, but not linked
    std::vector<StringSetEntry> m_entries;
};
