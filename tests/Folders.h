#pragma once

#include <string>

// Root of the source tree, for tests that read what stands in it.
extern const std::string SourceFolder;
// Where the programs are.
extern const std::string BuildFolder;

// For a command line, wherever the tree stands: `Quoted(BuildFolder + "/omni") + " --headless"`.
std::string Quoted(const std::string& path);
