#pragma once

#include <string_view>

struct Options;

// What `omni` does: from its options to its exit status. The game begins in the scene of that name, which is built in.
namespace Program {

int Run(const Options& options, std::string_view firstScene);

}  // namespace Program
