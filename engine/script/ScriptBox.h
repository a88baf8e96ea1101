#pragma once

#include "engine/script/Convert.h"

#include <lua.hpp>

#include <cstdint>
#include <memory>

// The userdata by which scripts refer to something native: an engine object, a shared record, a list or a callback.
struct ScriptBox {
    static inline const void* const Mark = nullptr;  // its address marks boxes; a pointer, as At may get this address and read Magic here

    const void* Magic;
    const ClassInfo* Type;       // null: a list or a callback
    std::uint32_t Slot;
    int Id;                      // of an engine object, else 0
    Object* Kept;                // the object, if only scripts own it: it is destroyed when they let go of it
    void* Record;
    std::shared_ptr<void> Owner;
    const Bind::ValueType* ListType;

    // Null when the value there is anything else.
    static ScriptBox* At(lua_State* state, int index) { return Of(lua_touserdata(state, index)); }
    static ScriptBox* Of(void* memory) {
        // Native modules have userdata of their own: Magic tells ours from them. All of them are large enough to have
        // it read, and scripts can't make smaller ones, as they don't have `newproxy`.
        auto* const box = static_cast<ScriptBox*>(memory);
        return box && box->Magic == &Mark ? box : nullptr;
    }
    Object* Target() const { return ObjectTable::Find(Slot, Id); }
};
