#pragma once

#include <vector>

class Object;

namespace UnusedAssets {

// Returns those of the given assets that nothing needs any more: no `Use<T>` in native code, no script, and no stored field of
// a living object. A field of a given asset only counts if that asset is needed itself. Assets with HelperFlags are always needed.
std::vector<Object*> Among(const std::vector<Object*>& assets);

}  // namespace UnusedAssets
