#pragma once

#include <string>

// Root of the source tree, for tests that read what stands in it.
extern const std::string SourceFolder;
// Where the programs are.
extern const std::string BuildFolder;

// Quotes a path for a shell command, as it may contain spaces and apostrophes: `Quoted(BuildFolder + "/omni") + " --headless"`.
std::string Quoted(const std::string& path);
