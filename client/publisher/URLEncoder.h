#pragma once

#include <string>
#include <string_view>

// For values in an address: all but the letters A to Z and digits becomes "%2E".
class URLEncoder {
public:
    static std::string Encode(std::string_view text);
};
