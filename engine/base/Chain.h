#pragma once

#include <memory>

// Scripts can make things that hold one another, in chains longer than the stack is deep. Each destructor hands over here what its
// thing held: that goes after it, not inside.
namespace Chain {

void Free(std::shared_ptr<void> held);

}  // namespace Chain
