#pragma once

#include "engine/object/Class.h"

#include <string>
#include <string_view>
#include <vector>

class Pack;

// What is built into the program: usable before any pack is open, found by path below the resources folder, with or
// without the file's ending ("UIPrefab/UI_MessageBox_Local"). Letter case doesn't matter. For what is missing, Load
// returns null and logs nothing.
class Resources {
public:
    // Opens the built-in resources of a folder of packed content. Called once, at engine start; false when there are
    // none, or when they can't be read. The scenes in them can be loaded from then on.
    static bool Open(const std::string& folder);

    static Object* Load(std::string_view path, const ClassInfo* type = nullptr);
    template <class T> static T* Load(std::string_view path) { return static_cast<T*>(Load(path, &Class<T>::Info())); }

    // Everything at or below a path ("LoadingImg", "LoadingImg/Eggs_1"), always in the same order: by path.
    static std::vector<Object*> LoadAll(std::string_view path, const ClassInfo* type = nullptr);

    // Destroys an asset. When it is loaded again, it is made anew.
    static void Unload(Object* asset);

private:
    friend class Pack;
    friend class PackScenes;
    static Pack* BuiltIn();
};
