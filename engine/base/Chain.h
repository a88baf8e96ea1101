#pragma once

#include <memory>

// Scripts can build chains of objects, each of which owns the next, so long that nested destructors would overflow the stack.
// So a destructor passes what its object owned to Free, which destroys a chain one object after the other.
namespace Chain {

void Free(std::shared_ptr<void> held);

}  // namespace Chain
