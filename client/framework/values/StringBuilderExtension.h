#pragma once

#include <string>

// Extensions of string builders, for which this program uses std::string.
class StringBuilderExtension {
public:
    // Gives its memory back, too.
    static void Clear(std::string& builder) { std::string().swap(builder); }
};
