#pragma once

#include <string_view>

struct Options;

// Runs `omni` with these options, and returns its exit status. The game begins in the scene `firstScene`, which has to be among the
// built-in resources (see engine/pack/Resources.h).
namespace Program {

int Run(const Options& options, std::string_view firstScene);

}  // namespace Program
