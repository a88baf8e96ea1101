/*
 * Keeps texts in one vector of entries, chained into buckets by index instead of by pointer, so
 * the chains stay valid when the vector moves. Lookups compare the stored hash first and the text
 * only if that agrees. Removed entries form a chain of their own and are used again before the
 * unused end of the vector, and the tables grow only when both are used up.
 */
#include "client/words/HashStringSet.h"

#include "client/words/PrimeTable.h"

#include <algorithm>
#include <limits>
#include <utility>

bool HashStringSet::Add(std::u16string text) {
    // BucketOf divides by the number of buckets, so the tables must exist before any search.
    // Contains and Remove return early for the same reason.
    if (m_buckets.empty())
        AllocateTables(0);
    const std::int32_t hash = GetHash(text);
    std::int32_t previous;
    if (Find(text, hash, previous) >= 0)
        return false;
    const std::int32_t taken = TakeEntry();
    // This reference must be taken after TakeEntry, which may replace the buckets when it grows
    // the tables.
    std::int32_t& first = m_buckets[BucketOf(hash)];
    // Buckets count from 1, and next from 0. If the bucket holds 4 and entry 7 is taken, next
    // becomes 3 and the bucket 8.
    m_entries[taken] = {hash, std::move(text), first - 1};
    first = taken + 1;
    ++m_count;
    return true;
}

bool HashStringSet::Contains(std::u16string_view text) const {
    std::int32_t previous;
    return !m_buckets.empty() && Find(text, GetHash(text), previous) >= 0;
}

bool HashStringSet::Remove(std::u16string_view text) {
    if (m_buckets.empty())
        return false;
    const std::int32_t hash = GetHash(text);
    std::int32_t previous;
    const std::int32_t found = Find(text, hash, previous);
    if (found < 0)
        return false;
    StringSetEntry& entry = m_entries[found];
    if (previous < 0)
        m_buckets[BucketOf(hash)] = entry.next + 1;
    else
        m_entries[previous].next = entry.next;
    entry = {-1, {}, m_freeList};
    m_freeList = found;
    // Once the set is empty, every entry is free and every bucket is 0, so entries can be given
    // out from the front again and the chain of free ones can be dropped.
    if (--m_count == 0) {
        m_lastIndex = 0;
        m_freeList = -1;
    }
    return true;
}

void HashStringSet::Clear() {
    std::fill_n(m_entries.begin(), m_lastIndex, StringSetEntry());
    std::ranges::fill(m_buckets, 0);
    m_lastIndex = m_count = 0;
    m_freeList = -1;
}

// --- Tables ---

std::int32_t HashStringSet::GetHash(std::u16string_view text) {
    std::uint32_t hash = 0;
    for (const char16_t unit : text)
        hash = hash * 31 + unit;
    // Dropping the top bit keeps the hash from being negative, so it never equals the -1 of a
    // removed entry and is valid for BucketOf.
    return static_cast<std::int32_t>(hash & std::numeric_limits<std::int32_t>::max());
}

std::int32_t HashStringSet::Find(std::u16string_view text, std::int32_t hash, std::int32_t& previous) const {
    previous = -1;
    for (std::int32_t at = m_buckets[BucketOf(hash)] - 1; at >= 0; previous = std::exchange(at, m_entries[at].next))
        if (m_entries[at].hashCode == hash && m_entries[at].value == text)
            return at;
    return -1;
}

std::int32_t HashStringSet::TakeEntry() {
    if (m_freeList >= 0)
        return std::exchange(m_freeList, m_entries[m_freeList].next);
    if (static_cast<std::size_t>(m_lastIndex) == m_entries.size())
        GrowTables();
    return m_lastIndex++;
}

void HashStringSet::AllocateTables(std::int32_t capacity) {
    capacity = PrimeTable::GetPrime(capacity);
    m_buckets.assign(capacity, 0);
    m_entries.resize(capacity);
}

void HashStringSet::GrowTables() {
    constexpr std::int32_t most = std::numeric_limits<std::int32_t>::max();
    AllocateTables(m_count > most / 2 ? most : 2 * m_count);
    // No removed entry can turn up here, because TakeEntry grows the tables only when the free
    // chain is empty. The stored hashes spare hashing the texts again.
    for (std::int32_t i = 0; i < m_lastIndex; ++i) {
        std::int32_t& first = m_buckets[BucketOf(m_entries[i].hashCode)];
        m_entries[i].next = std::exchange(first, i + 1) - 1;
    }
}
