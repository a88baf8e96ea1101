#pragma once

#include "engine/script/Convert.h"

#include <lua.hpp>

#include <cstdint>
#include <memory>

// What stands behind a script's object: a reference to an engine object, a shared record, or a list.
struct ScriptBox {
    static inline const void* const Mark = nullptr;  // as long as a mark, so that it may be mistaken for a box and read

    const void* Magic;
    const ClassInfo* Type;       // none: a list
    std::uint32_t Slot;
    int Id;                      // of an engine object, else 0
    Object* Kept;                // one that nobody else answers for
    void* Record;
    std::shared_ptr<void> Owner;
    const Bind::ValueType* ListType;

    // None when the value there is anything else, or the memory is another userdata's.
    static ScriptBox* At(lua_State* state, int index) { return Of(lua_touserdata(state, index)); }
    static ScriptBox* Of(void* memory) {
        // Modules have userdata of their own, and a mark tells ours. Even an empty userdata has room for one, as its memory
        // comes in pieces of 16 bytes.
        auto* const box = static_cast<ScriptBox*>(memory);
        return box && box->Magic == &Mark ? box : nullptr;
    }
    Object* Target() const { return ObjectTable::Find(Slot, Id); }
};
