#pragma once

#include <string>

// Extensions of string builders, for which this program uses std::string.
class StringBuilderExtension {
public:
    // Also frees the memory of the text.
    static void Clear(std::string& builder) { std::string().swap(builder); }
};
