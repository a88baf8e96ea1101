/*
 * Links entries into two structures at once: a ring through m_Ends that holds their order, and a
 * chain for each hash slot, through SameSlot, for look-ups. Entries are neither allocated nor
 * freed here, and Insert doesn't look for an equal key: OrderedMap searches first and owns the
 * nodes.
 */
#include "engine/base/OrderedMap.h"

#include "engine/base/Errors.h"

#include <algorithm>
#include <utility>

namespace detail {

void ThrowMissingKey() { throw KeyError("The map has no such key."); }

void OrderedEntries::Insert(Entry* entry, std::size_t hash) {
    // Grows when there are as many entries as slots: with 8 slots, at the ninth entry. This comes
    // first because it changes the mask that picks the slot.
    if (!m_Slots || m_Count > m_SlotMask)
        Grow();
    entry->Hash = hash;
    Entry*& slot = m_Slots[hash & m_SlotMask];
    entry->SameSlot = slot;
    slot = entry;

    entry->Previous = m_Ends.Previous;
    entry->Next = &m_Ends;
    m_Ends.Previous->Next = entry;
    m_Ends.Previous = entry;
    ++m_Count;
}

void OrderedEntries::Remove(Entry* entry) {
    // The entry must be in this map, as the search has no other end.
    Entry** link = &m_Slots[entry->Hash & m_SlotMask];
    while (*link != entry)
        link = &(*link)->SameSlot;
    *link = entry->SameSlot;

    entry->Previous->Next = entry->Next;
    entry->Next->Previous = entry->Previous;
    --m_Count;
}

void OrderedEntries::Forget() {
    // Needs a table; clear only calls this when there are entries, and so a table.
    std::fill_n(m_Slots, m_SlotMask + 1, nullptr);
    m_Ends.Previous = m_Ends.Next = &m_Ends;
    m_Count = 0;
}

void OrderedEntries::Swap(OrderedEntries& other) {
    std::swap(m_Slots, other.m_Slots);
    std::swap(m_SlotMask, other.m_SlotMask);
    std::swap(m_Count, other.m_Count);
    std::swap(m_Ends, other.m_Ends);
    // The first and the last entry still point to the other map's m_Ends. In an empty map, m_Ends points to itself.
    for (OrderedEntries* map : {this, &other}) {
        if (map->m_Count == 0) {
            map->m_Ends.Previous = map->m_Ends.Next = &map->m_Ends;
        } else {
            map->m_Ends.Next->Previous = &map->m_Ends;
            map->m_Ends.Previous->Next = &map->m_Ends;
        }
    }
}

void OrderedEntries::Grow() {
    // Stays a power of two, so that hash & (count - 1) can reach every slot.
    const std::size_t count = m_Slots ? (m_SlotMask + 1) * 2 : 8;
    Entry** slots = new Entry*[count]();
    for (Link* link = m_Ends.Next; link != &m_Ends; link = link->Next) {
        Entry* entry = static_cast<Entry*>(link);
        entry->SameSlot = slots[entry->Hash & (count - 1)];
        slots[entry->Hash & (count - 1)] = entry;
    }
    delete[] m_Slots;
    m_Slots = slots;
    m_SlotMask = count - 1;
}

}  // namespace detail
