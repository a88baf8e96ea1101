#pragma once

struct Options;

// What `omni` does: from its options to its exit status.
namespace Program {

int Run(const Options& options);

}  // namespace Program
