#pragma once

#include "engine/pack/Resources.h"
#include "engine/script/Callback.h"

#include <string_view>

class Object;

// Templates and other assets by name, from the packs and from what is built into the program.
class ResourceManager {
public:
    // A template out of the packs that are open, at once. The callback is not called when there is none of that name.
    static void LoadPrefabAsync(std::string_view name, const Callback<void(Object*)>& callback);
    // Packs stay open as long as the program runs: there is nothing to give back.
    static void ReleaseResource(std::string_view name) {}

    template <class T> static T* LoadFromLocalRes(std::string_view path) { return Resources::Load<T>(path); }
};
