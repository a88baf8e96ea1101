/*
 * Closes a core's Lua state at most once, then releases the dropped records and objects in rounds
 * until their destructors add no more.
 */
#include "engine/script/ScriptCore.h"

#include "engine/base/FreedLater.h"
#include "engine/script/ScriptLibraries.h"

#include <lua.hpp>

#include <utility>

ScriptCore* ScriptCore::Active = nullptr;
ScriptCore* ScriptCore::Current = nullptr;

void ScriptCore::FreeDropped() {
    const FreedLater freedLater;
    // Destructors may drop more objects and records.
    while (!DroppedObjects.empty() || !DroppedRecords.empty()) {
        // Swaps the list out first: a destructor that drops another record then appends to the
        // member, not to the list being cleared.
        std::exchange(DroppedRecords, {}).clear();
        for (Object* object : std::exchange(DroppedObjects, {}))
            ObjectTable::LetGo(*object);
    }
}

void ScriptCore::TearDown() {
    if (!Main)
        return;
    ScriptCore* const outer = Running();
    Active = this;
    // Main is null before lua_close runs the remaining finalizers, so a nested TearDown returns at
    // once.
    CloseScripts(std::exchange(Main, nullptr));
    Thread = nullptr;
    Active = outer ? outer : Current;  // for destructors that FreeDropped runs
    FreeDropped();
}
