#pragma once

#include <string>

/// Root of the source tree, for tests that read what stands in it.
extern const std::string SourceFolder;
/// Where the programs are: `BuildFolder + "/omni"`.
extern const std::string BuildFolder;
