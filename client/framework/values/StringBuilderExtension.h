#pragma once

#include <string>

// What can be done with a text that is being built, besides what it can do itself.
class StringBuilderExtension {
public:
    // Gives its memory back, too.
    static void Clear(std::string& builder) { std::string().swap(builder); }
};
