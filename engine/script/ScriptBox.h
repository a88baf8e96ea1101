#pragma once

#include "engine/script/Convert.h"

#include <lua.hpp>

#include <cstdint>
#include <memory>

// The userdata by which scripts refer to something native: an engine object, a shared record, a list or a callback.
struct ScriptBox {
    // Its address marks boxes, and is a key in the metatables of class tables. Mark is as large as Magic: if a script ever
    // passed that key to native code, Of would read Magic at this address.
    static inline const void* const Mark = nullptr;

    const void* Magic;
    const ClassInfo* Type;       // null: a list or a callback
    std::uint32_t Slot;
    int Id;                      // of an engine object, else 0
    Object* Kept;                // the object, if it has no owner: this box then counts as a `Keep` (see Object::m_Owned)
    void* Record;
    std::shared_ptr<void> Owner;
    const Bind::ValueType* ListType;

    // Returns the box at this index of the Lua stack; null when the value there is no box.
    static ScriptBox* At(lua_State* state, int index) { return Of(lua_touserdata(state, index)); }
    static ScriptBox* Of(void* memory) {
        // Native modules have userdata of their own: Magic tells ours from them. All of them are large enough for
        // Magic to be read, and scripts can't make smaller ones, as they don't have `newproxy`.
        auto* const box = static_cast<ScriptBox*>(memory);
        return box && box->Magic == &Mark ? box : nullptr;
    }
    Object* Target() const { return ObjectTable::Find(Slot, Id); }
};
