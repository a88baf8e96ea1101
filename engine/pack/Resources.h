#pragma once

#include "engine/object/Class.h"

#include <string>
#include <string_view>
#include <vector>

// What is built into the program: usable before any pack is open, found by path below the resources folder and
// without ending ("UIPrefab/UI_MessageBox_Local"). Letter case doesn't matter. What is missing gives none and no log
// line.
namespace Resources {

// Opens the packaged folder's built-in resources. Called once, at engine start; false when there are none.
bool Open(const std::string& file);

Object* Load(std::string_view path, const ClassInfo* type = nullptr);
template <class T> T* Load(std::string_view path) { return static_cast<T*>(Load(path, &Class<T>::Info())); }

// Everything below a path ("LoadingImg"), by path in rising order.
std::vector<Object*> LoadAll(std::string_view path, const ClassInfo* type = nullptr);

// Destroys one asset, and gives its memory back; asked for again, it is made anew.
void Unload(Object* asset);

}  // namespace Resources
