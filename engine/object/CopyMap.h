#pragma once

#include "engine/object/Fields.h"

#include <cstdint>
#include <vector>

// Maps originals to their copies while a tree of objects is copied. Entries are indexed by the original's slot in
// ObjectTable, so a look-up needs no search. All maps share the entries: a new map invalidates those of the one before.
class Fields::CopyMap {
public:
    CopyMap() { ++s_Copying; }

    void Add(const Object& original, Object& copy) {
        const std::uint32_t slot = ObjectTable::SlotOf(original);
        if (slot >= s_Entries.size())
            s_Entries.resize(ObjectTable::SlotCount);
        s_Entries[slot] = {s_Copying, &copy};
    }
    // Returns the object's copy, or the object itself when it was not copied.
    Object* CopyOr(Object& object) const {
        const std::uint32_t slot = ObjectTable::SlotOf(object);
        return slot < s_Entries.size() && s_Entries[slot].Copying == s_Copying ? s_Entries[slot].Copy : &object;
    }

private:
    struct Entry {
        std::uint64_t Copying = 0;
        Object* Copy = nullptr;
    };
    static inline std::uint64_t s_Copying = 0;
    static inline std::vector<Entry> s_Entries;
};
