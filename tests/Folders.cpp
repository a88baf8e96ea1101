#include "tests/Folders.h"

const std::string SourceFolder = OMNI_SOURCE_DIR;
const std::string BuildFolder = OMNI_BUILD_DIR;

std::string Quoted(const std::string& path) {
    std::string quoted = "'";
    for (const char sign : path)
        quoted += sign == '\'' ? "'\\''" : std::string(1, sign);
    return quoted + "'";
}
