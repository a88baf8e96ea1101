#pragma once

#include <vector>

class Object;

namespace UnusedAssets {

// Those of the given assets that nothing needs any more: no `Use<T>` in native code or scripts, no stored field of a
// living object, and no other asset that is needed itself.
std::vector<Object*> Among(const std::vector<Object*>& assets);

}  // namespace UnusedAssets
