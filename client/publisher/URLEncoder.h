#pragma once

#include <string>
#include <string_view>

// Escapes a value for a web address: every byte but English letters and digits becomes "%2E" or the like.
class URLEncoder {
public:
    static std::string Encode(std::string_view text);
};
